/*
 * Plays whole controllers, written as JSON into the test scene, and checks what can be seen from
 * outside: the arm's position, the current state, the order of notices and the log. The fixture
 * stores clips and controllers, builds Body with Spine and Arm below it, and starts the body
 * controller. Tests then write parameters and either let the scene's frames pass, reckoned at 60 a
 * second, or call Evaluate with a time of their own.
 */
#include "engine/animation/Animator.h"

#include <gtest/gtest.h>

#include "engine/physics/CharacterController.h"
#include "engine/testing/TestScene.h"

namespace engine {
namespace {

// Each clip holds the arm in a place of its own, so the arm's position tells which clip is playing.
void PutClip(const std::string& name, float length, const char* place, const char* more = "") {
  // `more` lands right behind the length, so it must begin with a comma. The one key at time 0
  // keeps the arm in place for the whole clip.
  TestScene::Put("Motion/" + name + ".anim", "{\"length\": " + std::to_string(length) + more +
                                                 ", \"channels\": [[\"Arm\", \"position\", [[0, " + place + "]]]]}");
}

// The lower layer walks and jumps, the upper one aims and reloads from Spine down. "Free" has no
// clip, so the lower layer shows through it. Transitions name "Air" and "Land" without their
// machine.
constexpr const char* bodyController = R"({
  "triggers": "Jump JumpFinish Reloading", "bools": "IsAim", "ints": "ReloadingIndex",
  "floats": "SpeedStraight SpeedSide SpeedReload=1",
  "layers": [
    { "states": [
        { "name": "Move", "blend": "SpeedSide SpeedStraight",
          "clips": [["Motion/Idle"], ["Motion/Run", 0, 1], ["Motion/Back", 0, -1], ["Motion/Left", -1, 0],
                    ["Motion/Right", 1, 0]] },
        { "name": "Jumping/Air", "clip": "Motion/Fall", "go": [["Land", "JumpFinish"]] },
        { "name": "Jumping/Land", "clip": "Motion/Land", "then": "Move" } ],
      "any": [["Air", "Jump"]] },
    { "below": "Spine",
      "states": [
        { "name": "Free", "go": [["Aim", "IsAim", 0.15]] },
        { "name": "Aim", "clip": "Motion/Aim", "go": [["Free", "!IsAim", 0.15]] },
        { "name": "Reloading0", "clip": "Motion/Reload", "speedBy": "SpeedReload", "then": "Free" } ],
      "any": [["Reloading0", "Reloading ReloadingIndex=0"]] } ] })";

// Writes down which states are entered and left. The next notice also calls `during`, once.
class Witness : public StateBehaviour {
 public:
  Witness() { states = {"Move", "Jumping", "Air", "Land", "Free", "Aim", "Reloading0"}; }
  std::string story;
  std::function<void()> during;

  void OnStateEnter(const StateInfo& info) override { Tell("+", info); }
  void OnStateExit(const StateInfo& info) override { Tell("-", info); }

 private:
  // The info carries a hash, not a name, so the known names are hashed and compared. A notice
  // about the machine "Jumping" carries the info of a state in it and is therefore written down
  // under that state's name.
  void Tell(const char* what, const StateInfo& info) {
    for (const char* name : {"Move", "Air", "Land", "Free", "Aim", "Reloading0"}) {
      if (NameHash(name) == info.nameHash) story += std::string(what) + name + " ";
    }
    // Emptied before the call, so notices that `during` itself causes don't call it again. The
    // function then lives in a temporary, not in the witness, which it may destroy.
    if (during) std::exchange(during, nullptr)();
  }
};

