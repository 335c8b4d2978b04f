// Every type that the whole game registers, and every designer asset of its content.
#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "engine/net/Calls.h"
#include "engine/testing/TestScene.h"

namespace game {
namespace {

using namespace engine;

void* FieldsOf(Tracked& object) { return dynamic_cast<void*>(&object); }

// The object is written and read again; a copy of it then has to be the same.
template <class Copy> void ExpectRoundTrip(const TypeInfo& type, Tracked& original, Copy copy) {
  const std::string text = WriteJson(FieldsOf(original), type);
  EXPECT_TRUE(ReadJson(text, FieldsOf(original), type)) << type.name;
  EXPECT_EQ(WriteJson(FieldsOf(*copy()), type), text) << type.name;
}

TEST(Types, AreMadeWrittenReadAndCopied) {
  TestScene scene("[]", "build/content");
  for (const TypeInfo* type : RegisteredTypes()) {
    if (!type->make) continue;
    if (type->component) {
      SceneObject& object = SceneObject::Create(type->name);
      object.SetActive(false);
      Component& component = *object.Add(type->name);
      const std::size_t place = object.Components().size() - 1;  // behind the components that it needs
      ExpectRoundTrip(*type, component, [&] { return SceneObject::Copy(object).Components().at(place); });
    } else {
      const std::unique_ptr<Asset> asset(dynamic_cast<Asset*>(type->make()));
      ExpectRoundTrip(*type, *asset, [&] { return std::unique_ptr<Asset>(&CopyRegisteredAsset(*asset)); });
    }
  }
  EXPECT_EQ(scene.Log(), "");
}

// Each type of asset is used. `used` begins with those that are made without an asset file, or that are there for
// designers who may need them.
TEST(Types, OfDesignerAssetsAreAllUsed) {
  const TestScene scene("[]", "build/content");
  std::set<std::string> used{"ActiveAbility", "Float4Variable", "FloatVariable", "Font", "Material"};
  for (const Ref<Asset>& asset : Resources::LoadAll<Asset>("")) used.insert(NameOf(*asset));
  for (const TypeInfo* type : RegisteredTypes())
    EXPECT_TRUE(!type->make || type->component || used.contains(type->name)) << "no asset is a " << type->name;
}

// Each method that is called on others' objects has to stand in a ListCalls, and each that stands there has to be
// called. No compiler checks that.
TEST(Types, SendAndAnswerEachCall) {
  const auto expectAll = [](const std::vector<CallKind>& calls, const std::vector<CallKind>& others,
                            const char* fault) {
    ASSERT_FALSE(calls.empty());
    for (const CallKind& call : calls) {
      const auto isSame = [&](const CallKind& other) {
        return other.name == call.name && other.arguments == call.arguments;
      };
      const bool isOnlyAnswered = call.name == "OnShowTracerPlayer";  // no client sends it
      EXPECT_TRUE(isOnlyAnswered || std::ranges::any_of(others, isSame)) << call.name << fault;
    }
  };
  expectAll(CallKind::Sent(), CallKind::Answered(), " is called, but stands in no ListCalls");
  expectAll(CallKind::Answered(), CallKind::Sent(), " stands in a ListCalls, but nothing calls it");
}

}  // namespace
}  // namespace game
