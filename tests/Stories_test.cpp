// What happens in a battle, told as its player would, and compared with tests/stories.txt.
#include <gtest/gtest.h>

#include <cmath>
#include <sstream>

#include "engine/animation/Animator.h"
#include "engine/core/Device.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "engine/testing/Stored.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/drawing/DrawingBuilder.h"
#include "game/abilities/IPlayerAbilityController.h"
#include "game/abilities/IRadarInstance.h"
#include "game/battle/score/IPointsController.h"
#include "game/data/weapons/ServerWeaponContainer.h"
#include "game/meta/weapons/IPlayerEquipment.h"
#include "game/presentation/CameraInfoModel.h"
#include "game/weapons/IPlayerWeaponController.h"
#include "game/weapons/hands/MeleeWeaponController.h"
#include "tests/Ears.h"
#include "tests/Hands.h"
#include "tests/Mimic.h"
#include "tests/OtherContent.h"
#include "tests/TestGame.h"

namespace game {
namespace {

// The diary's grain: changes within one step share a line, and AreAlike measures its tolerance in
// it.
constexpr double Step = 0.2;  // seconds

// What changes, and after how many seconds: "0.2 hear Rifle 1, my rounds 29 28".
struct Diary {
  using Facts = std::map<std::string, int>;
  // Title lines start at the margin and Tell's lines with two spaces; Read tells them apart by
  // that.
  std::string story;
  // Each value is appended with a space before it, so one name can carry several. The map sorts
  // names, which keeps the text the same from run to run.
  std::map<std::string, std::string> now;  // new values of what has changed in this step
  Facts facts;

  // Takes the first facts as the state to compare with, so what is already there when a paragraph
  // begins is not told as a change.
  void Begin(const std::string& title, Facts first) {
    story += title + "\n";
    facts = std::move(first);
    now.clear();
  }
  // A name missing on either side counts as 0. If facts hold Rifle 1 and next has no Rifle, " 0"
  // is noted; if a second one appears, " 2". Next replaces facts, so each change is noted once.
  void Compare(Facts next) {
    for (const auto& [name, value] : facts) next.try_emplace(name, 0);
    for (const auto& [name, value] : next)
      if (value != facts[name]) now[name] += " " + std::to_string(value);
    facts = std::move(next);
  }
  // Writes one line for the step and empties the notes; a step without changes leaves no line. The
  // exchange both clears the map and says whether there was anything to end with a newline.
  void Tell(double time) {
    if (!now.empty()) story += Format("  {0:F1}", time);
    for (const auto& [name, values] : now) story += (name == now.begin()->first ? " " : ", ") + name + values;
    if (!std::exchange(now, {}).empty()) story += "\n";
  }
};

// Writes down what one hears and what changes for whom; and in a second diary what all of it looks like.
class Teller {
 public:
  // The callback holds this object's address, hence the destructor that takes it away again.
  // Vibrations go straight into the notes of the looks, as they are events and not a state that
  // Compare could find.
  explicit Teller(const Recorder& room) : m_room(room) {
    Device::Current().vibrate = [this](int milliseconds) { m_looks.now["feel"] += " " + std::to_string(milliseconds); };
  }
  ~Teller() { Device::Current().vibrate = nullptr; }

  // The order matters. The places must be forgotten before Look, which notes where each one stands
  // now, and the old looks before LookCloser, which would otherwise carry the last paragraph's
  // effects into this one.
  void Begin(const std::string& title) {
    Random::Shared() = Random(1);  // each paragraph has the same chances, whatever happened before
    m_start = Clock::Now();
    m_step = 0;
    m_places.clear();
    m_deeds.Begin(title, Look());
    m_looks.facts.clear();
    m_looks.Begin(title + ", and how it looks", LookCloser());
    // Packets before this index belong to what happened earlier and are not counted.
    m_said = m_room.said.size();
    // What is heard at this moment lands in the notes and is thrown away by the next line, so the
    // paragraph starts silent.
    Listen();
    m_deeds.now.clear();
    m_isTelling = true;
  }
  // Called from Frame only. Time that passes through game.scene directly goes unseen, as does all
  // that happens between End and the next Begin.
  void Watch() {  // each frame
    if (!m_isTelling) return;
    // The 0.01 guards against rounding: 0.6 / 0.2 can come out just under 3 and would fall into
    // step 2.
    const int step = int((Clock::Now() - m_start) / Step + 0.01);
    // The finished step is written while m_step still has its number, before this frame's sounds
    // and changes are gathered. A change at 0.35 s therefore stands under 0.2.
    if (step != m_step) Tell();
    m_step = step;
    Listen();
    m_deeds.Compare(Look());
    m_looks.Compare(LookCloser());
  }
  // The last step has no following frame to write it, so it is written here; then come the packets
  // of the whole paragraph.
  void End() {
    Tell();
    TellSaid();
    m_isTelling = false;
  }
  std::string Story() const { return m_deeds.story + m_looks.story; }