class AnimatorTest : public testing::Test {
 protected:
  AnimatorTest() {
    const char* looped = ", \"loop\": true";
    PutClip("Idle", 1, "0, 0, 0", looped);
    PutClip("Run", 0.7f, "0, 0, 1", looped);
    PutClip("Back", 0.7f, "0, 0, -1", looped);
    PutClip("Left", 0.7f, "-1, 0, 0", looped);
    PutClip("Right", 0.7f, "1, 0, 0", looped);
    PutClip("Fall", 0.3f, "0, 5, 0");
    PutClip("Land", 0.3f, "0, 6, 0");
    PutClip("Aim", 1, "0, 1, 0", looped);
    PutClip("Reload", 2, "0, 2, 0");
    PutClip("Fast", 1, "0, 3, 0");
    // The override differs in one clip: reloading takes 1 second instead of 2 and holds the arm at
    // height 3 instead of 2.
    TestScene::Put("Motion/body.controller", bodyController);
    TestScene::Put("Motion/fast.controller",
                   R"({"base": "Motion/body", "exchange": {"Motion/Reload": "Motion/Fast"}})");

    SceneObject& body = SceneObject::Create("Body");
    SceneObject& spine = SceneObject::Create("Spine", body);
    arm = SceneObject::Create("Arm", spine);
    witness = body.Add<Witness>();
    animator = body.Add<Animator>();
    animator->SetController(Resources::Load<AnimatorController>("Motion/body"));
  }

  // Frames until the layer is in the state; 0: it never is.
  int FramesUntil(const char* state, int layer) {
    for (int frames = 1; frames < 600; ++frames) {
      scene.Frames();
      if (animator->State(layer).nameHash == NameHash(state)) return frames;
    }
    return 0;
  }

  // Declared first, so it exists before the constructor's body fills it and is destroyed after the
  // references below.
  TestScene scene;
  Ref<SceneObject> arm;
  Ref<Witness> witness;
  Ref<Animator> animator;
};

// Parameters halfway between two clips mix them equally: (0, 0.5) lies between Idle and Run and
// gives z = 0.5. At (1, 1) Right and Run are equally near, so each counts half.
TEST_F(AnimatorTest, BlendsByItsParameters) {
  const struct {
    float side, straight;
    Vec3 arm;
  } cases[] = {
      {0, 0, {0, 0, 0}}, {0, 1, {0, 0, 1}}, {0, 0.5f, {0, 0, 0.5f}}, {-1, 0, {-1, 0, 0}}, {1, 1, {0.5f, 0, 0.5f}}};
  for (const auto& [side, straight, expected] : cases) {
    animator->SetFloat("SpeedSide", side);
    animator->SetFloat("SpeedStraight", straight);
    scene.Frames();
    EXPECT_LT(glm::distance(arm->LocalPosition(), expected), 1e-5f) << side << " " << straight;
  }
  // The last case left SpeedSide at 1. With dt equal to dampTime it goes 1 − 1/e = 0.632 of the
  // way to 0, which leaves 0.368.
  animator->SetFloat("SpeedSide", 0, /*dampTime=*/0.1f, /*dt=*/0.1f);
  EXPECT_NEAR(animator->GetFloat("SpeedSide"), 0.37f, 0.01f) << "on its way";
}

