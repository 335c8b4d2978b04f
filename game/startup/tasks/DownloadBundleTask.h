#pragma once
#include <filesystem>
#include <memory>
#include <optional>

#include "engine/assets/Package.h"
#include "engine/core/Routine.h"
#include "engine/net/Http.h"
#include "game/startup/ILoadingTask.h"
#include "game/startup/content/ContentPackages.h"

namespace game {

// Opens one content package: from the disk when it came with the game or was downloaded before, else from the server.
class DownloadBundleTask final : public ILoadingTask {
 public:
  explicit DownloadBundleTask(BundleInfo bundle);
  ~DownloadBundleTask() override { Stop(); }
  void Start() override;
  void Stop() override;
  float Progress() const override { return m_request ? m_request->Progress() : 0; }

  const BundleInfo& Info() const { return m_info; }
  bool IsDownload() const { return !m_file; }
  const std::shared_ptr<Package>& Bundle() const { return m_bundle; }  // null before it is complete

 private:
  Routine Run();
  bool IsLocal() const { return m_info.Type == BundleInfo::BundleType::Local; }
  std::string TakeAnswer();  // tells what is wrong with the answer; empty: nothing

  BundleInfo m_info;
  std::string m_url;
  std::optional<std::filesystem::path> m_file;  // none: it isn't on the disk
  std::optional<engine::HttpRequest> m_request;
  std::shared_ptr<Package> m_bundle;
  RoutineHandle m_run;
};

}  // namespace game