 private:
  void Tell() {
    m_deeds.Tell(m_step * Step);
    m_looks.Tell(m_step * Step);
  }
  // Counts calls and spawns by name since Begin, and moves m_said past them. The line bears no
  // time, only "say", because it sums up the paragraph.
  void TellSaid() {
    std::string& story = m_deeds.story;
    std::map<std::string, int> said;
    for (; m_said < m_room.said.size(); ++m_said) {
      const std::string& packet = m_room.said[m_said].packet;
      // The first byte is the kind of packet, the rest its values. The name is the fourth value of
      // a call and the third of a spawn.
      if (const Op op = Op(packet.front()); op == Op::Call || op == Op::Spawn)
        ++said[ToText(ReadValues(packet.substr(1))->at(op == Op::Call ? 3 : 2))];
    }
    said.erase("ApplyHeal");  // comes in small steps at any moment; the health tells of it
    for (const auto& [name, count] : said)
      story += (name == said.begin()->first ? "  say " : ", ") + name + " " + std::to_string(count);
    if (!said.empty()) story += "\n";
  }

  // Adds a " 1" for each voice, so two shots within one step read "hear Rifle 1 1".
  void Listen() {
    constexpr float Near = 3;  // metres
    const Ref<AudioListener> head = AudioListener::Current();
    for (const Voice* voice : m_ears.Hear()) {
      // A voice that follows a thing is where that thing is now; one with neither thing nor place,
      // or with no listener about, counts as near.
      const std::optional<Vec3> place = voice->follows ? voice->follows->Position() : voice->place;
      const bool isFar = place && head && glm::distance(*place, head->Object().Position()) > Near;
      if (!voice->isMusic) m_deeds.now["hear " + WithoutNumber(voice->clip->name) + (isFar ? " far" : "")] += " 1";
    }
  }

