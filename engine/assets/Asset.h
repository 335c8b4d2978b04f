#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Ref.h"

namespace engine {

class Asset : public Tracked {  // shared data with a name; designer assets derive from it
 public:
  std::string name, path;
  virtual void OnLoad() {}  // after its fields are read, also in a copy
  void Destroy();           // at once; a later Load reads it again
};
struct TextAsset : Asset {
  std::string text;
};  // .json .txt .csv
template <class T> T& CopyAsset(
    const T& original);  // registered fields; the name gets "(Clone)"; the owner destroys it. Can be specialised
struct Resources {       // T: asset, SceneObject (a template), or component (of a template's root)
  template <class T>
  static Ref<T> Load(std::string_view path);  // built-in folder, no extension; absent: none, no log line
  template <class T> static std::vector<Ref<T>> LoadAll(std::string_view folder);  // by path
};
struct AssetLoader {  // one line in the .cpp of whoever owns the format
  AssetLoader(std::string_view extension, std::vector<Tracked*> (*load)(std::string_view path, std::string_view bytes));
};

}  // namespace engine
