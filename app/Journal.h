#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/Scene.h"

// Tells on the terminal which scenes and screens come, and what goes wrong.
class Journal : public engine::Tracked {
 public:
  explicit Journal(bool savesPictures);
  bool IsDone() const { return !m_savesAt; }      // no picture is waiting to be saved
  bool IsClean() const { return m_faults == 0; }  // nothing was missing or threw

 private:
  void OnScene(const engine::Scene& scene, engine::LoadMode);
  void OnRecord(const engine::LogRecord& record);
  void OnFrameEnd();

  // Takes the picture once loading is over and the screen has faded in. If another one comes first, there is none.
  void Picture(const std::string& name);
  void SavePicture();

  bool m_savesPictures;
  int m_faults = 0;
  std::size_t m_told = 0;           // bytes about faults and refusals
  std::string m_screen;             // the screen that opened last
  std::string m_picture;            // name of the next picture
  std::optional<double> m_savesAt;  // when the screen has faded in; none: there is nothing to save
};

// The types of the open screens, the newest first.
std::vector<std::string> OpenedScreens();