  // Takes stock of the players and of the visible things. It reads the last facts too, to smooth
  // returning health, so its result depends on the Look before it.
  Diary::Facts Look() {
    constexpr int Coarse = 100;       // health that comes back by and by is told in such steps
    constexpr int Far = 9;            // metres
    constexpr float Rounding = 0.4f;  // metres, added before rounding down: so 0.99 and 1.01 are the same
    Diary::Facts facts;
    for (const Ref<PlayerModel>& model : FindController<IBattleSceneController>()->AllPlayerModels()) {
      const IGamePlayerController& player = *model->Controller;
      const std::string whose = model->IsLocal ? "my " : "her ";
      // Names are made of "my" or "her" and the fact, so this suits a battle of two: a second
      // opponent would overwrite the first.
      const auto know = [&](const std::string& what, int value) { facts[whose + what] = value; };
      const int health = player.Health().hp, last = m_deeds.facts[whose + "health"];
      // Loss is told exactly, gain only at full hundreds. From 4950, a rise to 4990 rounds to 4900
      // and stays 4950; 5010 gives 5000. The max keeps a gain from looking like a loss.
      know("health", health > last ? std::max(last, health / Coarse * Coarse) : health);
      const Vec3 place = player.Object().Position();
      // Distance from where the player stood at the paragraph's first look, in whole metres up to
      // 9. The place is kept by "my" or "her", not by body, so a new body after death is measured
      // from the old start.
      know("way",
           std::min(int(glm::distance(m_places.try_emplace(whose, place).first->second, place) + Rounding), Far));
      know("armor", player.Health().armor);
      know("death", player.IsDead());
      know("stun", player.IsStunned());
      know("invisibility", player.IsInvisible());
      know("mark", player.Object().Find<IRadarInstance>()->IsMarked());
      know("points", player.PointsController()->StatInfo().points);
      const auto weapons = player.PlayerWeaponController();
      // With no gun in hand the name is left out, which Compare takes for 0.
      if (model->IsLocal && weapons->CurrentWeapon()) know("rounds", weapons->CurrentWeapon()->CurrentClipAmmo());
    }
    // A set, so a gun drawn by several renderers counts once. Its order by address does no harm,
    // as the counts go into a sorted map.
    std::set<const SceneObject*> things;
    for (const Ref<Renderer>& renderer : Scenes::FindAll<Renderer>())
      if (renderer->IsEnabled()) things.insert(&ThingOf(renderer->Object()));
    for (const SceneObject* thing : things) ++facts[WithoutNumber(thing->name)];
    return facts;
  }
  // What stands on the screen, how all move, and what flies, flashes and smokes.
  Diary::Facts LookCloser() {
    Diary::Facts facts;
    for (const Drawn& drawn : DrawingBuilder::Current().AllDrawn()) {
      if (!drawn.graphic) continue;
      const Color& color = drawn.graphic->color;
      // The hue is part of the name: when one of three marks turns red, the plain name falls to 2
      // and the red one rises to 1.
      ++facts[WithoutNumber(drawn.graphic->Object().name) + Hue(color.r, color.b)];
    }
    for (const Ref<Animator>& animator : Scenes::FindAll<Animator>()) {
      for (const std::string& state : StatesOf(*animator))
        ++facts[WithoutNumber(animator->Object().name) + " " + WithoutNumber(state)];
    }
    LookAtEffects(facts);
    // In a usual perspective matrix this element is the vertical scale, which grows as the view
    // narrows: 60 degrees give 1.73, told as 17. Without such a matrix the identity gives 10.
    const Mat4 hands = Shaders::Globals().Get<Mat4>("_CustomProjectionMatrix").value_or(Mat4(1));
    facts["my hands nearer"] = int(10 * hands[1][1]);
    // Steps of four degrees, so small changes of the view are mostly not told: 60 is 15, and 59 is
    // 14.
    facts["sight"] = int(FindController<IBattleSceneController>()->MainCamera()->fieldOfView / 4);
    return facts;
  }
  // Adds effects and the sizes of free things to the facts, then raises each "see" value to at
  // least its last one. Within a paragraph these values never fall.
  void LookAtEffects(Diary::Facts& facts) const {
    for (const Ref<ParticleSystem>& effect : Scenes::FindAll<ParticleSystem>()) {
      if (effect->IsPlaying()) facts["see " + WithoutNumber(effect->Object().name)] = 1;
    }
    for (const Ref<Renderer>& renderer : Scenes::FindAll<Renderer>()) {
      if (!renderer->IsEnabled() || dynamic_cast<const ParticleSystem*>(renderer.Get())) continue;
      const SceneObject& thing = ThingOf(renderer->Object());
      if (thing.Find<IWeaponController>()) ++facts[thing.name + " parts"];  // none while a scope hides the gun
      // Only things at the top of the scene get a size; what hangs on another thing moves and
      // turns with it.
      if (thing.Parent()) continue;
      int& size = facts["see " + WithoutNumber(thing.name) + " metres"];
      // The largest part counts, also among several things of the same name.
      size = std::max(size, SizeOf(renderer->WorldBounds()));
    }
    // Only what appears or grows is told: when sparks end and streaks shrink is chance.
    for (const auto& [name, value] : m_looks.facts)
      if (name.starts_with("see ")) facts[name] = std::max(facts[name], value);
  }
  static int SizeOf(const Bounds& bounds) {  // 1, 2, 4, 8 ... metres
    // The diagonal of the box. The lower limit keeps the logarithm from going below 0, the upper
    // one ends the scale at 64.
    const float length = std::clamp(glm::distance(bounds.min, bounds.max), 1.0f, 64.0f);
    // Rounds the exponent, not the length: 2.8 metres become 2, and 3 metres become 4. Sizes that
    // vary a little by chance thus mostly read the same.
    return int(std::exp2(std::round(std::log2(length))));
  }
  // Compares red with blue alone, so yellow counts as red, while white, grey and pure green get no
  // word.
  static const char* Hue(float red, float blue) {
    constexpr float Clearly = 0.25f;
    return red > blue + Clearly ? " red" : blue > red + Clearly ? " blue" : "";
  }
  // The animator's state in each layer.
  static std::vector<std::string> StatesOf(const Animator& animator) {
    // The animator knows its state only as a hash, so the hashes of the graph's state names are
    // compared with it. An animator without a controller gives an empty list.
    std::vector<std::string> names;
    const AnimatorController* graph = animator.Controller().Get();
    while (graph && graph->base) graph = graph->base.Get();
    for (int layer = 0; graph && layer < int(graph->layers.size()); ++layer) {
      for (const AnimatorController::State& state : graph->layers[std::size_t(layer)].states) {
        // Drops all up to the first slash. Without a slash, npos + 1 is 0 and the whole name
        // stays.
        const std::string name = state.name.substr(state.name.find('/') + 1);
        if (NameHash(name) == animator.State(layer).nameHash) names.push_back(name);
      }
    }
    return names;
  }
  static std::string WithoutNumber(const std::string& name) {  // "Rifle_2" is "Rifle"
    return name.substr(0, name.find_last_not_of("_0123456789") + 1);
  }
  // The thing that one would name: a gun, not its barrel.
  static const SceneObject& ThingOf(const SceneObject& part) {
    // Climbs until it meets a gun, an ability or a melee weapon, the top of the scene, or the last
    // thing below a player. The player itself is never the answer for one of its parts.
    const SceneObject* thing = &part;
    while (!thing->Find<IWeaponController>() && !thing->Find<IActiveAbilityController>() &&
           !thing->Find<MeleeWeaponController>() && thing->Parent() && !thing->Parent()->Find<IGamePlayerController>())
      thing = thing->Parent().Get();
    return *thing;
  }

