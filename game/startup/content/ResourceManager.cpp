#include "game/startup/content/ResourceManager.h"

#include "game/foundation/frames/OnMainThread.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/tools/FileUtility.h"

namespace game {
namespace {

void LogResult(std::string_view path, const Tracked* loaded) {
  if (loaded) {
    CinderLog::Log("Resource {0} is loaded", path);
  } else {
    CinderLog::LogError("Can't load resource at path {0}", path);
  }
}

std::string WithExtension(std::string_view path, std::string_view extension) {
  return std::string(path) + "." + std::string(extension);
}

Routine AfterOneFrame(std::function<void()> action) {
  co_await nextFrame();
  action();
}

}  // namespace

Tracked* ResourceManager::Find(std::string_view path, Extensions extensions, Fits fits) {
  Tracked* loaded = LoadResource(FileUtility::withoutExtension(path), fits);
  for (std::size_t i = 0; i < extensions.size() && !loaded; ++i) {
    const std::string file = WithExtension(path, extensions[i]);
    if (const std::shared_ptr<Package> package = m_bundleManager->FindPackage(file)) loaded = package->Find(file, fits);
  }
  LogResult(path, loaded);
  return loaded;
}

// If several files differ only in their extension, takes the one whose extension stands last in `extensions`.
void ResourceManager::FindPacked(std::string_view path, Extensions extensions, Fits fits,
                                 std::function<void(Tracked*)> done) {
  for (std::size_t i = extensions.size(); i-- > 0;) {
    const std::string file = WithExtension(path, extensions[i]);
    const std::shared_ptr<Package> package = m_bundleManager->FindPackage(file);
    if (!package) continue;
    CoroutineExtention::Run(AfterOneFrame([self = Ref(this), package, file, fits, done] {
      if (!self) return done(nullptr);  // the game has begun anew, and all packages are closed
      Tracked* loaded = package->Find(file, fits);
      LogResult(file, loaded);
      done(loaded);
    }));
    return;
  }
  LogResult(path, nullptr);
  done(nullptr);
}

}  // namespace game
