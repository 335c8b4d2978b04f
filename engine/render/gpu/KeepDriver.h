#pragma once

namespace engine {

#ifdef SANITIZED
void KeepDriver();
#else
inline void KeepDriver() {}
#endif

}  // namespace engine
