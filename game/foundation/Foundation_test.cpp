// The parts of the foundation at work together, and the small ones that need a running frame.
#include <gtest/gtest.h>

#include <thread>

#include "engine/assets/Asset.h"
#include "engine/testing/TestScene.h"
#include "game/foundation/ControllersManager.h"
#include "game/foundation/SingletoneScriptableObject.h"
#include "game/foundation/TheGame.h"
#include "game/foundation/events/Broadcaster.h"
#include "game/foundation/frames/IUpdateManager.h"
#include "game/foundation/frames/OnMainThread.h"
#include "game/foundation/log/CinderLog.h"
#include "game/foundation/pools/ObjectPool.h"
#include "game/foundation/tools/PlayerPrefsWrapper.h"
#include "game/foundation/tools/TaskQueue.h"
#include "game/foundation/tools/Timers.h"
#include "game/foundation/tools/WhenReady.h"
#include "game/meta/IGameModel.h"

namespace game {
namespace {

struct Shot {};

// Lives for four seconds and shoots in each.
class Soldier : public BaseGameObject {
 public:
  // Sums over all soldiers, static because a soldier is gone after four seconds. The test sets
  // them to zero before it counts.
  inline static int frames = 0, heard = 0, marks = 0;

  void OnCreate() override {
    UpdateManager::Instance().UpdateEvt += {this, &Soldier::UpdateNonBeh};
    Broadcaster::On<Shot>() += {this, &Soldier::OnShot};
    // The second subscription hears only what is raised on this very object. With five soldiers
    // alive, one shot adds 5 + 1 = 6 to `heard`.
    Broadcaster::On<Shot>(Object()) += {this, &Soldier::OnShot};
    // Falls due together with the fourth shot, which the expected totals still count.
    Call(4, [this] { Object().Destroy(); });
    StartRoutine(ShootEachSecond());
  }
  void OnTrigger(TriggerMark) override { ++marks; }

