#pragma once
#include "game/foundation/BaseGameObject.h"
#include "game/presentation/skin/ISkinsSceneController.h"

namespace game {

class SkinsSceneController final : public BaseGameObject, public ISkinsSceneController {
 public:
  const std::vector<Ref<PlayerSkinContainer>>& AvailableSkins() const override { return m_availableSkins; }
  Ref<PlayerSkinContainer> GetSkinContainer(BodyType type) const override;
  int GetBodyIndex(BodyType type) const override;

  void OnCreate() override;
  static void Fields(auto&& field) { field(Names<&SkinsSceneController::m_availableSkins>); }

 private:
  std::vector<Ref<PlayerSkinContainer>> m_availableSkins;
};

}  // namespace game
