/*
 * Finds, loads and keeps assets and templates by path. The static functions clean the path and ask
 * the open stores in order, the built-in one first. A store loads a file when it is first asked
 * for, picks the reader by extension, and keeps the results in m_loaded. Loading can come back
 * into the stores through references, so entries are made before their files are read. Objects
 * whose store was closed, or that code made, are kept in `others` until EndAssets.
 */
#include "engine/assets/files/AssetStore.h"

#include <algorithm>
#include <utility>

#include "engine/assets/Asset.h"
#include "engine/assets/documents/DocumentBuilder.h"
#include "engine/assets/files/BuiltInFiles.h"
#include "engine/core/Branch.h"
#include "engine/core/Engine.h"
#include "engine/core/Log.h"
#include "engine/core/Project.h"

namespace engine {

namespace {

using ToTemplate = Json (*)(std::string_view path, std::string_view text);
using LoadAssets = std::vector<Tracked*> (*)(std::string_view path, std::string_view bytes);

// Bad JSON gives a null value, from which neither a template nor an asset is built.
Json ParseDocument(std::string_view path, std::string_view text) {
  std::optional<Json> json = ParseJson(text);
  if (!json) Log::Error(std::string(path) + ": this is no JSON");
  return json ? std::move(*json) : Json();
}

// What reads a file, by its extension. Filled before main() by whoever owns a format.
struct Formats {
  std::map<std::string, ToTemplate, std::less<>> templates{{"prefab", ParseDocument}, {"scene", ParseDocument}};
  std::map<std::string, LoadAssets, std::less<>> assets;
  std::map<std::string, std::string, std::less<>> designerAssets;  // type by extension; an .asset file names its own
};
Formats& AllFormats() {
  // Made on first use, since static objects in other source files may register a format before
  // those of this one exist. It is never deleted, so it also stays usable while the process exits.
  static Formats& formats = *new Formats;
  return formats;
}

// Works for maps of function pointers, where null can mean that there is none. The designer types
// are strings, so LoadInto looks them up itself.
template <class Map> auto FindFormat(const Map& formats, std::string_view extension) {
  const auto found = formats.find(extension);
  return found == formats.end() ? nullptr : found->second;
}

// "Props/Barrel.prefab" gives "prefab" here and "Props/Barrel" below. Without a dot both return
// the whole text.
std::string_view ExtensionOf(std::string_view file) { return file.substr(file.rfind('.') + 1); }
std::string_view WithoutExtension(std::string_view file) { return file.substr(0, file.rfind('.')); }

struct Stores {
  // The built-in folder's store, then those of packages.
  std::vector<std::shared_ptr<AssetStore>> open{std::make_shared<AssetStore>(std::make_unique<BuiltInFiles>())};
  std::vector<Ref<Tracked>> others;  // made by code, or loaded from packages that were closed
};
Global<Stores> stores;

// Drops leading and repeated slashes: "//Props///Barrel" becomes "Props/Barrel". One slash at the
// end stays. An alias must match the whole path and is followed only once.
std::string RealPath(std::string_view path) {
  std::string real;
  for (const char c : path) {
    if (c != '/' || (!real.empty() && real.back() != '/')) real += c;
  }
  const auto& aliases = Project::Current().aliases;
  const auto alias = aliases.find(real);
  return alias == aliases.end() ? real : alias->second;
}

std::vector<Tracked*> LoadText(std::string_view, std::string_view bytes) {
  auto* asset = new TextAsset;
  asset->text = bytes;
  return {asset};
}
const AssetLoader textLoaders[] = {{"json", LoadText}, {"txt", LoadText}, {"csv", LoadText}};

// Templates are whole branches and go through Branch::Discard; other assets are deleted. A
// reference whose object is already gone is null, and deleting null does nothing.
void EndEach(const std::vector<Ref<Tracked>>& assets) {
  for (const Ref<Tracked>& asset : assets) {
    if (auto* object = dynamic_cast<SceneObject*>(asset.Get())) {
      Branch::Discard(*object);
    } else {
      delete asset.Get();
    }
  }
}

}  // namespace

// emplace keeps an existing entry, so the first loader registered for an extension wins.
AssetLoader::AssetLoader(std::string_view extension, LoadAssets load) { AllFormats().assets.emplace(extension, load); }
AssetFormat::AssetFormat(std::string_view extension, std::string_view registeredType) {
  AllFormats().designerAssets.emplace(extension, registeredType);
}
DocumentFormat::DocumentFormat(std::string_view extension, ToTemplate toTemplate) {
  AllFormats().templates.emplace(extension, toTemplate);
}

Tracked* LoadResource(std::string_view path, bool (*fits)(Tracked& loaded)) {
  // Asks only the built-in store; what is in packages is reached through AssetStore::Find.
  return stores->open.front()->Load(RealPath(path), fits);
}
std::vector<Tracked*> LoadResources(std::string_view folder, bool (*fits)(Tracked& loaded)) {
  return stores->open.front()->LoadBelow(RealPath(folder), fits);
}

void AssetStore::Open(std::shared_ptr<AssetStore> store) { stores->open.push_back(std::move(store)); }

void AssetStore::Close(const std::shared_ptr<AssetStore>& store) {
  // A package may be closed after the global stores are gone.
  if (!stores.Exists()) return;
  // The objects move to `others` because they may still be in use. m_loaded has to be empty before
  // the store is dropped, or its destructor would end them.
  for (const auto& [file, loaded] : std::exchange(store->m_loaded, {})) {
    stores->others.insert(stores->others.end(), loaded.begin(), loaded.end());
  }
  std::erase(stores->open, store);
}

Tracked* AssetStore::Find(std::string_view path, const Fits& fits) {
  const std::string real = RealPath(path);
  for (const auto& store : stores->open) {
    if (Tracked* found = store->Load(real, fits)) return found;
  }
  return nullptr;
}

std::optional<Json> AssetStore::FindDocument(std::string_view path) {
  const std::string real = RealPath(path);
  for (const auto& store : stores->open) {
    if (std::optional<Json> document = store->Document(real)) return document;
  }
  return std::nullopt;
}

void EndWithEngine(Asset& asset) {
  if (!Engine::Exists()) return;
  std::vector<Ref<Tracked>>& others = stores->others;
  // Clears out dead references only when the vector is full. With 8 places, 3 of them dead, the
  // erase makes room and the vector needn't grow.
  if (others.size() == others.capacity()) std::erase(others, nullptr);
  others.push_back(asset);
}

void EndAssets() {
  if (!stores.Exists()) return;
  for (const std::shared_ptr<AssetStore>& store : stores->open) store->EndAll();
  EndEach(std::exchange(stores->others, {}));
}

void AssetStore::EndAll() {
  // Taking the map out first leaves nothing for a second call, such as the one from the
  // destructor.
  for (const auto& [file, loaded] : std::exchange(m_loaded, {})) EndEach(loaded);
}

Tracked* AssetStore::Load(std::string_view path, const Fits& fits) {
  // Several files can share a path and differ in extension. They are loaded in sorted order until
  // something in one of them fits.
  for (const std::string& file : m_source->FilesAt(path)) {
    for (const Ref<Tracked>& asset : Get(file)) {
      if (asset && fits(*asset)) return asset.Get();
    }
  }
  return nullptr;
}

std::vector<Tracked*> AssetStore::LoadBelow(std::string_view folder, const Fits& fits) {
  std::vector<Tracked*> all;
  for (const std::string& file : m_source->FilesBelow(folder)) {
    for (const Ref<Tracked>& asset : Get(file)) {
      if (asset && fits(*asset)) all.push_back(asset.Get());
    }
  }
  return all;
}

// Reads and parses the file at each call and keeps nothing. Files without a template format, or
// that can't be read, are passed over.
std::optional<Json> AssetStore::Document(std::string_view path) const {
  for (const std::string& file : m_source->FilesAt(path)) {
    const ToTemplate toTemplate = FindFormat(AllFormats().templates, ExtensionOf(file));
    const std::optional<std::string> text = toTemplate ? m_source->Read(file) : std::nullopt;
    if (text) return toTemplate(WithoutExtension(file), *text);
  }
  return std::nullopt;
}

// Makes the entry before it loads the file, since assets may refer to each other.
const AssetStore::Loaded& AssetStore::Get(const std::string& file) {
  // References to map entries stay valid when nested loads add others, so `loaded` can be held
  // during LoadInto.
  const auto [entry, isNew] = m_loaded.try_emplace(file);
  Loaded& loaded = entry->second;
  const bool isThere = std::any_of(loaded.begin(), loaded.end(), [](const Ref<Tracked>& asset) { return bool(asset); });
  // An entry without any references is being loaded or gave nothing, and isn't tried again. One
  // whose objects are all destroyed is loaded anew. If one of two is still alive, the entry stays
  // as it is.
  const bool wasDestroyed = !isThere && !loaded.empty();
  if (!isNew && !wasDestroyed) return loaded;
  loaded.clear();
  LoadInto(loaded, file);
  return loaded;
}

void AssetStore::LoadInto(Loaded& loaded, std::string_view file) {
  const Formats& formats = AllFormats();
  const std::string_view path = WithoutExtension(file), extension = ExtensionOf(file);
  const ToTemplate toTemplate = FindFormat(formats.templates, extension);
  const LoadAssets load = FindFormat(formats.assets, extension);
  const auto designerAsset = formats.designerAssets.find(extension);
  const bool hasOneAsset = designerAsset != formats.designerAssets.end();
  // Files of unknown extensions are left out before they are read, without an error.
  if (!toTemplate && !load && !hasOneAsset && extension != "asset") return;

  const std::optional<std::string> bytes = m_source->Read(file);
  if (!bytes) return Log::Error(std::string(file) + " is damaged");
  if (toTemplate) return LoadTemplate(path, toTemplate(path, *bytes), loaded);
  // The file holds only the fields of one asset, so it is wrapped under its type name to look like
  // an .asset file.
  if (hasOneAsset) return LoadDesignerAssets(path, {{designerAsset->second, ParseDocument(path, *bytes)}}, loaded);
  // Without a loader, the only extension left here is "asset".
  if (!load) return LoadDesignerAssets(path, ParseDocument(path, *bytes), loaded);
  for (Tracked* made : load(path, *bytes)) {
    if (auto* asset = dynamic_cast<Asset*>(made)) NameAsset(*asset, path);
    loaded.push_back(made);
  }
}

void AssetStore::NameAsset(Asset& asset, std::string_view path) {
  // A name that is already set is kept; otherwise it is the last part of the path.
  if (asset.name.empty()) asset.name = path.substr(path.rfind('/') + 1);
  asset.path = path;
}

void AssetStore::LoadTemplate(std::string_view path, const Json& document, Loaded& into) {
  if (!document.is_object()) return;
  DocumentBuilder builder(path);
  // The template is in the entry before its links are resolved, so a reference that leads back to
  // it finds it and doesn't load it again.
  into.push_back(builder.Build(document, path.substr(path.rfind('/') + 1)));
  builder.ResolveLinks();
}

// `document` is like { "WeaponContainer": { "_damage": 20 } }.
void AssetStore::LoadDesignerAssets(std::string_view path, const Json& document, Loaded& into) {
  // Links are gathered over the whole file and set after the loop, so its assets can refer to each
  // other in any order.
  std::vector<DocumentLink> links;
  for (const auto& [typeName, fields] : document.items()) {
    const std::string place = std::string(path) + ": " + typeName;
    const TypeInfo* type = FindType(typeName);
    // Components also have `make`, so they are ruled out before anything is made.
    auto* asset = type && type->make && !type->component ? dynamic_cast<Asset*>(type->make()) : nullptr;
    if (!asset) {
      Log::Error(place + " is no asset type");
      continue;
    }
    NameAsset(*asset, path);
    // Stored before the links are set, for the same reason as in LoadTemplate.
    into.push_back(asset);
    JsonReader reader(JsonReader::Mode::Document, place);
    reader.Read(fields, dynamic_cast<void*>(asset), *type);
    std::move(reader.links.begin(), reader.links.end(), std::back_inserter(links));
  }
  for (const DocumentLink& link : links) {
    if (!link.path.empty() && !SetReferenceToAsset(link)) Log::Error(link.place + ": nothing fits " + link.path);
  }
  // Goes over a copy, as OnLoad may run code that changes the list, and skips assets destroyed
  // meanwhile. If files refer to each other in a circle, the inner one gets OnLoad before the
  // outer one has all its links.
  for (const Ref<Tracked>& asset : Loaded(into)) {
    if (asset) static_cast<Asset&>(*asset).OnLoad();
  }
}

}  // namespace engine
