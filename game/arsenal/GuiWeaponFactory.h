#pragma once
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Scene.h"
#include "game/data/weapons/WeaponPreset.h"

namespace game {

// Makes models of weapons for one screen: inactive until somebody places them, and destroyed with the factory.
class GuiWeaponFactory : public Tracked {
 public:
  using Done = Delegate<Ref<SceneObject>>;

  ~GuiWeaponFactory() override;

  void GetOrWait(std::string_view resourceName, Done done);  // gives the model at once or later; null: no such weapon

  static Ref<IWeaponPreset> GetPreset(std::string_view resourceName);

 private:
  void OnMade(const std::string& resourceName, Ref<SceneObject> model);

  std::map<std::string, Ref<SceneObject>, std::less<>> m_cache;
  std::map<std::string, std::vector<Done>, std::less<>> m_waiting;
};

}  // namespace game
