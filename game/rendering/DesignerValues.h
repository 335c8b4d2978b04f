#pragma once
#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "game/foundation/Game.h"

namespace game {

// A number that designers store and the running game may change: the stored one stays as it was.
template <class T> struct DesignerValue : Asset {
  T value{}, runtameValue{};

  void OnLoad() override { runtameValue = value; }
  static void Fields(auto&& field) { field(Names<&DesignerValue::value>); }
};
struct FloatVariable : DesignerValue<float> {};
struct Float4Variable : DesignerValue<Vec4> {};

}  // namespace game
