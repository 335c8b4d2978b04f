#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Scene.h"

namespace engine {

// Shared data with a name. Designer assets derive from it.
class Asset : public Tracked {
 public:
  std::string name, path;

  // After its fields are read, also in a copy.
  virtual void OnLoad() {}
  // At once; a later Load reads it again.
  void Destroy();

  // Redeclared by those with fields (see Record.h).
  static void Fields(auto&&) {}
};

// .json, .txt and .csv files.
struct TextAsset : Asset {
  std::string text;
};

// With the registered fields; the name gets "(Clone)"; the caller destroys it. Specialised by types with other contents.
template <class T> T& CopyAsset(const T& original);
Asset& CopyRegisteredAsset(const Asset& original);

// T: an asset, SceneObject (a template), or a component of a template's top.
struct Resources {
  // From the built-in folder, without extension. Absent: none, and no log line.
  template <class T> static Ref<T> Load(std::string_view path);
  template <class T> static std::vector<Ref<T>> LoadAll(std::string_view folder);  // by path
};

// Declared as a static constant in the .cpp of whoever owns the format.
struct AssetLoader {
  AssetLoader(std::string_view extension, std::vector<Tracked*> (*load)(std::string_view path, std::string_view bytes));
};

// The same for files that hold the fields of one designer asset.
struct AssetFormat {
  AssetFormat(std::string_view extension, std::string_view registeredType);
};

// What code makes and nobody destroys ends with the engine.
void EndWithEngine(Asset& asset);
template <class T> T& MakeAsset() {
  T& made = *new T;
  EndWithEngine(made);
  return made;
}

// Called by the engine when the scenes are gone and its facilities still there.
void EndAssets();

// What a loaded asset or template is to somebody who wants a T; null: nothing.
template <class T> T* LoadedAs(Tracked& loaded) {
  if (T* asset = dynamic_cast<T*>(&loaded)) return asset;
  if constexpr (!std::is_base_of_v<Asset, T> && !std::is_same_v<SceneObject, T>) {
    if (auto* top = dynamic_cast<SceneObject*>(&loaded)) return top->Find<T>().Get();
  }
  return nullptr;
}
template <class T> bool IsLoadedAs(Tracked& loaded) { return LoadedAs<T>(loaded) != nullptr; }

Tracked* LoadResource(std::string_view path, bool (*fits)(Tracked& loaded));
std::vector<Tracked*> LoadResources(std::string_view folder, bool (*fits)(Tracked& loaded));

template <class T> Ref<T> Resources::Load(std::string_view path) {
  Tracked* loaded = LoadResource(path, &IsLoadedAs<T>);
  return loaded ? LoadedAs<T>(*loaded) : nullptr;
}
template <class T> std::vector<Ref<T>> Resources::LoadAll(std::string_view folder) {
  std::vector<Ref<T>> all;
  for (Tracked* loaded : LoadResources(folder, &IsLoadedAs<T>)) all.push_back(LoadedAs<T>(*loaded));
  return all;
}
template <class T> T& CopyAsset(const T& original) { return static_cast<T&>(CopyRegisteredAsset(original)); }

}  // namespace engine
