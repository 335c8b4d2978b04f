#pragma once
#include "engine/net/Bytes.h"

namespace engine {}  // namespace engine
