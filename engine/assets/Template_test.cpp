/*
 * Tests how documents become trees of objects, how copies of such trees keep their references, and
 * how components are served by name. PutTown supplies nested prefabs, which the tests load through
 * Resources and place with SceneObject::Copy. Bell and Tower note in plain members which of their
 * methods ran, and the log of TestScene shows which faults were named. Reading the log also
 * empties it, so each comparison covers only what happened since the last one.
 */
#include <gmock/gmock.h>

#include "engine/assets/Asset.h"
#include "engine/assets/Record.h"
#include "engine/assets/documents/SceneDocument.h"
#include "engine/testing/TestScene.h"

namespace engine {
namespace {

// Neither a component nor registered: a reference to it is filled with a component that implements
// it.
struct ISounding {
  virtual ~ISounding() = default;
  virtual std::string Sound() const = 0;
};

// Lists a field with a method to call on change, a plain field, and methods with and without an
// argument. The counters aren't listed, so documents can't set them.
class Bell : public Component, public ISounding {
 public:
  std::string Sound() const override { return m_tone; }
  void Ring() { ++rung; }
  void RingTimes(int times) { rung += times; }
  void ShowTone() { ++shown; }

  static void Fields(auto&& field) {
    field("_tone", &Bell::m_tone, &Bell::ShowTone);
    field("weight", &Bell::weight);
    field("Ring", &Bell::Ring);
    field("RingTimes", &Bell::RingTimes);
  }
  int rung = 0, shown = 0;
  float weight = 1;

 private:
  std::string m_tone = "ding";
};
const Registered<Bell> bell;

struct Place {
  Ref<SceneObject> spot;
  float width = 0, height = 0;
};

// `created` is 0 until OnCreate runs, then 1 if the bell was already linked and -1 if not. This
// tells a template, which never begins, from a living copy, and shows whether links come before
// OnCreate.
class Tower : public Component {
 public:
  Ref<ISounding> m_bell;
  Ref<Tower> m_next;
  Ref<SceneObject> m_smoke;
  Ref<TextAsset> m_text;
  std::vector<Place> m_places;
  Event<int> Struck;
  int created = 0;
  bool hasMetNext = false;  // whether m_next had been created when this tower was enabled

  void OnCreate() override { created = m_bell ? 1 : -1; }
  void OnEnable() override { hasMetNext = m_next && m_next->created != 0; }
  static void Fields(auto&& field) {
    field(Names<&Tower::m_bell, &Tower::m_next, &Tower::m_smoke, &Tower::m_text, &Tower::m_places, &Tower::Struck>);
  }
};
const Registered<Tower> tower;

// Left unregistered on purpose, to see what a copy does with it.
class Nameless : public Component {};

// An object and all below it as text.
std::string Look(const SceneObject& object) {
  std::ostringstream look;
  const Vec3 place = object.LocalPosition(), ahead = object.Forward(), size = object.LocalScale();
  look << object.name << " " << object.tag << object.layer << (object.IsSetActive() ? "" : " hidden");
  // Tenths rounded to whole numbers hide the small errors of rotations. Place and size are local,
  // but the direction is the world's.
  for (const Vec3 part : {place, ahead, size})
    for (int axis = 0; axis < 3; ++axis) look << " " << std::lround(part[axis] * 10);
  for (const SceneObject* child : object.Children()) look << " (" << Look(*child) << ")";
  return look.str();
}

void PutTown() {
  TestScene::Put("Effects/Smoke.prefab", R"({"components": {"Bell": {"_tone": "hiss"}}})");
  TestScene::Put("Texts/Hello.txt", "hello");
  // "_places" and "places" mean the same member, and the later list replaces the earlier one.
  // "School:Tower" names an object outside this prefab, which exists only once the belfry stands
  // in the town.
  TestScene::Put("Town/Belfry.prefab", R"({
    "components": {"Bell": {}, "Tower": {"bell": "Bell", "next": "School:Tower", "_places": [{"spot": "."}],
      "places": [{"spot": "."}, {"spot": "Bell/Clapper"}]}},
    "children": [{"name": "Bell", "components": {"Bell": {"_tone": "dong"}}, "children": [{"name": "Clapper"}]},
                 {"name": "Pigeon"}]})");
  // Church starts as a Belfry and is then changed: null removes its own Bell and the Pigeon,
  // children given by name alter those that exist, and Flag, which doesn't exist yet, is added.
  TestScene::Put("Town/Town.prefab", R"({
    "layer": "UI", "active": true, "position": [1, 2, 3], "rotation": [0, 90, 0],
    "children": [
      {"name": "Church", "template": "Town/Belfry",
       "components": {"Tower": {"smoke": "template:Effects/Smoke", "text": "Texts/Hello",
                                "Struck": ["Bell:Bell.RingTimes", ["School:Bell.RingTimes", 10], "School:Bell.Ring"]},
                      "Bell": null},
       "children": {"Bell": {"components": {"Bell": {"weight": 5}}}, "Pigeon": null,
                    "Flag": {"tag": "Red", "active": false, "scale": [1, 2, 1]}}},
      {"name": "School", "components": {"Tower": {"m_Next": "Church:Tower"}, "Bell": {"enabled": false}}}]})");
}

