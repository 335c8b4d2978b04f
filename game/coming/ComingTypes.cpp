// Components and assets that documents name already and nobody has written yet, by the folder where they will stand. A name
// goes once its class is there.
#include "engine/assets/Record.h"

static const bool areExpected = [] {
  using engine::ExpectTypes;
  // lobby
  ExpectTypes(R"(
InventoryBackgroundScreen
)");
  return true;
}();
