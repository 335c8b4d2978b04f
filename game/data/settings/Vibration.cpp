#include "game/data/settings/Vibration.h"

#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "game/data/settings/IClientSettings.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/tools/Timers.h"

namespace game {
namespace {

struct Pattern {
  std::vector<int> parts;
  std::size_t next = 0;
  int repeat = -1;
  Ref<Timer> timer;

  void Play() {
    if (next == parts.size() && repeat >= 0) next = static_cast<std::size_t>(repeat);
    if (next >= parts.size()) return;
    const int milliseconds = parts[next];
    const bool isRest = next++ % 2 == 0;
    if (!isRest) Device::Current().vibrate(milliseconds);
    timer = Timer::Create(static_cast<float>(milliseconds) / 1000, [this] { Play(); });
  }
};
Global<Pattern> pattern;

}  // namespace

void Vibration::Vibrate(int milliseconds) {
  const Ref<IClientSettings> settings = TheGame::ioc().getClass<IClientSettings>();
  const auto& vibrate = Device::Current().vibrate;
  if (settings && settings->Controls().Vibration && vibrate) vibrate(milliseconds);
}

void Vibration::Vibrate(std::vector<int> parts, int repeat) {
  Cancel();
  if (!Device::Current().vibrate) return;
  *pattern = {.parts = std::move(parts), .repeat = repeat};
  pattern->Play();
}

void Vibration::Cancel() {
  if (pattern->timer) pattern->timer->Object().Destroy();
}

}  // namespace game
