#pragma once
#include <functional>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/Event.h"
#include "game/foundation/Game.h"

namespace engine {
class Texture;
struct AnimationClip;
struct AnimatorController;
struct Font;
struct Sprite;
}  // namespace engine

namespace game {

// The extensions of assets' files. Packages may have several files for an asset that differ only in their extension:
// GetResource then takes the extension that stands first in these lists, GetResourceAsync the last one.
inline constexpr std::string_view SpriteFileExtensions[] = {"tga", "psd", "png", "jpg"};
inline constexpr std::string_view AnimationFileExtensions[] = {"anim", "fbx"};
inline constexpr std::string_view AnimationControllerFileExtensions[] = {"controller"};
inline constexpr std::string_view FontsFileExtensions[] = {"otf", "asset"};
inline constexpr std::string_view PrefabsFileExtensions[] = {"prefab"};
inline constexpr std::string_view ScriptableObjectExtensions[] = {"asset"};

// The extensions of T's files in packages. Empty: packages have no such assets.
template <class T> constexpr std::span<const std::string_view> FileExtensions() {
  if (std::is_same_v<T, Texture> || std::is_same_v<T, Sprite>) return SpriteFileExtensions;
  if (std::is_same_v<T, AnimationClip>) return AnimationFileExtensions;
  if (std::is_same_v<T, AnimatorController>) return AnimationControllerFileExtensions;
  if (std::is_same_v<T, Font>) return FontsFileExtensions;
  if (std::is_same_v<T, SceneObject>) return PrefabsFileExtensions;
  if (std::is_base_of_v<Asset, T>) return ScriptableObjectExtensions;
  return {};
}

// Assets by path without extension, wherever they are: in the built-in folder, else in a content package.
class IResourceManager {
 public:
  virtual ~IResourceManager() = default;

  // Null: there is no such asset, and an error line says so.
  template <class T> Ref<T> GetResource(std::string_view path) {
    return As<T>(Find(path, FileExtensions<T>(), &IsLoadedAs<T>));
  }
  // The built-in assets below a path; if there are none, the packed ones whose names contain the path.
  template <class T> std::vector<Ref<T>> GetResourceAll(std::string_view path) {
    std::vector<Ref<T>> all = Resources::LoadAll<T>(path);
    if (!all.empty()) return all;
    for (Tracked* loaded : FindAllPacked(path, &IsLoadedAs<T>)) all.push_back(As<T>(loaded));
    return all;
  }
  // The built-in pictures below a path; if there are none, the packed ones: for "Icons/Gun" those whose names contain
  // "Icons/Gun.png".
  template <class T> std::vector<Ref<T>> GetAllSprites(std::string_view path) {
    std::vector<Ref<T>> all = Resources::LoadAll<T>(path);
    if (!std::is_same_v<T, Sprite>) return all;
    for (std::size_t i = 0; i < std::size(SpriteFileExtensions) && all.empty(); ++i) {
      const std::string_view extension = SpriteFileExtensions[i];
      all = GetResourceAll<T>(path.ends_with(extension) ? std::string(path)
                                                        : std::string(path) + "." + std::string(extension));
    }
    return all;
  }
  // Looks into packages only. Calls `onDone` in a later frame, with null if loading fails; at once with null if no
  // package has the asset.
  template <class T> void GetResourceAsync(std::string_view path, Delegate<Ref<T>> onDone) {
    FindPacked(path, FileExtensions<T>(), &IsLoadedAs<T>, [onDone](Tracked* loaded) { onDone(As<T>(loaded)); });
  }

 protected:
  using Extensions = std::span<const std::string_view>;
  using Fits = bool (*)(Tracked& loaded);
  virtual Tracked* Find(std::string_view path, Extensions extensions, Fits fits) = 0;
  virtual std::vector<Tracked*> FindAllPacked(std::string_view /*path*/, Fits) { return {}; }
  virtual void FindPacked(std::string_view path, Extensions extensions, Fits fits,
                          std::function<void(Tracked*)> done) = 0;

 private:
  template <class T> static Ref<T> As(Tracked* loaded) { return loaded ? LoadedAs<T>(*loaded) : nullptr; }
};

}  // namespace game
