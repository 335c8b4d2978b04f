// Only with address checks: the graphics driver stays in memory until the program ends. Otherwise what it keeps for itself
// is reported as lost, since the library that knows of it is gone by then.
#ifdef SANITIZED

#include "engine/render/gpu/KeepDriver.h"

#include <dlfcn.h>
#include <link.h>

#include <cstring>

namespace engine {

void KeepDriver() {
  dl_iterate_phdr(
      [](dl_phdr_info* library, std::size_t, void*) {
        if (std::strstr(library->dlpi_name, "_dri.so"))
          dlopen(library->dlpi_name, RTLD_NOW | RTLD_NOLOAD | RTLD_NODELETE);
        return 0;
      },
      nullptr);
}

}  // namespace engine

#endif