  const Recorder& m_room;
  Diary m_deeds, m_looks;
  double m_start = 0;
  int m_step = 0;
  bool m_isTelling = false;
  std::map<std::string, Vec3> m_places;  // where people stood at first
  std::size_t m_said = 0;
  Ears m_ears;
};

struct Stories : testing::Test {
  Stories() {
    // Both servers must be set before the game starts and looks for them.
    Servers::Set("meta", std::make_shared<backend::MetaServer>(
                             backend::MetaSettings{.content = ShortBattles(folder.Path() / "content", 3500),
                                                   .data = folder.Path() / "data",
                                                   .account = "veteran",
                                                   .countdown = 0}));
    Servers::Set("rooms", room);
    game.Start();
    game.watcher.LookAway();
    EXPECT_TRUE(game.scene.RunUntil([&] { return game.IsIn(RoomType::Lobby); }, 60));
    Equipment().TryEquipMainWeapon(1, WeaponConfigs().Find("S3_Sniper")->Id(), {});
    game.scene.Run(1);
    Matches().TryStartCustom("BattleScene_Foundry", "Deathmatch", /*enableBot=*/false);
    EXPECT_TRUE(game.scene.RunUntil(Hands::IsInBattle, 60));
    game.scene.Run(4);
  }

  // Like game.scene.Run, but each frame passes the teller. The 0.01 keeps a rounding error in the
  // clock from adding a frame.
  void Run(double seconds) {
    for (const double end = Clock::Now() + seconds - 0.01; Clock::Now() < end;) Frame();
  }
  void Frame() {
    game.scene.Frames();
    teller.Watch();
  }