// The two keys are turns of about 11.5 degrees to opposite sides, but the second is written with
// its signs reversed. Averaged as they stand, they give (0, 0.1, 0, 0), a half turn. With one sign
// flipped first, y cancels out and w stays near 1. Either clip alone has w = 0.995, which the
// tolerance of 0.001 rejects.
TEST_F(AnimatorTest, BetweenTwoTurnsIsTheShortWay) {
  TestScene::Put("Motion/LookLeft.anim",
                 R"({"length": 1, "channels": [["Arm", "rotation", [[0, 0, 0.1, 0, 0.995]]]]})");
  TestScene::Put("Motion/LookRight.anim",
                 R"({"length": 1, "channels": [["Arm", "rotation", [[0, 0, 0.1, 0, -0.995]]]]})");
  TestScene::Put("Motion/look.controller", R"({"floats": "Side=0.5", "layers": [{"states": [
      {"name": "Look", "blend": "Side", "clips": [["Motion/LookLeft"], ["Motion/LookRight", 1]]}]}]})");
  animator->SetController(Resources::Load<AnimatorController>("Motion/look"));
  scene.Frames();
  EXPECT_NEAR(std::abs(arm->LocalRotation().w), 1, 1e-3f);
  // The way to "Right" has no condition, opens at half of the clip and takes 1 second. The first
  // half second reaches that point, the second brings the transition to its middle.
  TestScene::Put("Motion/turn.controller", R"({"layers": [{"states": [
      {"name": "Left", "clip": "Motion/LookLeft", "go": [["Right", "", 1, 0.5]]},
      {"name": "Right", "clip": "Motion/LookRight"}]}]})");
  animator->SetController(Resources::Load<AnimatorController>("Motion/turn"));
  for (int half = 0; half < 2; ++half) animator->Evaluate(0.5f);
  EXPECT_NEAR(std::abs(arm->LocalRotation().w), 1, 1e-3f) << "also from state to state";
}

TEST_F(AnimatorTest, ShowsEachClipAtItsTime) {
  // Evenly from 0 to 8 in 2 seconds. At the state's speed of 2, a quarter of a second is half a
  // second of the clip and moves the arm by 2, shown as 20 in tenths.
  TestScene::Put(
      "Motion/Swing.anim",
      R"({"length": 2, "loop": true, "channels": [["Arm", "position", [[0, 0, 0, 0], [2, 8, 0, 0]], true]]})");
  // Not even: y follows 3t² − 2t³, so a quarter of the way in it is 0.156 × 8 = 1.25, not 2.
  TestScene::Put("Motion/Sink.anim",
                 R"({"length": 1, "channels": [["Arm", "position", [[0, 0, 0, 0], [1, 0, 8, 0]]]]})");
  TestScene::Put("Motion/swing.controller", R"({"floats": "Wind", "triggers": "Push", "bools": "Held", "layers": [{
      "states": [{"name": "Swing", "clip": "Motion/Swing", "speed": 2, "go": [["Sink", "Wind<-1", 0.5, 1.5]]},
                 {"name": "Sink", "clip": "Motion/Sink"}],
      "any": [["Sink", "Push !Held", 0]]}]})");
  animator->SetController(Resources::Load<AnimatorController>("Motion/swing"));
  const auto places = [&](int quarters) {  // quarters of a second
    std::string text;
    for (int i = 0; i < quarters; ++i) {
      animator->Evaluate(0.25f);
      const Vec3 place = arm->LocalPosition() * 10.0f;
      text += std::to_string(std::lround(place.x)) + "," + std::to_string(std::lround(place.y)) + " ";
    }
    return text;
  };
  EXPECT_EQ(places(5), "20,0 40,0 60,0 0,0 20,0 ") << "round and round";
  animator->SetFloat("Wind", -2);
  // The clip stands at 1.25 lengths and must reach 1.5 first, hence one more step, to 40. Halfway
  // through the transition the old place counts half, 20, and is held still; Sink's 12.5 counts
  // half, 6. Then Sink goes on alone and stops at 80, as it doesn't loop.
  EXPECT_EQ(places(6), "40,0 20,6 0,40 0,68 0,80 0,80 ") << "goes over, and stays at its end";
  animator->SetTrigger("Push");
  // Sink was at its end. Begun anew without a transition, it shows 12.5 after a quarter of a
  // second, which rounds to 13.
  EXPECT_EQ(places(1), "0,13 ") << "a trigger begins the same anew";
  animator->Play("Sink", 0, /*time=*/0.5f);
  animator->speed = 0;
  // Speed 0 stops the time but not the posing, so the place that Play asked for is shown.
  EXPECT_EQ(places(2), "0,40 0,40 ");
}

