// ./bench abilities: films a grenade, a healing grenade, a radar, and an opponent's dome that stops a shell. Each film
// goes to pictures/NAME.png.
#include <filesystem>

#include "engine/assets/Asset.h"
#include "engine/render/Camera.h"
#include "engine/render/Window.h"
#include "engine/testing/PictureSheet.h"
#include "engine/testing/TestPeer.h"
#include "game/abilities/radar/RadarFX.h"
#include "game/abilities/thrown/ThrowableObject.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "game/weapons/guns/Projectile.h"
#include "tests/Hands.h"
#include "tests/OtherContent.h"
#include "tests/TestGame.h"

namespace {

using namespace game;

constexpr Quat Unturned{1, 0, 0, 0};

class Films {
 public:
  Films() {
    constexpr int Longest = 3500;  // seconds; clients accept no battle of more than an hour
    Window::Open(Output::Memory, 960, 540);
    Window::SetDrawing(false);
    m_game.StartWithServers({.content = ShortBattles(m_content.Path(), Longest), .countdown = 0});
  }

  bool Draw() {
    if (!m_game.scene.RunUntil([&] { return m_game.IsIn(game::RoomType::Lobby); }, 60)) return false;
    Matches().TryStartCustom("BattleScene_Foundry", "TeamDeathmatch", /*enableBot=*/false);
    if (!m_game.scene.RunUntil(Hands::IsInBattle, 60)) return false;
    m_game.scene.Run(5);
    m_place = Eyes().Position() + Eyes().Forward() * 9.0f - Vec3(0, 1, 0);
    Dome();
    Explode("HealingGrenade");
    Explode("Grenade");
    RadarFX::Show(*Resources::Load<SceneObject>("Effects/Sphere"), m_place, 14, {0.18f, 0.44f, 0.89f, 0.4f});
    Film("Radar");
    return true;
  }

 private:
  static SceneObject& Eyes() { return Camera::Main()->Object(); }

  void Dome() {
    TestPeer eve;
    eve.Enter(Enter::JoinOrCreate, Room::Current().Name(), "Eve");
    m_game.scene.Frames(40);
    const int id = Room::Current().Players().back()->actor.number * IdsPerActor + 1;
    eve.Spawn({id}, false, "Abilities/Objects/Dome", {3.0f, 10'000.0f, 60.0f, false});
    m_game.scene.Frames(15);
    NetObject::Find(id)->Object().SetPosition(m_place);
    m_game.scene.Run(2);
    const Vec3 muzzle = Eyes().Position() + Eyes().Forward() * 0.8f - Vec3(0, 0.15f, 0);
    const Ref<IWeaponController> gun = FindController<IPlayerWeaponController>()->CurrentWeapon();
    ThrowFrom(*gun, "Abilities/Objects/Shell", muzzle, {Eyes().Position(), Eyes().Forward()}, 36);
    Film("Dome");
    eve.Leave();
    m_game.scene.Run(1);
  }

  void Explode(const std::string& name) {
    NetObject::Create("Abilities/Objects/" + name, m_place, Unturned)->Find<ThrowableObject>()->Destroy(false);
    Film(name);
  }

  void Film(const std::string& name) {
    constexpr int Pictures = 12;
    PictureSheet sheet{Pictures};
    for (int i = 0; i < Pictures; ++i) {
      Window::SetDrawing(true);
      m_game.scene.Frames(2);
      sheet.Add();
      Window::SetDrawing(false);
      m_game.scene.Run(0.06);
    }
    WriteFile("pictures/" + name + ".png", sheet.ToPng());
    m_game.scene.Run(2);
  }

  const TemporaryFolder m_content;
  TestGame m_game;
  Vec3 m_place{0};  // where things happen, nine metres ahead
};

}  // namespace

int main() {
  std::filesystem::create_directory("pictures");
  return Films().Draw() ? 0 : 1;
}
