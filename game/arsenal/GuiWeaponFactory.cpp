#include "game/arsenal/GuiWeaponFactory.h"

#include "game/foundation/GameObjectExtensions.h"
#include "game/foundation/TheGame.h"
#include "game/weapons/IWeaponFactory.h"

namespace game {

void GuiWeaponFactory::GetOrWait(std::string_view resourceName, Done done) {
  const auto known = m_cache.find(resourceName);
  if (known != m_cache.end() && known->second) return done(known->second);
  const std::string name(resourceName);
  std::vector<Done>& waiting = m_waiting[name];
  waiting.push_back(std::move(done));
  if (waiting.size() > 1) return;
  TheGame::ioc().getClass<IWeaponFactory>()->GetWeapon(
      name, WeaponVisionType::Shop, OperationPriority::Low,
      {this, [this, name](Ref<SceneObject> model) { OnMade(name, model); }});
}

void GuiWeaponFactory::OnMade(const std::string& resourceName, Ref<SceneObject> model) {
  if (model) {
    model->SetActive(false);
    m_cache[resourceName] = model;
  }
  for (const Done& done : std::exchange(m_waiting[resourceName], {})) done(model);
}

GuiWeaponFactory::~GuiWeaponFactory() {
  for (const auto& [name, model] : m_cache) {
    if (model) GameObjectExtensions::DestroyWithMaterials(*model);
  }
}

Ref<IWeaponPreset> GuiWeaponFactory::GetPreset(std::string_view resourceName) {
  return TheGame::ioc().getClass<IWeaponFactory>()->GetWeaponPreset(resourceName);
}

}  // namespace game