TEST_F(AnimatorTest, QuotedNamesMayHaveBlanks) {
  TestScene::Put("Motion/walk.controller", R"({"floats": "'Speed Straight'=1 Emoji", "bools": "'Is Obstacle'",
    "layers": [{"states": [{"name": "Stand", "go": [["Walk", "'Speed Straight'>0.5 !'Is Obstacle'"]]}, {"name": "Walk"}]}]})");
  animator->SetController(Resources::Load<AnimatorController>("Motion/walk"));
  // The speed alone would already allow the transition; this bool holds it back.
  animator->SetBool("Is Obstacle", true);
  EXPECT_EQ(animator->GetFloat("Speed Straight"), 1);
  scene.Frames(2);
  EXPECT_EQ(animator->State().nameHash, NameHash("Stand"));
  animator->SetBool("Is Obstacle", false);
  scene.Frames(2);
  // Two frames are less than the default 0.1 seconds of a transition, so State already names the
  // state being entered.
  EXPECT_EQ(animator->State().nameHash, NameHash("Walk"));
}

TEST_F(AnimatorTest, TellsExitsBeforeEnters) {
  scene.Frames();
  EXPECT_EQ(std::exchange(witness->story, ""), "+Move +Free ");
  animator->SetTrigger("Jump");
  scene.Frames(2);
  animator->SetTrigger("JumpFinish");
  // Land lasts 0.3 seconds, or 18 frames, and goes to Move by `then`, well within these 30.
  scene.Frames(30);
  // The machine "Jumping" is entered before its first state and left after its last one.
  EXPECT_EQ(std::exchange(witness->story, ""), "-Move +Air +Air -Air +Land -Land -Land +Move ");
  animator->Rebind();
  // Rebind queues its notices but doesn't deliver them. Evaluate(0) does so without letting time
  // pass.
  EXPECT_EQ(witness->story, "");
  animator->Evaluate(0);
  EXPECT_EQ(witness->story, "-Move -Free +Move +Free ");
}

// Going to Aim takes 0.15 seconds, or 9 frames: after 5 it is under way, after 20 it is over. The
// places are compared exactly, because a finished transition must leave no rest of the other pose.
TEST_F(AnimatorTest, UpperLayerCoversAndLetsGo) {
  animator->SetFloat("SpeedStraight", 1);
  animator->SetBool("IsAim", true);
  scene.Frames(5);
  EXPECT_TRUE(animator->InTransition(1));
  scene.Frames(15);
  EXPECT_EQ(arm->LocalPosition(), Vec3(0, 1, 0));
  animator->SetBool("IsAim", false);
  scene.Frames(15);
  EXPECT_EQ(arm->LocalPosition(), Vec3(0, 0, 1));
}

// At weight 0.5 the arm goes half of the way from the resting 0 to 8. The clip moves the leg too,
// but that hangs on Body, not on Spine, and must stay.
TEST_F(AnimatorTest, ALayerMovesOnlyWhatHangsOnItsBone) {
  TestScene::Put("Motion/Wave.anim", R"({"length": 1, "channels": [["Arm", "position", [[0, 0, 8, 0]]],
                                                                 ["Leg", "position", [[0, 0, 8, 0]]]]})");
  TestScene::Put("Motion/wave.controller", R"({"layers": [{"states": [{"name": "Stand"}]},
      {"below": "Spine", "weight": 0.5, "states": [{"name": "Wave", "clip": "Motion/Wave"}]}]})");
  const SceneObject& leg = SceneObject::Create("Leg", animator->Object());
  animator->SetController(Resources::Load<AnimatorController>("Motion/wave"));
  scene.Frames();
  EXPECT_EQ(arm->LocalPosition(), Vec3(0, 4, 0));
  EXPECT_EQ(leg.LocalPosition(), Vec3(0));
}