  // Goes on in another body, with this gun and this ability.
  void Take(const std::string& gun, const std::string& ability) {
    const Ref<IGamePlayerController> before = Hands::Me();
    // A copy, taken before the body is destroyed; the new body gets the same data but for gun and
    // ability.
    PlayerInitializationData data = before->PlayerInitializationData();
    data.Weapons.MainWeapons.resize(1);
    data.Weapons.MainWeapons[0].ServerContainer = *WeaponConfigs().Find(gun);
    data.Weapons.ActiveAbility = AbilityModel(ability);
    before->PerformDestroy();
    game.scene.Frames(3);
    const PlayerCreationData creation{.IsPlayer = true, .BaseBodyType = data.SkinConfiguration.Type};
    // Creating the body over the net puts it among the recorded packets, so Eve can repeat the
    // change by repeating the deed.
    NetObject::Create("PlayerRepresent", Vec3(0), Quat(1, 0, 0, 0), {creation.Serialize()})
        ->Find<IGamePlayerController>()
        ->Init(data);
    game.scene.Run(1);
  }
  // Stands at one end of a free way, and looks to the other.
  void Stand(bool there) {
    Hands::Me()->Object().SetPosition(Ends[there]);
    LookAt(Ends[!there] + Vec3(0, 0.3f, 0));
  }
  // Uses the scene's own frames, so turning is not told even if a paragraph were open.
  void LookAt(Vec3 place) {
    for (int i = 0; i < 30; ++i) {
      hands.LookAt(place);
      game.scene.Frames();
    }
  }
  // Errors are checked after each paragraph and name it, but do not stop the test.
  void Tell(const std::string& title, auto&& happens) {
    teller.Begin(title);
    happens();
    teller.End();
    EXPECT_EQ(game.scene.Errors(), "") << title;
  }
  // Something that I did, which Eve can repeat.
  struct Deed {
    // From is included and to is not. Indices stay good while the list grows, where pointers would
    // not.
    std::size_t from = 0, to = 0;  // its packets among all that was said
  };
  // Keeps the gaps between packets: if they were said at 10.0 and 10.5 and the repeat begins at
  // 40, they go out at 40 and 40.5. The deed must hold at least one packet, and Eve must be there.
  void Repeat(Deed deed) {
    const double later = Clock::Now() - room->said[deed.from].time;
    for (; deed.from < deed.to; ++deed.from) {
      // A copy, since the frames below may add packets and move the list in memory.
      const Recorder::Said said = room->said[deed.from];
      while (Clock::Now() < said.time + later - 0.01) Frame();
      eve->Do(said);
    }
  }
  // Marks all packets recorded while the given action runs, so whatever should be repeated must
  // happen inside it.
  Deed Do(auto&& what) {
    const std::size_t from = room->said.size();
    what();
    return {from, room->said.size()};
  }
  void Fire() {
    const auto weapon = Hands::Me()->PlayerWeaponController()->CurrentWeapon();
    hands.Fire(true);
    const int full = weapon->CurrentClipAmmo();
    // Waits for the first round to leave, as guns differ in how soon they fire. The limit of 300
    // frames ends the wait if none does.
    for (int i = 0; i < 300 && weapon->CurrentClipAmmo() == full; ++i) Frame();
    Run(0.2);
    hands.LetGo();
    Run(1);
    hands.Hold(KeyCode{'r'});
    Run(3.5);
    hands.LetGo();
  }
  // Lets go of this key alone, so a held 'w' goes on through a slide or jump; LetGo would end the
  // run as well.
  void Press(KeyCode key, double seconds = 0.1) {
    hands.Hold(key);
    Run(seconds);
    hands.Hold(key, false);
  }
  void AimAndFire() {
    hands.Aim(true);
    Run(0.8);
    hands.Fire(true);
    Run(0.1);
    hands.Fire(false);
    Run(0.5);
    hands.Aim(false);
    Run(1);
  }
  void Use() {
    hands.Hold(KeyCode{'e'});
    Run(0.5);
    hands.LetGo();
    Run(8);
  }

  void RunAround() {
    hands.Hold(KeyCode{'w'});
    Run(1.3);
    for (const char key : {'c', ' '}) Press(KeyCode{key}), Run(1.1);
    hands.LetGo();
    Run(1);
  }

