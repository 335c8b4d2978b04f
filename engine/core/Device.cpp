#include "engine/core/Device.h"

#include <sys/utsname.h>
#include <unistd.h>

#include <cstdlib>
#include <utility>

#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/Project.h"
#include "engine/core/Random.h"

namespace engine {

namespace {

constexpr std::pair<std::string_view, std::string_view> LanguagesByCode[] = {
    {"ar", "Arabic"},   {"de", "German"}, {"es", "Spanish"},    {"fr", "French"},  {"it", "Italian"},
    {"ja", "Japanese"}, {"ko", "Korean"}, {"pt", "Portuguese"}, {"ru", "Russian"}, {"tr", "Turkish"},
};

std::string SystemLanguage() {
  const char* locale = std::getenv("LANG");
  const std::string_view code = locale ? std::string_view(locale).substr(0, 2) : "";
  for (const auto& [known, name] : LanguagesByCode) {
    if (code == known) return std::string(name);
  }
  return "English";
}

// Made at the game's first start, and kept beside the player's data.
std::string DeviceId() {
  const std::filesystem::path path = Folders::Data() / "device";
  if (std::optional<std::string> kept = ReadFile(path); kept && kept->size() == 32) return *kept;
  std::string id = SecretDigits();
  if (!WriteFile(path, id)) {
    Log::Error("Nothing can be kept in " + Folders::Data().string() + ": the next start will have a new player");
  }
  return id;
}

struct ThisDevice : Device {
  ThisDevice() {
    version = Project::Current().version;
    if (utsname names; uname(&names) == 0) {
      system = std::string(names.sysname) + " " + names.release;
      model = processor = names.machine;
    }
    memoryMB = static_cast<int>(sysconf(_SC_PHYS_PAGES) / 1024 * sysconf(_SC_PAGESIZE) / 1024);
    language = SystemLanguage();
    id = DeviceId();
  }
};
Global<ThisDevice> device;

}  // namespace

Device& Device::Current() { return *device; }

void Device::Open(std::string_view url) const {
  if (openUrl) return openUrl(url);
  Log::Warning("Nothing here opens " + std::string(url));
}

}  // namespace engine