TEST_F(AnimatorTest, ReloadsInTheWantedTime) {
  animator->SetBool("IsAim", true);
  // A clip of 2 seconds at speed 2 / 1.5 lasts 1.5 seconds, or 90 frames. ReloadingIndex is left
  // unset and counts as 0, which the transition asks for.
  animator->SetFloat("SpeedReload", 2 / 1.5f);
  animator->SetTrigger("Reloading");
  EXPECT_EQ(FramesUntil("Reloading0", 1), 1);
  EXPECT_NEAR(FramesUntil("Free", 1), 90, 2);
}

TEST_F(AnimatorTest, OverrideKeepsStatesAndTimes) {
  animator->SetTrigger("Reloading");
  // The controller is exchanged from inside the first notice, while others still wait. The story
  // below shows that those still arrive and that no state is left or entered again.
  witness->during = [this] { animator->SetController(Resources::Load<AnimatorController>("Motion/fast")); };
  // About half a second, so the clip of 1 second that now plays in Reloading0 isn't over yet.
  scene.Frames(31);
  EXPECT_EQ(animator->State(1).nameHash, NameHash("Reloading0"));
  EXPECT_FLOAT_EQ(animator->State(1).length, 1);
  EXPECT_EQ(arm->LocalPosition(), Vec3(0, 3, 0));
  EXPECT_EQ(witness->story, "+Move +Free -Free +Reloading0 ");
  animator->Object().SetActive(false);
  EXPECT_EQ(arm->LocalPosition(), Vec3(0)) << "as it was before anything moved it";
}

TEST_F(AnimatorTest, StartsAnewWhenSwitchedOffAndOn) {
  animator->SetTrigger("Jump");
  scene.Frames(20);
  // Fall ends after 18 frames and doesn't loop, so the arm stays at its last place.
  EXPECT_EQ(arm->LocalPosition(), Vec3(0, 5, 0));
  witness->story.clear();
  // The enters of the first switching on are dropped by the second switching off, as no frame lies
  // between. So the story has one set of enters, and no exit from Air.
  for (int again = 0; again < 2; ++again) {
    animator->Object().SetActive(false);
    EXPECT_EQ(arm->LocalPosition(), Vec3(0));
    animator->Object().SetActive(true);
  }
  scene.Frames();
  EXPECT_EQ(witness->story, "+Move +Free ");
}

TEST_F(AnimatorTest, NothingHappensToWhatNobodyDeclared) {
  animator->SetBool("Jump", true);  // is a trigger, not a bool
  animator->SetTrigger("Dance");
  animator->SetTrigger("Dance");
  animator->Play("Dancing");
  animator->SetFloat("SpeedStraight", NAN);
  scene.Frames();
  EXPECT_EQ(animator->State().nameHash, NameHash("Move"));
  EXPECT_EQ(arm->LocalPosition(), Vec3(0));
  // Writing to a parameter of the wrong kind leaves no line, and the second "Dance" none either.
  // The refused NaN leaves SpeedStraight at 0, which is why the arm is at Idle's place.
  EXPECT_EQ(scene.Log(),
            "Error: Animator of Body: no parameter Dance\n"
            "Error: Animator of Body: no state Dancing\n"
            "Error: Animator of Body: SpeedStraight isn't finite\n");
}

TEST_F(AnimatorTest, BadControllerWorksAsFarAsItMakesSense) {
  TestScene::Put("Motion/bad.controller", R"({"bools": "On", "layers": [{ "states": [
      { "name": "Off", "clip": "Motion/Aim", "go": [["Nowhere", "On"], ["Run", "Of"], ["Run", "On"]] },
      { "name": "Run", "clip": "Motion/Run" }]}]})");
  animator->SetController(Resources::Load<AnimatorController>("Motion/bad"));
  // Both errors come when the controller is loaded, before a frame has passed.
  EXPECT_EQ(scene.Log(),
            "Error: Motion/bad: transition to an unknown state \"Nowhere\"\n"
            "Error: Motion/bad: undeclared parameter \"Of\"\n");
  scene.Frames(20);
  // The transition with the unknown "Of" is dropped as a whole. If it lost just its condition, it
  // would lead to Run at once and the arm would be at (0, 0, 1).
  EXPECT_EQ(arm->LocalPosition(), Vec3(0, 1, 0));
  animator->SetBool("On", true);
  scene.Frames(20);
  EXPECT_EQ(arm->LocalPosition(), Vec3(0, 0, 1));
}

