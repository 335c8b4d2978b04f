// Content packages: ZIP files that the client opens at the start, and the lists that name them.
#include <zip.h>

#include <map>
#include <memory>

#include "content/make/Kinds.h"
#include "engine/core/Files.h"

namespace make {

namespace {

constexpr std::string_view PackedFolder = "packed/";
constexpr std::string_view OnlyRemote = "cards";  // players download this package; all others come with the client
constexpr zip_uint16_t FirstDay = 0x21;           // 1980-01-01: the oldest time that a ZIP can hold

using Files = std::map<std::string, std::string>;

void Check(bool ok) {
  if (!ok) throw std::runtime_error("a package can't be written");
}

std::string Zip(const Files& files) {
  zip_error_t error;
  zip_source_t* memory = zip_source_buffer_create(nullptr, 0, 0, &error);
  Check(memory);
  zip_source_keep(memory);
  const std::unique_ptr<zip_source_t, void (*)(zip_source_t*)> kept(memory, zip_source_free);
  zip_t* archive = zip_open_from_source(memory, ZIP_TRUNCATE, &error);
  Check(archive);
  for (const auto& [name, bytes] : files) {
    const zip_int64_t entry = zip_file_add(archive, name.c_str(),
                                           zip_source_buffer(archive, bytes.data(), bytes.size(), 0), ZIP_FL_ENC_UTF_8);
    Check(entry >= 0);
    // Not zip_file_set_mtime: it goes by the machine's time zone, and the digests would differ.
    Check(zip_file_set_dostime(archive, zip_uint64_t(entry), 0, FirstDay, 0) == 0);
  }
  Check(zip_close(archive) == 0);
  Check(zip_source_open(memory) == 0);
  zip_stat_t status;
  Check(zip_source_stat(memory, &status) == 0);
  std::string bytes(status.size, '\0');
  Check(zip_source_read(memory, bytes.data(), bytes.size()) == zip_int64_t(bytes.size()));
  zip_source_close(memory);
  return bytes;
}

std::map<std::string, Files> TakePackedFiles(Product& product) {
  std::map<std::string, Files> packages;
  for (auto file = product.files.lower_bound(std::string(PackedFolder));
       file != product.files.end() && file->first.starts_with(PackedFolder);) {
    const std::string path = file->first.substr(PackedFolder.size());
    const std::size_t slash = path.find('/');
    packages[path.substr(0, slash)][path.substr(slash + 1)] = std::move(file->second);
    file = product.files.erase(file);
  }
  return packages;
}

}  // namespace

void MakePackages(const Catalogue& catalogue, Product& product) {
  const Json config = catalogue.Read("resources/Config/config.json", product);
  const std::string manifest = config.at("manifestPath"), room = config.at("photonRoom");
  std::map<std::string, Json> lists{{"streaming/bundles/", Json::array()}, {"remote/" + room + "/", Json::array()}};
  for (const auto& [name, files] : TakePackedFiles(product)) {
    const std::string bytes = Zip(files), url = "default/" + name + ".zip";
    const std::string place = name == OnlyRemote ? "remote/" + room + "/" : "streaming/bundles/";
    lists[place].push_back({{"Name", name}, {"Url", url}, {"Md5", engine::Md5(bytes)}, {"Size", bytes.size()}});
    for (const char* device : {"high/", "low/"}) product.File(place + device + url, bytes);
  }
  for (const auto& [place, items] : lists)
    for (const char* device : {"high/", "low/"})
      product.File(place + device + manifest, WriteJson({{"levels", {"default"}}, {"items", items}}));
}

}  // namespace make
