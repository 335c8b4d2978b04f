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

  // Called after the fields are read, also in a copy.
  virtual void OnLoad() {}
  // Ends the asset at once; a later Load reads it again.
  void Destroy();

  // Types with fields declare this again (see Fields.h).
  static void Fields(auto&&) {}
};

// .json, .txt and .csv files.
struct TextAsset : Asset {
  std::string text;
};

// Copies the registered fields. The name gets "(Clone)", and the caller destroys the copy. Types with other contents
// have a CopyAsset of their own.
template <class T> T& CopyAsset(const T& original);
Asset& CopyRegisteredAsset(const Asset& original);

// T: an asset, SceneObject (a template), or a component of a template's top.
struct Resources {
  // `path` lies in the built-in folder, and has no extension. A missing resource gives none, without a log line.
  template <class T> static Ref<T> Load(std::string_view path);
  template <class T> static std::vector<Ref<T>> LoadAll(std::string_view folder);  // sorted by path
};

// Makes files with an extension loadable. Declared as a static constant in the .cpp of whoever owns the format.
struct AssetLoader {
  AssetLoader(std::string_view extension, std::vector<Tracked*> (*load)(std::string_view path, std::string_view bytes));
};

// An AssetLoader for files that hold the fields of one designer asset.
struct AssetFormat {
  AssetFormat(std::string_view extension, std::string_view registeredType);
};

// Makes the engine destroy the asset when the engine ends, if nobody has done so before.
void EndWithEngine(Asset& asset);
template <class T> T& MakeAsset() {
  T& made = *new T;
  EndWithEngine(made);
  return made;
}

// Called by the engine after the scenes have ended, and before any Global is deleted.
void EndAssets();

// The T in what was loaded: the asset or template itself, or a component of the template's top. Null: there is none.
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