TEST(Template, IsBuiltFromNestedDocuments) {
  PutTown();
  TestScene scene;
  // The doubled slash must lead to the same prefab as a single one.
  const Ref<SceneObject> town = Resources::Load<SceneObject>("Town//Town");
  ASSERT_TRUE(town);
  EXPECT_EQ(scene.Log(), "");
  EXPECT_EQ(town->name, "Town");
  EXPECT_EQ(town->layer, 1);
  EXPECT_NEAR(town->Forward().x, 1, 1e-6);
  EXPECT_FALSE(town->FindChild("Church/Pigeon"));
  EXPECT_FALSE(town->FindChild("Church")->Find<Bell>());
  // The flag isn't turned itself, but the town's 90 degrees point it along x, hence 10 0 0 in the
  // middle. The scale [1, 2, 1] gives 10 20 10.
  EXPECT_EQ(Look(*town->FindChild("Church/Flag")), "Flag Red0 hidden 0 0 0 10 0 0 10 20 10");

  const Ref<Tower> church = town->FindChild("Church")->Find<Tower>(), school = town->FindChild("School")->Find<Tower>();
  // Church has lost its own Bell, so the link leads to the child of that name with its "dong".
  EXPECT_EQ(church->m_bell->Sound(), "dong");
  EXPECT_EQ(town->FindChild("Church/Bell")->Find<Bell>()->weight, 5);
  EXPECT_EQ(church->m_next, school);
  EXPECT_EQ(school->m_next, church);
  // "template:" links to the loaded prefab itself and makes no copy of it.
  EXPECT_EQ(church->m_smoke, Resources::Load<SceneObject>("Effects/Smoke"));
  EXPECT_EQ(church->m_text->text, "hello");
  EXPECT_EQ(church->m_places[1].spot->name, "Clapper");
  // A loaded prefab is only a pattern, so OnCreate hasn't run in it.
  EXPECT_EQ(church->created, 0);
  EXPECT_FALSE(school->Object().Find<Bell>()->IsEnabled());
}

