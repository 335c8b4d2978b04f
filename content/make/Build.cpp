#include "content/make/Build.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <functional>
#include <optional>
#include <regex>
#include <set>

#include "content/make/Checks.h"
#include "content/make/Kinds.h"
#include "engine/core/Files.h"

namespace make {

namespace fs = std::filesystem;

namespace {

// One kind of source. A maker is pure: from the same text come the same bytes, whatever else is made beside it.
struct Maker {
  std::string_view folder, extension;
  void (*make)(const Source&, const Catalogue&, Product&);
};
constexpr Maker Makers[] = {
    {"shapes/", ".shape", MakeShape},
    {"maps/", ".plan", MakeMap},
    {"motion/", ".clip", MakeClip},
    {"motion/", ".hands", MakeHands},
    {"motion/", ".skeleton", MakeSkeleton},
    {"sounds/", ".sound", MakeSound},
    {"sounds/", ".tune", MakeTune},
    {"pictures/", "textures.json", MakeTextures},
    {"pictures/", "avatars.json", MakeAvatars},
    {"texts/", ".json", MakeTexts},
    {"resources/", "", CopyDocument},
    {"packed/", "", CopyDocument},
    {"shaders/", "", CopyDocument},
    {"", "project.json", CopyDocument},
};

constexpr std::string_view StampFile = ".made";

std::string ReadFile(const fs::path& path) { return engine::ReadFile(path).value_or(""); }

const Maker* MakerOf(const Source& source) {
  const auto fits = [&](const Maker& maker) {
    return source.IsBelow(maker.folder) && source.EndsWith(maker.extension);
  };
  const auto found = std::ranges::find_if(Makers, fits);
  return found == std::end(Makers) ? nullptr : found;
}

// Runs the makers side by side, each with a product of its own, and puts these together in the order of the sources.
void RunMakers(const Sources& sources, const Catalogue& catalogue, Product& product) {
  std::vector<const Source*> made;
  for (const auto& [path, source] : sources)
    if (MakerOf(source)) made.push_back(&source);
  std::vector<Product> products(made.size());
  InParallel(made.size(), [&](std::size_t i) {
    Guarded(made[i]->path, products[i], [&] { MakerOf(*made[i])->make(*made[i], catalogue, products[i]); });
  });
  for (Product& part : products) product.Add(std::move(part));
  product.files.merge(product.standards);
}

// False for tests, READMEs and the programs beside this one.
bool CanChangeContent(const fs::path& file) {
  static const std::regex others(R"(_(test|bench|fuzz)\.cpp$|\.md$|/(check|hear|look)\b.*\.(cpp|h)$)");
  return !std::regex_search(file.generic_string(), others);
}

void ReadBelow(const fs::path& folder, std::map<fs::path, std::string>& files) {
  if (!fs::is_directory(folder)) return;
  for (const auto& entry : fs::recursive_directory_iterator(folder))
    if (entry.is_regular_file() && CanChangeContent(entry)) files[entry.path()] = ReadFile(entry.path());
}

// Changes with every byte that counts: the sources, the code that reads them, and the folders of the engine that this
// code names. It doesn't change with the program itself, so that one content serves every kind of build.
std::string StampOf(const fs::path& folder) {
  std::map<fs::path, std::string> files;
  ReadBelow(folder, files);
  std::set<std::string> used;
  static const std::regex include("#include \"(engine/\\w+)/");
  for (const auto& [file, text] : files)
    if (file.extension() == ".cpp" || file.extension() == ".h")
      for (std::sregex_iterator match(text.begin(), text.end(), include), end; match != end; ++match)
        used.insert((*match)[1]);
  for (const std::string& engineFolder : used) ReadBelow(folder / ".." / engineFolder, files);

  std::uint64_t hash = 14695981039346656037u;
  const auto add = [&](std::string_view bytes) {
    for (const char byte : bytes) hash = (hash ^ std::uint8_t(byte)) * 1099511628211u;
  };
  for (const auto& [file, text] : files) {
    add(fs::relative(file, folder).generic_string());
    add(text);
  }
  return std::to_string(hash);
}

void RemoveOthers(const fs::path& folder, const std::map<std::string, std::string>& files) {
  std::vector<fs::path> old;
  for (const auto& entry : fs::recursive_directory_iterator(folder))
    if (entry.is_regular_file() && !files.contains(fs::relative(entry.path(), folder).generic_string()))
      old.push_back(entry.path());
  for (const fs::path& path : old) {
    fs::remove(path);
    for (fs::path parent = path.parent_path(); fs::is_empty(parent); parent = parent.parent_path()) fs::remove(parent);
  }
}

}  // namespace

void WriteFile(const fs::path& path, std::string_view bytes) {
  fs::create_directories(path.parent_path());
  std::ofstream file(path, std::ios::binary);
  file.write(bytes.data(), std::streamsize(bytes.size()));
  file.close();
  if (!file) throw std::runtime_error(path.string() + " can't be written");
}

Sources ReadSources(const fs::path& folder) {
  Sources sources;
  for (const auto& entry : fs::recursive_directory_iterator(folder)) {
    const std::string path = fs::relative(entry.path(), folder).generic_string();
    if (entry.is_regular_file() && !path.starts_with("make/")) sources[path] = {path, ReadFile(entry.path())};
  }
  return sources;
}

Product MakeAll(const Sources& sources) {
  Product product;
  std::optional<Catalogue> catalogue;
  // No step begins after a fault: it would also complain about what the faulty step hasn't made.
  const std::function<void()> steps[] = {
      [&] {
        for (const auto& [path, source] : sources)
          if (source.EndsWith(".json") || source.text.starts_with('{') || source.text.starts_with('['))
            ReadJson(source, product);
      },
      [&] { catalogue.emplace(sources, product); },
      [&] {
        CheckWords(*catalogue, product);
        CheckCatalogue(*catalogue, product);
        CheckTexts(*catalogue, product);
      },
      [&] {
        MakeDesignerAssets(*catalogue, product);
        MakeServerData(*catalogue, product);
        MakeLongest(*catalogue, product);
        RunMakers(sources, *catalogue, product);
        MakeMeshes(product);
      },
      [&] {
        CheckKeys(*catalogue, product);
        CheckReferences(*catalogue, product);
        CheckAnimators(*catalogue, product);
        CheckNames(*catalogue, product);
        CheckTemplates(*catalogue, product);
        MakePackages(*catalogue, product);
      },
  };
  for (const auto& step : steps)
    if (product.faults.empty()) Guarded("catalogue", product, step);
  std::set<std::string> told;  // each fault once: several makers may read the same source
  std::erase_if(product.faults, [&](const std::string& fault) { return !told.insert(fault).second; });
  return product;
}

bool Build(const fs::path& folder, const fs::path& output) {
  const std::string stamp = StampOf(folder);
  if (ReadFile(output / StampFile) == stamp) return true;

  Product product = MakeAll(ReadSources(folder));
  for (const std::string& fault : product.faults) std::fprintf(stderr, "content/%s\n", fault.c_str());
  if (!product.faults.empty()) return false;

  fs::create_directories(output);
  fs::remove(output / StampFile);
  for (const auto& [path, bytes] : product.files)
    if (ReadFile(output / path) != bytes) WriteFile(output / path, bytes);
  RemoveOthers(output, product.files);
  WriteFile(output / StampFile, stamp);
  return true;
}

}  // namespace make
