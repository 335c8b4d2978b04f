#pragma once

namespace engine {

// A component that brings what it shows in line with its fields, once a frame between layout and drawing. So fields may
// be written at any time, and derived classes may override OnFrame and its like without calling the base's.
struct UiUpkeep {
  virtual void KeepUp() = 0;
};

}  // namespace engine
