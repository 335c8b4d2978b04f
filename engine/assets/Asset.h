#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Ref.h"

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

}  // namespace engine
