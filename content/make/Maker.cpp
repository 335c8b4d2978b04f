#include "content/make/Maker.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <set>
#include <sstream>
#include <thread>

namespace make {

namespace {

// Where a package has its assets. Their sources lie right below packed/PACKAGE.
constexpr std::string_view PackedFolder = "Assets/Bundles/";

// Adds the probable mistake: the parser only tells what it expected instead.
std::string WithHint(const std::string& fault) {
  const bool isEnd = fault.starts_with("unexpected '}'") || fault.starts_with("unexpected ']'");
  const bool wantsEnd = fault.ends_with("expected '}'") || fault.ends_with("expected ']'");
  if (isEnd && !wantsEnd) return fault + ". Is there a comma before it?";
  const bool isValue = fault.find(" literal;") != fault.npos || fault.starts_with("unexpected '{'") ||
                       fault.starts_with("unexpected '['");
  return isValue && wantsEnd ? fault + ". Is a comma missing before it?" : fault;
}

}  // namespace

std::string_view Source::Name() const {
  std::string_view name = path;
  name.remove_prefix(name.rfind('/') + 1);
  return name.substr(0, name.rfind('.'));
}

std::string_view Source::Folder() const {
  const std::string_view parent = std::string_view(path).substr(0, path.rfind('/'));
  return parent.substr(parent.rfind('/') + 1);
}

bool Source::IsBelow(std::string_view folder) const { return path.starts_with(folder); }

bool Source::EndsWith(std::string_view extension) const { return path.ends_with(extension); }

void Product::Resource(std::string_view path, std::string bytes) {
  File("resources/" + std::string(path), std::move(bytes));
}

void Product::Asset(const std::string& path, const std::string& type, Json fields) {
  Resource(path + ".asset", WriteJson({{type, std::move(fields)}}));
}

void Product::Standard(std::string_view path, std::string bytes) {
  standards["resources/" + std::string(path)] = std::move(bytes);
}

void Product::Packed(std::string_view package, std::string_view path, std::string bytes) {
  File("packed/" + std::string(package) + '/' + std::string(PackedFolder) + std::string(path), std::move(bytes));
}

void Product::Meta(std::string_view name, const Json& data) {
  File("meta/" + std::string(name) + ".json", WriteJson(data));
}

void Product::File(std::string path, std::string bytes) {
  const auto [place, isNew] = files.try_emplace(std::move(path), std::move(bytes));
  if (!isNew) Fault(place->first, "is made twice");
}

void Product::Fault(std::string_view where, std::string_view what) {
  std::string source(where);
  if (const std::size_t packed = source.find(PackedFolder); packed != source.npos)
    source.erase(packed, PackedFolder.size());
  faults.push_back(source + ": " + std::string(what));
}

void Product::Add(Product&& other) {
  for (auto& [path, bytes] : other.files) File(path, std::move(bytes));
  standards.merge(other.standards);
  std::ranges::move(other.faults, std::back_inserter(faults));
}

void InParallel(std::size_t count, const std::function<void(std::size_t)>& work) {
  std::atomic<std::size_t> next = 0;
  const auto loop = [&] {
    for (std::size_t i; (i = next++) < count;) work(i);
  };
  std::vector<std::jthread> threads;
  for (unsigned i = 1; i < std::thread::hardware_concurrency(); i++) threads.emplace_back(loop);
  loop();
}

void Guarded(std::string_view where, Product& product, const std::function<void()>& work) {
  try {
    work();
  } catch (const std::exception& error) {
    std::string_view what = error.what();
    if (what.starts_with("[json.")) what.remove_prefix(what.find("] ") + 2);
    product.Fault(where, what);
  }
}

void ForEachRow(const Json& rows, std::string_view where, Product& product,
                const std::function<void(const Json&)>& work) {
  for (const Json& row : rows) {
    std::string place = std::string(where) + ": " + row.dump();
    if (place.size() > 100) place = place.substr(0, 100) + "...";
    Guarded(place, product, [&] { work(row); });
  }
}

Json ReadJson(const Source& source, Product& faults) {
  const auto tell = [&](std::size_t byte, const std::string& what) {
    const auto end = source.text.begin() + std::ptrdiff_t(std::min(byte, source.text.size()));
    faults.Fault(source.path + ":" + std::to_string(1 + std::count(source.text.begin(), end, '\n')), what);
  };
  std::istringstream text(source.text);
  std::vector<std::set<std::string>> names;  // keys of each object that is still open
  const auto check = [&](int, Json::parse_event_t event, const Json& value) {
    if (event == Json::parse_event_t::object_start) names.emplace_back();
    if (event == Json::parse_event_t::object_end) names.pop_back();
    if (event == Json::parse_event_t::key && !names.back().insert(value.get<std::string>()).second)
      tell(std::size_t(text.tellg()), value.dump() + " stands there twice: only the last one would count");
    return true;
  };
  try {
    return Json::parse(text, check);
  } catch (const Json::parse_error& error) {
    const std::string_view what = error.what();
    tell(error.byte, WithHint(std::string(what.substr(what.rfind("- ") + 2))));
    return nullptr;
  }
}

std::string WriteJson(const Json& data) { return data.dump() + '\n'; }

std::string ResourcePath(std::string_view file) {
  constexpr std::string_view BuiltIn = "resources/";
  const std::size_t packed = file.find(PackedFolder);
  if (packed != file.npos)
    file.remove_prefix(packed + PackedFolder.size());
  else if (file.starts_with(BuiltIn))
    file.remove_prefix(BuiltIn.size());
  else
    return "";
  return std::string(file.substr(0, file.rfind('.')));
}

engine::Vec3 ToVec3(const Json& list) {
  return {list.at(0).get<float>(), list.at(1).get<float>(), list.at(2).get<float>()};
}

double Rounded(float value) { return std::round(double(value) * 1e4) / 1e4 + 0.0; }

Json ToList(engine::Vec3 v) { return {Rounded(v.x), Rounded(v.y), Rounded(v.z)}; }

}  // namespace make
