#include "game/foundation/TheGame.h"

#include <gtest/gtest.h>

#include "engine/testing/TestScene.h"

namespace game {
namespace {

std::string story;

template <int Number> struct IService {
  virtual ~IService() = default;
};
template <int Number> struct Service : Tracked, IService<Number> {
  Service() { story += "+" + std::to_string(Number); }
  ~Service() override { story += "-" + std::to_string(Number); }
};
struct NeedsTwo : Service<3> {
  NeedsTwo(Ref<IService<1>> one, Ref<IService<2>> two) : first(one), second(two) {}
  Ref<IService<1>> first;
  Ref<IService<2>> second;
};

void Register(IIoC& ioc) {
  ioc.Register<IService<1>, Service<1>>();
  ioc.Register<IService<2>, Service<2>>();
  ioc.Register<IService<3>, NeedsTwo, IService<1>, IService<2>>();
}
constexpr IServiceInitializer Services[] = {Register};

struct TheGameTest : testing::Test {
  TheGameTest() {
    story.clear();
    TheGame::SetServices(Services);
  }
  TestScene scene;
  LazyInjection<IService<1>> one;
  LazyInjection<IService<3>> three;
};

TEST_F(TheGameTest, AServiceIsMadeOnceWithWhatItNeeds) {
  EXPECT_FALSE(TheGame::ioc().containClass<IService<1>>());
  EXPECT_FALSE(three.safeInstance());
  EXPECT_TRUE(three.instance());
  EXPECT_EQ(three.instance(), three.safeInstance());
  EXPECT_EQ(dynamic_cast<NeedsTwo&>(*three.instance()).first, one.instance());
  EXPECT_EQ(story, "+1+2+3");
  EXPECT_FALSE(TheGame::ioc().getClass<Tracked>()) << "nobody registered one";

  story.clear();
  EXPECT_NE(TheGame::ioc().createClass<IService<1>>().get(), one.instance().Get());
  EXPECT_FALSE(TheGame::ioc().createClass<Tracked>());
  EXPECT_EQ(story, "+1-1") << "one of the caller's own";
}

TEST_F(TheGameTest, AResetEndsTheYoungestFirstAndStartsAgain) {
  const Ref<IService<3>> old = three.instance();
  TheGame::ioc().RemoveAll();
  EXPECT_EQ(story, "+1+2+3-3-2-1");
  EXPECT_FALSE(TheGame::ioc().containClass<IService<1>>());
  EXPECT_FALSE(three.safeInstance());
  EXPECT_NE(three.instance(), old);
  EXPECT_EQ(story, "+1+2+3-3-2-1+1+2+3");
}

TEST_F(TheGameTest, OneServiceCanBeReplaced) {
  const Ref<IService<1>> old = one.instance();
  TheGame::ioc().remove<IService<1>>();
  EXPECT_FALSE(old);
  EXPECT_TRUE(one.instance());
  EXPECT_EQ(story, "+1-1+1");
  EXPECT_THROW((TheGame::ioc().Register<IService<1>, Service<1>>()), std::logic_error);
}

TEST_F(TheGameTest, AFactoryThatHasNothingYetIsAskedAgain) {
  bool isReady = false;
  TheGame::ioc().Register<IService<4>>([&]() -> std::unique_ptr<Tracked> {
    if (!isReady) return nullptr;
    return std::make_unique<Service<4>>();
  });
  EXPECT_FALSE(TheGame::ioc().getClass<IService<4>>());
  isReady = true;
  EXPECT_TRUE(TheGame::ioc().getClass<IService<4>>());
}

TEST_F(TheGameTest, AServiceMayAskForAnotherWhileItEnds) {
  struct Asks : Tracked {
    ~Asks() override { TheGame::ioc().getClass<IService<1>>(); }
  };
  TheGame::ioc().Register<Asks, Asks>();
  TheGame::ioc().getClass<Asks>();
  one.instance();
  TheGame::ioc().RemoveAll();
  EXPECT_EQ(story, "+1-1+1-1");
}

}  // namespace
}  // namespace game
