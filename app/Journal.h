#pragma once
#include <string>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/Scene.h"

// Tells on the terminal which scenes and screens come, and what goes wrong.
class Journal : public engine::Tracked {
 public:
  explicit Journal(bool savesPictures);
  bool IsClean() const { return m_faults == 0; }  // nothing was missing or threw

 private:
  void OnScene(const engine::Scene& scene, engine::LoadMode);
  void OnRecord(const engine::LogRecord& record);
  void OnFrameEnd();

  bool m_savesPictures;
  int m_faults = 0;
  std::string m_screen;  // the one opened last
};

// By type, the newest first.
std::vector<std::string> OpenedScreens();
