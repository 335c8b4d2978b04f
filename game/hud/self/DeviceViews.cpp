#include "engine/assets/Curve.h"
#include "engine/core/Device.h"
#include "engine/core/Engine.h"
#include "engine/ui/Text.h"
#include "game/data/texts/Locale.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/tools/Format.h"
#include "game/meta/server/ServerEvents.h"

namespace game {
namespace {

class BatteryView final : public Component {
 public:
  void OnFrame() override {
    if (Clock::RealNow() < m_nextUpdate) return;
    m_nextUpdate = Clock::RealNow() + m_updateInterval;
    const Device& device = Device::Current();
    m_image->SetFillAmount(device.battery);
    m_image->color = m_color.At(device.battery);
    m_chargeImage->Enable(device.charging);
  }
  static void Fields(auto&& field) {
    using T = BatteryView;
    field(Names<&T::m_image, &T::m_color, &T::m_updateInterval, &T::m_chargeImage>);
  }

 private:
  Ref<Image> m_image, m_chargeImage;
  Gradient m_color;
  float m_updateInterval = 5;
  double m_nextUpdate = 0;
};
const Registered<BatteryView> registeredBattery;

// Tells how long it takes until the servers stop for maintenance.
class ScreenMainHud final : public Component {
 public:
  void OnCreate() override {
    Broadcaster::On<Maintenance>() += {this, &ScreenMainHud::OnMaintenanceHandler};
    m_maintenanceText->Object().SetActive(false);
  }
  void OnFrame() override {
    if (!m_maintenanceText->Object().IsSetActive()) return;
    const auto left = static_cast<std::int64_t>(m_maintenanceStart - Clock::Utc());
    if (left != std::exchange(m_shown, left)) Show(left);
  }
  static void Fields(auto&& field) { field(Names<&ScreenMainHud::m_maintenanceText>); }

 private:
  void OnMaintenanceHandler(const Maintenance& maintenance) {
    m_maintenanceStart = static_cast<double>(maintenance.start);
    m_shown = 0;
    m_maintenanceText->Object().SetActive(m_maintenanceStart > Clock::Utc());
  }
  void Show(std::int64_t seconds) {
    m_maintenanceText->Object().SetActive(seconds >= 0);
    m_maintenanceText->text = Locale::TryGet("ui_maintenance", Converter::MsToFormatedString(seconds * 1000));
  }

  Ref<Text> m_maintenanceText;
  double m_maintenanceStart = 0;
  std::int64_t m_shown = 0;
};
const Registered<ScreenMainHud> registeredMaintenance;

}  // namespace
}  // namespace game
