#pragma once
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Json.h"

namespace engine {

class Asset;

// The files of the built-in folder or of a package. A file's name is its path with an extension.
class AssetSource {
 public:
  virtual ~AssetSource() = default;
  // The names of files, sorted.
  virtual std::vector<std::string> FilesAt(std::string_view pathWithoutExtension) const = 0;
  virtual std::vector<std::string> FilesBelow(std::string_view folder) const = 0;
  virtual std::optional<std::string> Read(std::string_view file) const = 0;
};

// Loads what is in a source, each file once, and owns it.
class AssetStore {
 public:
  using Fits = std::function<bool(Tracked& loaded)>;

  explicit AssetStore(std::unique_ptr<AssetSource> source) : m_source(std::move(source)) {}
  ~AssetStore() { EndAll(); }
  AssetStore(const AssetStore&) = delete;

  // The first fitting object at the path. Null: none.
  Tracked* Load(std::string_view path, const Fits& fits);
  std::vector<Tracked*> LoadBelow(std::string_view folder, const Fits& fits);
  // The unbuilt document of a template or scene.
  std::optional<Json> Document(std::string_view path) const;
  void EndAll();

  // Adds a package's store: from now on documents find what is in it.
  static void Open(std::shared_ptr<AssetStore> ofPackage);
  // What was loaded stays until the engine ends.
  static void Close(const std::shared_ptr<AssetStore>& ofPackage);
  // Looks in the built-in folder, then in the open packages.
  static Tracked* Find(std::string_view path, const Fits& fits);
  static std::optional<Json> FindDocument(std::string_view path);

 private:
  using Loaded = std::vector<Ref<Tracked>>;
  const Loaded& Get(const std::string& file);
  void LoadInto(Loaded& loaded, std::string_view file);
  static void NameAsset(Asset& asset, std::string_view path);
  void LoadTemplate(std::string_view path, const Json& document, Loaded& into);
  void LoadDesignerAssets(std::string_view path, const Json& document, Loaded& into);

  std::unique_ptr<AssetSource> m_source;
  std::map<std::string, Loaded, std::less<>> m_loaded;
};

// Puts a file into the built-in folder as long as this process lives, or until ClearPutFiles.
void PutFile(std::string_view file, std::string bytes);
void ClearPutFiles();

}  // namespace engine