  // Eight metres apart: farther than the 3 metres within which sounds count as near, so what
  // happens at the other end is heard as far.
  static constexpr Vec3 Ends[] = {{-29, 0.9f, -8}, {-29, 0.9f, 0}};
  // Members are built in this order and destroyed in reverse: the folder and the recorder outlast
  // the game, and the teller, which refers to the recorder, goes before it.
  TemporaryFolder folder;
  std::shared_ptr<Recorder> room = std::make_shared<Recorder>();
  TestGame game;
  Hands hands{game.scene};
  Teller teller{*room};
  // Empty until the test lets her in; Repeat may be called only after that.
  std::optional<Mimic> eve;
};

// For each name like "I come back: my health" its times and values.
using Told = std::map<std::string, std::vector<std::pair<double, std::string>>>;

// Turns a story back into lists by title and name, so that a comparison does not depend on which
// changes shared a line.
Told Read(const std::string& story) {
  Told told;
  std::istringstream lines(story);
  std::string title, part;
  for (std::string line; std::getline(lines, line);) {
    if (!line.starts_with(' ')) {
      title = line;
      continue;
    }
    std::istringstream parts(line);
    parts >> part;
    const double time = part == "say" ? 0 : std::stod(part);
    while (std::getline(parts >> std::ws, part, ',')) {
      // The name ends at the last character that is neither digit nor space: "my rounds 29 28"
      // splits into "my rounds" and the values 29 and 28, both at the line's time.
      const std::size_t values = part.find_last_not_of("0123456789 ") + 1;
      std::istringstream each(part.substr(values));
      for (std::string value; each >> value;) told[title + ": " + part.substr(0, values)].emplace_back(time, value);
    }
  }
  return told;
}

// Times may differ by a step, since another processor rounds differently.
bool AreAlike(const Told::mapped_type& one, const Told::mapped_type& other) {
  // Values must be the same, in number and order. Half a step is added to the allowed one for
  // rounding: 0.2 s apart passes, 0.4 s does not.
  return std::ranges::equal(one, other, [](const auto& a, const auto& b) {
    return a.second == b.second && std::abs(a.first - b.first) < 1.5 * Step;
  });
}

std::string ToText(const Told::mapped_type& told) {
  std::string text;
  for (const auto& [time, value] : told) text += Format("{0} at {1:F1}, ", value, time);
  return text.empty() ? "nothing" : text.substr(0, text.size() - 2);
}

// Takes copies because it fills gaps in both: a name found on one side only is compared with an
// empty list and reported as "nothing".
void ExpectAlike(Told before, Told now) {
  for (const auto& [what, told] : before) now[what];
  for (const auto& [what, told] : now)
    EXPECT_TRUE(AreAlike(before[what], told)) << what << " was " << ToText(before[what]) << "; is " << ToText(told);
}

// The lives that are told: together they have each kind of gun, and each ability.
constexpr struct {
  const char *gun, *ability;
  int health = 5000;  // health and armor at the beginning; 5000 fills both up
  float aim = 0.3f;   // metres above Eve's middle at which I aim; -30: at my own feet
  // Sets a second life with the same gun and ability apart; under equal titles Read would join the
  // two into one list.
  const char* title = "";
} Lives[] = {{"S1_Rifle", "GrenadeAbility", 5000, -2},
             {"S1_Pistol", "AidKitAbility", 500},
             {"S2_Machinegun", "DashAbility"},
             {"S2_Shotgun", "ScannerAbility"},
             {"S3_Sniper", "HealingGrenadeAbility", 500},
             {"S3_Backup", "StunAbility"},
             {"S4_Flamethrower", "RadarAbility"},
             {"S5_Heavy", "InvincibilityAbility"},
             {"S6_Launcher", "MarkerAbility"},
             {"S4_Rifle", "InvisibilityAbility"},
             {"S5_Shotgun", "MinefieldAbility"},
             {"S6_Sniper", "ShieldDomeAbility"},
             {"S1_Rifle", "GrenadeAbility", 5000, -30, " again"}};

TEST_F(Stories, AreAsBefore) {
  bool there = true;
  const auto isBody = [](const Recorder::Said& said) {
    return PacketText(said.packet).find("PlayerRepresent") != std::string::npos;
  };
  const std::size_t born = std::size_t(std::ranges::find_if(room->said, isBody) - room->said.begin());
  Stand(there);
  const std::size_t stood = room->said.size();
  eve.emplace();
  game.scene.Frames(10);
  Stand(there = !there);
  Repeat({born, stood});
  eve->Face(*Hands::Me()->View());
  game.scene.Run(1);
  // Both paragraphs lie in one deed, since Eve has to fall and come back in a single repeat.
  const Deed death = Do([&] {
    Tell("I fall while running", [&] {
      hands.Hold(KeyCode{'w'});
      Run(0.5);
      Hands::Me()->SetHealthAndArmor(0, 0);
      Run(0.5);
      hands.LetGo();
      Run(2);
    });
    Tell("I come back", [&] {
      for (int i = 0; i < 1000 && Hands::Me()->IsDead(); ++i) {
        if (i % 60 == 0) hands.Tap<RespawnButton>("respawnButton");
        Frame();
      }
      Run(2);
    });
  });
  Tell("Eve falls and comes back", [&] { Repeat(death); });
  const auto face = [&] {
    Hands::Me()->SetHealthAndArmor(5000, 5000);
    Repeat(Do([&] { Stand(there); }));
    Stand(there = !there);
  };
  face();
  // Their order counts: the gun taken in the second is the one aimed in the third.
  const std::pair<const char*, std::function<void()>> deeds[] = {
      {"aim and fire", [&] { AimAndFire(); }},
      {"take the other gun", [&] { Press(KeyCode{'q'}), Run(1.2); }},
      {"aim through its scope and fire", [&] { AimAndFire(); }},
      // Eve repeats this and ends close to me, where the stab can reach her.
      {"run and slide", [&] { hands.Hold(KeyCode{'w'}), Run(1.2), Press(KeyCode{'c'}), Run(0.8), hands.LetGo(); }},
      {"jump, aim and stab", [&] {
         Press(KeyCode{' '}), Run(1), hands.Aim(true), Run(0.4), Press(KeyCode{'f'}), Run(1.2);
         hands.LetGo(), Run(0.2);  // stops aiming
       }}};
  for (const auto& [what, act] : deeds) {
    const Deed deed = Do([&] { Tell(std::string("I ") + what, act); });
    face();
    Tell(std::string("I see Eve ") + what, [&] { Repeat(deed); });
  }
  face();
  for (const auto& [gun, ability, health, aim, title] : Lives) {
    // Recorded but not told: Eve needs the new body, gun and place before she can repeat the shot.
    const Deed life = Do([&] {
      Take(gun, ability);
      eve->Face(*Hands::Me()->View());
      Stand(there);
    });
    const Deed shot = Do([&] { Tell(std::string("I fire ") + gun + title, [&] { Fire(); }); });
    const Deed use = Do([&] {
      // Inside the deed, so the same health is part of what Eve repeats. Starting at 500 leaves
      // room for health to rise.
      Hands::Me()->SetHealthAndArmor(health, health);
      LookAt(Ends[!there] + Vec3(0, aim, 0));
      Tell(std::string("I use ") + ability + title, [&] { Use(); });
    });
    Stand(there = !there);
    Hands::Me()->SetHealthAndArmor(5000, 5000);
    Repeat(life);
    game.scene.Run(1);
    game.scene.Log();  // drops errors of the screen: Take has destroyed the body with its camera
    Tell(std::string("Eve fires ") + gun + title, [&] { Repeat(shot); });
    Tell(std::string("Eve uses ") + ability + title, [&] { Repeat(use); });
    // Made a string because two char pointers would compare addresses, not text.
    if (ability != std::string("MinefieldAbility")) continue;
    Hands::Me()->SetHealthAndArmor(5000, 5000);
    Tell("I run into her mines", [&] {
      hands.Hold(KeyCode{'w'});
      // Runs until the armor is gone, or for 200 frames if nothing hurts me.
      for (int i = 0; i < 200 && Hands::Me()->Health().armor > 0; ++i) Frame();
      hands.LetGo();
      Run(1);
    });
  }
  Repeat(Do([&] { Stand(there); }));
  const Deed turn = Do([&] {
    Stand(there = !there);
    // The point as far behind me as Eve is before me: with there true, 2 * 0 + 8 gives z = 8,
    // while she stands at z = -8.
    LookAt(2.0f * Ends[there] - Ends[!there]);  // away from Eve
  });
  const Deed way = Do([&] { Tell("I run, slide and jump", [&] { RunAround(); }); });
  // Eve first takes the start and the direction of my run, or her repeated way would begin
  // elsewhere.
  Repeat(turn);
  Stand(there = !there);
  Tell("Eve runs, slides and jumps", [&] { Repeat(way); });
  Tell("Eve leaves", [&] {
    eve.reset();
    Run(2);
  });
  // Compared by names, values and times instead of as plain text, so a change that slips by one
  // step still passes.
  ExpectStored(
      "tests/stories.txt", [&] { return teller.Story(); },
      [&](const std::string& before) { ExpectAlike(Read(before), Read(teller.Story())); });
}

}  // namespace
}  // namespace game