TEST(Template, ACopyRefersToItself) {
  PutTown();
  TestScene scene;
  const Ref<SceneObject> town = Resources::Load<SceneObject>("Town/Town");
  int heard = 0;
  // Added by code to the original, not listed in the document, so raising the copy's event must
  // not reach it.
  town->FindChild("Church")->Find<Tower>()->Struck += [&](int) { ++heard; };

  const Ref<SceneObject> copy =
      SceneObject::Copy(*town, {.position = Vec3(7, 0, 0), .prepare = [](SceneObject& made) { made.name = "Copy"; }});
  const Ref<Tower> church = copy->FindChild("Church")->Find<Tower>(), school = copy->FindChild("School")->Find<Tower>();
  EXPECT_EQ(copy->name, "Copy");
  EXPECT_EQ(copy->Position(), Vec3(7, 0, 0));
  EXPECT_EQ(church->created, 1);
  // Links within the copied tree lead to the copy's own objects, while the smoke, which lies
  // outside the tree, stays the same prefab.
  EXPECT_EQ(church->m_next, school);
  EXPECT_EQ(church->m_bell, copy->FindChild("Church/Bell")->Find<ISounding>());
  EXPECT_EQ(church->m_places[0].spot, copy->FindChild("Church"));
  EXPECT_EQ(church->m_smoke, Resources::Load<SceneObject>("Effects/Smoke"));

  church->Struck.Raise(3);
  EXPECT_EQ(copy->FindChild("Church/Bell")->Find<Bell>()->rung, 3);
  // School's bell hears two listeners: RingTimes with its fixed 10, which replaces the raised 3,
  // and Ring with 1 more. Church's bell has no fixed number and gets the 3.
  EXPECT_EQ(school->Object().Find<Bell>()->rung, 11);
  EXPECT_EQ(town->FindChild("School")->Find<Bell>()->rung, 0);
  EXPECT_EQ(heard, 0) << "listeners added by code are not copied";
  EXPECT_EQ(Look(SceneObject::Copy(*town)), Look(*town));
  // The position is meant in the world even with a parent: the smoke ends at (1, 2, 3) although
  // its parent stands at (7, 0, 0).
  const SceneObject& smoke = SceneObject::Copy(
      *church->m_smoke, {.parent = copy, .position = Vec3(1, 2, 3), .rotation = FromEuler({0, 90, 0})});
  EXPECT_LT(glm::distance(smoke.Position(), Vec3(1, 2, 3)), 1e-5f);
  EXPECT_NEAR(smoke.Forward().x, 1, 1e-5f);
}

TEST(Template, WhatIsWrongIsNamedAndTheRestLoads) {
  TestScene::Put("Texts/Broken.prefab", "{");
  TestScene::Put("Loop.prefab", R"({"children": [{"template": "Loop"}]})");
  // Of the two places given as arrays, only the one with three values is refused. "line": 7 turns
  // up in the log as Faults:7.
  TestScene::Put("Faults.prefab", R"({"colour": 1, "layer": "Sky", "components": {"Trumpet": {},
    "Bell": {"_tone": [], "weight": 2, "height": 3}, "Tower": {"bell": "Attic", "_places": [[".", 2], [".", 2, 3]],
      "Struck": [".:Bell.Melt"]}},
    "children": [{"name": "Odd", "template": "None"}, {"name": "Last", "line": 7, "components": {"Horn": {}}}]})");
  TestScene scene;
  EXPECT_FALSE(Resources::Load<SceneObject>("Texts/Broken"));
  EXPECT_FALSE(Resources::Load<SceneObject>("Texts/Broken")) << "named once";
  // Names that lead to no document give null without a log line, as the log below holds only the
  // broken one.
  EXPECT_FALSE(Resources::Load<SceneObject>("Texts/Absent"));
  EXPECT_FALSE(Resources::Load<SceneObject>("../project"));
  EXPECT_EQ(scene.Log(), "Error: Texts/Broken: this is no JSON\n");
  EXPECT_TRUE(Resources::Load<SceneObject>("Loop"));
  EXPECT_EQ(scene.Log(), "Error: Loop: the template Loop contains itself\n");

  // The good field of a component is set although its neighbours are faulty.
  EXPECT_EQ(Resources::Load<Bell>("Faults")->weight, 2);
  // The order is part of the check. Links are resolved after the whole tree is built, so the
  // faults of Tower's bell and Struck come last, even after those of the children.
  EXPECT_EQ(scene.Log(),
            "Error: Faults: Faults: objects have no colour\n"
            "Error: Faults: Faults: no layer Sky\n"
            "Error: Faults: Faults: no component type Trumpet\n"
            "Error: Faults: Faults.Bell: Bell has no field height\n"
            "Error: Faults: Faults.Bell._tone: needs text, not this array\n"
            "Error: Faults: Faults.Tower.places[1]: Place needs its values' names\n"
            "Error: Faults: no template None\n"
            "Error: Faults:7: Last: no component type Horn\n"
            "Error: Faults: Faults.Tower.bell: nothing fits Attic\n"
            "Error: Faults: Faults.Tower.Struck: nothing fits .:Bell.Melt\n");
}