 private:
  void UpdateNonBeh() { ++frames; }
  void OnShot() { ++heard; }
  Routine ShootEachSecond() {
    // Has no end of its own: the routine stops when its object is destroyed.
    for (;;) {
      co_await seconds(1);
      Broadcaster::Raise(Shot{});
      Broadcaster::Raise(Object(), Shot{});
      SceneObject& smoke = ObjectPool::Spawn(*Resources::Load<SceneObject>("Smoke"), {.position = Vec3(0)});
      // Back in the pool half a second before the next shot. Soldiers aged 1, 2, 3 and 4 seconds
      // shoot together, so four copies are enough.
      ObjectPool::Recycle(smoke, 0.5f);
    }
  }
};

// A task that takes three seconds: Start sets a timer, and the timer raises Complete, which tells
// the queue that the task is done.
struct Delivery : ITask<Delivery> {
  void Start() override {
    timer = Timer::Create(3, [this] { Complete.Raise(*this); });
  }
  void Stop() override {
    // The Ref is null before the first Start and once the timer's object is gone; then there is
    // nothing to stop.
    if (timer) timer->Object().Destroy();
  }
  Ref<Timer> timer;
};

TEST(Foundation, TenMinutesLeaveNothingBehind) {
  TestScene::Put("Smoke.prefab", R"({"name": "Smoke"})");
  TestScene scene;
  for (auto hook : {ControllersManager::Init, CinderLog::Init, CoroutineExtention::Init}) hook();
  // Must stand before FindController below looks for its interface.
  SceneObject::Create("GameTimer").Add("TimerController");
  scene.Add<ObjectPool>("Pool");
  ObjectPool::CreatePool(*Resources::Load<SceneObject>("Smoke"), 4);
  Event<>& update = UpdateManager::Instance().UpdateEvt;
  Soldier::frames = Soldier::heard = Soldier::marks = 0;

  // Declared before the queue and so destroyed after it. The same two tasks are queued again each
  // minute, long after their 2 * 3 seconds are over.
  std::vector<Delivery> deliveries(2);
  TaskQueue<Delivery> queue;
  int runs = 0;
  // Counts runs of the whole queue, not tasks: two deliveries a minute for ten minutes give 10,
  // not 20.
  queue.Complete += [&](Delivery*) { ++runs; };
  const Ref<ITimerController> timer = FindController<ITimerController>();
  timer->SecondTick += [&] { scene.Add<Soldier>("Soldier"); };
  timer->MinuteTick += [&] {
    for (Delivery& delivery : deliveries) queue.Add(delivery);
    queue.Start();
    // Reaches the soldiers alive at that moment, about four, hence some 40 marks in ten minutes.
    BaseGameObject::Trigger(TriggerMark::FullHp);
  };

  const auto countObjects = [] { return Scenes::FindAll<Component>(Which::All).size(); };
  // Taken after the pool is filled and the timer stands, so that both belong to the baseline.
  const std::size_t before = countObjects();
  // Two seconds more than ten minutes, so that the tenth minute tick surely falls within the run.
  scene.Run(10 * 60 + 2);
  // No new soldiers from here on. Ten more seconds outlast the last soldier (4) and the last two
  // deliveries (6).
  timer->SecondTick.Clear();
  scene.Run(10);

  EXPECT_EQ(runs, 10);
  // 600 soldiers, 4 seconds each, 60 frames a second: 144000. The tolerance covers the soldiers of
  // the extra seconds and frames lost at either end of a life.
  EXPECT_NEAR(Soldier::frames, 600 * 4 * 60, 3000);
  EXPECT_NEAR(Soldier::heard, 600 * 4 * 6, 100) << "four shots of each, heard by five and once more by the shooter";
  EXPECT_NEAR(Soldier::marks, 40, 10);
  EXPECT_EQ(countObjects(), before);
  // Soldier never unsubscribes by hand: its listeners have to vanish with it.
  EXPECT_EQ(update.Count(), 0);
  // The four copies made at the start: all are back, and the pool did not have to grow.
  EXPECT_EQ(ObjectPool::Instance()->Object().Children().size(), 4);
  EXPECT_EQ(scene.Log(), "");
}

// Found by type in its folder, so the asset may have any name, here "Night". The file's 3 replaces
// the default 1.
struct Glow : SingletoneScriptableObject<Glow> {
  float strength = 1;
  static void Fields(auto&& field) { field("_strength", &Glow::strength); }
};
// Looked up by its class name. No such asset exists here, so OnCreate runs on the default object
// and `made` becomes 1.
struct Foldouts : ScriptableSingleton<Foldouts> {
  int made = 0;
  void OnCreate() override { ++made; }
  static void Fields(auto&& field) { field("_made", &Foldouts::made); }
};
const Registered<Glow> glow;
const Registered<Foldouts> foldouts;

TEST(Singletons, AreFoundByTheirType) {
  TestScene::Put("SingletonScriptableObjects/Night.asset", R"({"Glow": {"_strength": 3}})");
  TestScene scene;
  EXPECT_EQ(Glow::Instance()->strength, 3);
  EXPECT_EQ(Foldouts::Instance()->made, 1);
  // The second call returns the same object: OnCreate does not run again, and the log below holds
  // a single warning.
  EXPECT_EQ(Foldouts::Instance()->made, 1);
  EXPECT_EQ(scene.Log(), "Warning: No instance of Foldouts found, using default values\n");
}

// True is stored as the integer 0, and another number such as 7 reads as false. The fallback
// counts only for a key that was never set.
TEST(PlayerPrefsWrapper, KeepsTheOldEncodingOfTruth) {
  TestScene scene;
  PlayerPrefsWrapper::SetBool("a", true);
  EXPECT_EQ(PlayerPrefsWrapper::GetInt("a", 5), 0);
  PlayerPrefsWrapper::SetInt("a", 7);
  EXPECT_FALSE(PlayerPrefsWrapper::GetBool("a", true));
  EXPECT_TRUE(PlayerPrefsWrapper::GetBool("b", true));
  EXPECT_FALSE(PlayerPrefsWrapper::GetBool("b", false));
}

TEST(BaseGameObject, DelayedCallsComeInTheirFrameOrNotAtAll) {
  TestScene scene;
  BaseGameObject& object = scene.Add<BaseGameObject>();
  std::string story;
  // `word` is copied into the inner function because the parameter is gone once `say` returns;
  // `story` outlives both.
  const auto say = [&](const char* word) { return [&story, word] { story += word; }; };
  object.WaitForFrames(3, say("third "));
  object.OnNextFrame(say("next "));
  object.OnEndOfFrame(say("end "));
  object.Call(0, say("call "));
  // Zero frames: runs inside the call and returns an empty handle, as nothing is left to stop.
  EXPECT_FALSE(object.WaitForFrames(0, say("now ")));
  for (int frame = 1; frame <= 3; ++frame) {
    scene.Frames();
    story += "| ";
  }
  // The order comes from the kind of delay, not from the order of asking. Call(0) comes one frame
  // later than OnNextFrame.
  EXPECT_EQ(story, "now end next | call | third | ");

  story.clear();
  object.Call(1, say("never "));
  // Drops the waiting "never" for good; activating the object again does not bring it back. A call
  // on the inactive object runs at once instead.
  object.Object().SetActive(false);
  EXPECT_FALSE(object.Call(1, say("at once ")));
  object.Object().SetActive(true);
  scene.Run(2);
  EXPECT_EQ(story, "at once ");
}

TEST(UpdateManager, TellsThatTheGameEnds) {
  // Outside the block, because the event is raised while the scene is being destroyed.
  int ended = 0;
  {
    TestScene scene;
    UpdateManager::Instance().QuitEvt += [&] { ++ended; };
  }
  EXPECT_EQ(ended, 1);
}

TEST(OnMainThread, RunsWhatOtherThreadsAskFor) {
  TestScene scene;
  std::string story;
  std::thread([&] {
    OnMainThread::Call([&] { story += "a"; });
    // Joining first makes sure that both calls are queued, and that `story` is not read while
    // another thread might write it.
    OnMainThread::Call([&] { story += "b"; });
  }).join();
  EXPECT_EQ(story, "");
  scene.Frames();
  EXPECT_EQ(story, "ab");
}

TEST(WhenReady, WhoAsksMeanwhileIsCalledToo) {
  TestScene scene;
  WhenReady ready;
  std::string story;
  ready.Ask([&] {
    story += "a";
    // Asked while the callers are being served: "c" comes after "b", which was already waiting,
    // and still within the same SetReady.
    ready.Ask([&] { story += "c"; });
    // Must not keep "b" and "c" from being called; it ends up in scene.Errors().
    throw std::runtime_error("");
  });
  ready.Ask([&] { story += "b"; });
  ready.SetReady();
  EXPECT_EQ(story, "abc");
  ready.Ask([&] { story += "d"; });
  // From here on callers wait again. The next SetReady serves "e" alone, not those who were called
  // before.
  ready.Reset();
  ready.Ask([&] { story += "e"; });
  EXPECT_EQ(story, "abcd");
  ready.SetReady();
  EXPECT_EQ(story, "abcde");
  EXPECT_NE(scene.Errors(), "");
}

}  // namespace
}  // namespace game