TEST_F(AnimatorTest, HandlerMayEndItsObject) {
  // Body, witness and animator go while notices are being delivered. Free's enter is still waiting
  // then, and a second frame follows without them.
  witness->during = [this] { animator->Object().DestroyNow(); };
  scene.Frames(2);
  EXPECT_FALSE(animator);
  EXPECT_EQ(scene.Log(), "");
}

struct Feet : Component {
  std::string steps;
  void Step(int foot) { steps += std::to_string(foot); }
  // Clips name the method by text, so Step has to be listed here to be found.
  static void Fields(auto&& field) { field(Names<&Feet::Step>); }
};
const Registered<Feet> registeredFeet;

TEST_F(AnimatorTest, CallsAreNeitherLostNorDoubled) {
  TestScene::Put("Motion/Walk.anim", R"({"length": 0.7, "loop": true, "calls": [[0, "Step", 0], [0.35, "Step", 1]]})");
  // Both blends hold the same clip, and with Side and Ahead at 0 they are equally near. Each step
  // must still be called once, not once for each blend.
  TestScene::Put("Motion/walk.controller", R"({"floats": "Side Ahead", "layers": [{"states": [
    {"name": "Walk", "blend": "Side Ahead", "clips": [["Motion/Walk", 0, 1], ["Motion/Walk", 1, 0]]}]}]})");
  const auto walk = [](float dt, int times) {
    Feet& feet = SceneObject::Create("Walker").Add<Feet>();
    Animator& walker = feet.Object().Add<Animator>();
    walker.SetController(Resources::Load<AnimatorController>("Motion/walk"));
    for (int i = 0; i < times; ++i) walker.Evaluate(dt);
    return feet.steps;
  };
  // The call at time 0 comes with the first Evaluate, though no time passes, and isn't repeated by
  // the second.
  EXPECT_EQ(walk(0, 2), "0");
  EXPECT_EQ(walk(0.01f, 200), "010101");
  // In 2 seconds calls are due at 0, 0.35, 0.7, 1.05, 1.4 and 1.75. One big step over almost three
  // rounds must make the same six, in order, as 200 small ones.
  EXPECT_EQ(walk(2, 1), "010101");
}

TEST_F(AnimatorTest, RootMotionWalksAndTurns) {
  TestScene::Put("Motion/Circle.anim", R"({"length": 1, "loop": true, "move": [0, 2], "turn": 90})");
  TestScene::Put("Motion/circle.controller", R"({"layers": [{"states": [{"name": "Go", "clip": "Motion/Circle"}]}]})");
  animator->SetController(Resources::Load<AnimatorController>("Motion/circle"));
  animator->rootMotion = true;
  animator->Evaluate(1);
  animator->Evaluate(1);
  // The first second goes 2 forward to (0, 0, 2) and then turns by 90 degrees, so that forward is
  // +x. The second adds (2, 0, 0).
  EXPECT_LT(glm::distance(animator->Object().Position(), Vec3(2, 0, 2)), 1e-4f);

  CharacterController& walker = scene.Add<CharacterController>("Walker");
  animator->Object().SetParent(walker.Object());
  animator->Evaluate(1);
  // The walker moves by its own facing, which is still +z, although the body below it has already
  // turned by 180 degrees.
  EXPECT_LT(glm::distance(walker.Object().Position(), Vec3(0, 0, 2)), 1e-3f);
}

}  // namespace
}  // namespace engine