TEST(SceneDocument, RootsReferToEachOtherAndFaultsAreSkipped) {
  // A refers to Top, which belongs to a root built after it, so links can't be resolved root by
  // root.
  TestScene scene(R"([{"name": "A", "components": {"Tower": {"next": "B/Top:Tower", "bell": "."}, "Bell": {}}},
                      {"name": "B", "components": {"Trumpet": {}}, "children": [
                        {"name": "Top", "components": {"Tower": {"bell": "A"}}}]}])");
  const Ref<Tower> first = Scenes::FindNamed("A")->Find<Tower>(), second = Scenes::FindNamed("Top")->Find<Tower>();
  EXPECT_EQ(first->m_next, second);
  EXPECT_EQ(second->m_bell, first->m_bell);
  EXPECT_EQ(second->created, 1);
  // Top's OnCreate must have run before A's OnEnable, though A comes first in the document.
  EXPECT_TRUE(first->hasMetNext) << "nobody begins before all are there";
  EXPECT_EQ(scene.Log(), "Error: Scenes/Test: B: no component type Trumpet\n");

  TestScene::Put("Scenes/Damaged.scene", "[{]");
  EXPECT_EQ(Scenes::LoadAsync("Damaged"), nullptr);
  EXPECT_EQ(scene.Log(), "Error: Scenes/Damaged: this is no JSON\n");

  const std::unique_ptr<SceneDocument> document = SceneDocument::Open("Test");
  std::string bar;
  while (document->BuildNext()) bar += std::to_string(std::lround(document->Progress() * 100)) + " ";
  // Each call builds one of the two roots, so the progress is 50 and then 100.
  EXPECT_EQ(bar, "50 100 ");
}

// A new type is tested the day it is registered.
TEST(Template, EveryRegisteredTypeIsMadeWrittenReadAndCopied) {
  const TestScene scene;
  for (const TypeInfo* type : RegisteredTypes()) {
    // Plain records and components that can't be made are passed over.
    if (!type->component || !type->make) continue;
    SceneObject& object = SceneObject::Create(type->name);
    object.SetActive(false);
    const Ref<Component> component = object.Add(type->name);
    // Gives the start of the whole object, which WriteJson and ReadJson need with a type. The
    // Component part alone could lie elsewhere in a class with several bases.
    void* fields = dynamic_cast<void*>(component.Get());
    const std::string text = WriteJson(fields, *type);
    EXPECT_TRUE(ReadJson(text, fields, *type)) << type->name;
    const Ref<Component> copy = SceneObject::Copy(object).Components().at(0);
    EXPECT_EQ(WriteJson(dynamic_cast<void*>(copy.Get()), *type), text) << type->name;
  }
}

TEST(Template, ObjectsAreServedByName) {
  TestScene scene;
  SceneObject& object = SceneObject::Create("Made");
  EXPECT_FALSE(object.Add("Trumpet"));
  const Ref<Component> made = object.Add("Bell");
  const Ref<Bell> bell = object.Find<Bell>();
  EXPECT_EQ(made, bell);
  // The text "4" is turned into the int that RingTimes takes. Call returns how many methods it
  // reached, so an unknown name gives 0.
  EXPECT_EQ(object.Call("RingTimes", std::string("4")), 1);
  EXPECT_EQ(object.Call("Melt"), 0);
  EXPECT_EQ(bell->rung, 4);

  EXPECT_TRUE(SetField(*bell, "tone", R"("bong")"));
  EXPECT_FALSE(SetField(*bell, "tone", "[]"));
  EXPECT_EQ(bell->Sound(), "bong");
  // ShowTone ran for the good value only; the refused "[]" didn't call it.
  EXPECT_EQ(bell->shown, 1);

  // Bell doesn't list "enabled" itself; it is a field that components have anyway.
  std::optional<Numbers> enabled = FindNumbers(*bell, "enabled");
  ASSERT_TRUE(enabled);
  // Below 0.5, so it is written as false.
  const float off = 0.4f;
  enabled->Set(&off);
  EXPECT_FALSE(bell->IsActiveAndEnabled());
  EXPECT_FALSE(FindNumbers(*bell, "_tone"));

  object.Add<Nameless>();
  // Drops the lines about Trumpet and the refused tone, so that only the copy's message is
  // compared below.
  scene.Log();
  EXPECT_EQ(SceneObject::Copy(object).Components().size(), 1u);
  EXPECT_EQ(scene.Log(), "Error: A copy of Made goes without Nameless, which isn't registered\n");
}

}  // namespace
}  // namespace engine
