#pragma once
#include "engine/assets/Asset.h"

namespace engine {

// What code made and nobody destroyed ends with the engine.
void EndWithEngine(Asset&);

template <class T> T& Make() {
  T& made = *new T;
  EndWithEngine(made);
  return made;
}

}  // namespace engine
