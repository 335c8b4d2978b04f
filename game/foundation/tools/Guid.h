#pragma once
#include <string>

namespace game {

std::string NewGuid();  // 36 characters, and nobody has had it before

}  // namespace game
