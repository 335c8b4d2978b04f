#include <algorithm>

#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/render/drawing/RenderWorld.h"
#include "game/meta/IGameModel.h"
#include "game/meta/PlayerState.h"
#include "game/presentation/TestPerson.h"
#include "game/presentation/renderers/RendererManager.h"

namespace game {
namespace {

using enum BodyPart;

const Mesh* MeshOf(const Ref<Renderer>& renderer) { return dynamic_cast<MeshRenderer&>(*renderer).mesh.Get(); }

TEST_F(SkinTest, EveryLookOfBothBodiesHangsOnItsBones) {
  for (const Ref<PlayerSkinContainer>& skins : FindController<ISkinsSceneController>()->AvailableSkins()) {
    for (const PlayerSkinContainer::Body& body : skins->bodyCollection) {
      for (const auto& arms : Resources::Load<SceneObject>(body.firstPersonBodyPath)->FindAllInChildren<Renderer>()) {
        EXPECT_EQ(arms->Object().layer, Layers::Index("Personal")) << body.id << "'s arms are for their owner's eyes";
      }
    }
    TestPerson& person = AddPerson({}, skins->bodyType);
    for (BodyPart part : {Body, Head, Helmet}) {
      for (const auto* look : skins->GetCollectionByBodyPart(part)) {
        person.skin->SetBodyPart(part, look->id);
        EXPECT_EQ(person.skin->GetThirdPersonRenderers(part).size(), look->MainObject().empty() ? 0 : 2) << look->id;
        person.skin->ForAllThirdPersonRenderersDo([&](Renderer& renderer) {
          const auto& bones = dynamic_cast<SkinnedMeshRenderer&>(renderer).bones;
          EXPECT_TRUE(!bones.empty() && std::ranges::all_of(bones, [](const auto& bone) { return bool(bone); }))
              << renderer.Object().name;
        });
      }
    }
  }
  EXPECT_EQ(scene.Errors(), "");
}

TEST_F(SkinTest, TwoShareTheirMeshesAndNotTheirColours) {
  TestPerson &one = AddPerson(), &other = AddPerson({2, 0, 0});
  EXPECT_EQ(MeshOf(one.Near(Body)), MeshOf(other.Near(Body)));
  other.skin->SetBodyPart(Head, "HeadM2");
  EXPECT_NE(one.Near(Body)->FirstMaterial()->Get<Vec4>("_PaintColor1"),
            other.Near(Body)->FirstMaterial()->Get<Vec4>("_PaintColor1"));
}

TEST_F(SkinTest, OnlyWhatChangesIsMadeAnewAndNothingIsLeftBehind) {
  TestPerson& person = AddPerson();
  scene.Frames();
  const std::size_t objects = BranchOf(*person.Body(), Which::All).size();
  const std::size_t renderers = RenderWorld::Current().renderers.size();
  const Ref<Renderer> head = person.Near(Head), body = person.Near(Body);
  const Ref<Material> paint = body->FirstMaterial();
  for (int i = 0; i < 20; ++i) {
    person.skin->SetBodyPart(Body, "BodyM2");
    person.skin->SetBodyPart(Body, "BodyM1");
  }
  scene.Frames();
  EXPECT_TRUE(head);
  EXPECT_FALSE(body);
  EXPECT_FALSE(paint);
  EXPECT_EQ(BranchOf(*person.Body(), Which::All).size(), objects);
  EXPECT_EQ(RenderWorld::Current().renderers.size(), renderers);
}

TEST_F(SkinTest, AMaskTakesThePlaceOfTheHead) {
  TestPerson& person = AddPerson();
  person.skin->SetBodyPart(Helmet, "HelmetM3");
  EXPECT_FALSE(person.Near(Head));
  EXPECT_TRUE(person.Near(Helmet));
  person.skin->SetBodyPart(Helmet, "HelmetM1");
  EXPECT_TRUE(person.Near(Head));
  EXPECT_FALSE(person.Near(Helmet));
}

TEST_F(SkinTest, AMissingModelKeepsTheOldOneWithOneLine) {
  TestPerson& person = AddPerson();
  PlayerSkinContainer::Body lost;
  lost.id = "Lost";
  lost.bodyPath = "People/Parts/Lost";
  person.skin->CurrentContainer()->bodyCollection.push_back(lost);
  const Ref<Renderer> old = person.Near(Body);
  scene.Log();
  person.skin->SetBodyPart(Body, "Lost");
  person.skin->UpdateTPVSkins();
  EXPECT_EQ(scene.Errors(), "Error: Can't load resource at path People/Parts/Lost\n");
  scene.Frames();
  EXPECT_TRUE(old);
  EXPECT_EQ(person.Near(Body), old);
}

TEST_F(SkinTest, DressedTwiceItLooksTheSame) {
  TestPerson& person = AddPerson();
  person.skin->SetBodyPart(Helmet, "HelmetM4");
  const auto isPainted = [&](BodyPart part) {
    return person.Near(part)->FirstMaterial()->HasKeyword(ShaderKeywords::PAINT);
  };
  for (int times = 0; times < 2; ++times) {
    EXPECT_TRUE(isPainted(Body));
    EXPECT_FALSE(isPainted(Helmet)) << "it shows no skin";
    person.skin->UpdateTPVSkins();
  }
  person.skin->SetBodyPart(Helmet, "HelmetM3");
  EXPECT_TRUE(isPainted(Helmet)) << "a mask does";
}

TEST_F(SkinTest, WhoeverComesCloseIsDrawnFinely) {
  const TestPerson& person = AddPerson();
  const auto& camera = scene.Add<Camera>();
  for (const auto& [away, detail] : {std::pair(3, "_Near"), {60, "_Far"}}) {
    camera.Object().SetPosition({0, 1, -away});
    scene.Frames();
    const std::string seen = person.skin->CurrentThirdPersonRenderers()[std::size_t(Body)]->Object().name;
    EXPECT_TRUE(seen.ends_with(detail)) << seen << " from " << away << " metres";
  }
}

TEST_F(SkinTest, OnesArmsHaveTheColourOfOnesFace) {
  TestPerson& person = AddPerson();
  SceneObject& arms = SceneObject::Create("Arms");
  PlayerSkinController own(*FindController<ISkinsSceneController>(), BodyType::HumanMale, {.fpvRoot = arms}, nullptr);
  for (const char* head : {"HeadM1", "HeadM2"}) {
    person.skin->SetBodyPart(Head, head);
    own.LoadConfiguration(person.skin->Configuration());
    own.UpdateFPVSkin();
    const auto seen = arms.FindAllInChildren<Renderer>();
    ASSERT_FALSE(seen.empty());
    for (const Ref<Renderer>& arm : seen)
      EXPECT_EQ(arm->FirstMaterial()->Get<Vec4>("_PaintColor1"),
                person.Near(Body)->FirstMaterial()->Get<Vec4>("_PaintColor1"))
          << head;
  }
}

TEST_F(SkinTest, ItsOwnMaterialsComeBackThoughNeverSeen) {
  TestPerson& person = AddPerson();
  const Ref<Material> own = person.Near(Body)->FirstMaterial();
  Material& glass = Material::Create("unlit");
  person.skin->SetMaterial(glass, false);
  EXPECT_EQ(person.Near(Body)->DrawnMaterials().front(), Ref(glass));
  person.skin->SetBodyPart(Head, "HeadM2");
  person.skin->SetMaterial(nullptr, false);
  EXPECT_EQ(person.Near(Body)->DrawnMaterials().front(), own);
  EXPECT_NE(person.Near(Head)->DrawnMaterials().front(), Ref(glass));
  glass.Destroy();
}

TEST_F(SkinTest, TheProfileHasALookForEachBody) {
  ASSERT_TRUE(Profile().Restore(R"({ "id": "1", "pbi": { "st": 1,
      "sk": { "mh": "HeadM2", "mb": "BodyM2", "mhl": "HelmetM2", "fh": "HeadF3", "fb": "BodyF3", "fhl": "HelmetF1" } },
      "m": {}, "w0": {}, "w1": {}, "pp": [], "di": {}, "r": {}, "wl": [] })"));
  TestPerson& person = AddPerson();
  person.skin->LoadConfiguration();
  person.skin->UpdateTPVSkins();
  EXPECT_EQ(person.Near(Body)->Object().name, "BodyF3_Near");
  person.skin->SetBodyType(BodyType::HumanMale);
  EXPECT_EQ(person.Near(Body)->Object().name, "BodyM2_Near");
  EXPECT_EQ(person.Near(Helmet)->Object().name, "HelmetM2_Near");
}

TEST_F(SkinTest, AStrapSwingsBackAsItsWearerBeginsToRun) {
  const Ref<TestPerson> person = AddPerson();
  person->skin->SetBodyPart(Helmet, "HelmetM3");
  const Ref<SceneObject> strap = person->Bone("Strap");
  ASSERT_TRUE(strap);
  scene.Run(1);
  const Vec3 before = strap->Up();
  for (int frame = 0; frame < 12; ++frame) {
    person->Object().SetPosition(person->Object().Position() + Vec3(0, 0, 0.08f));
    scene.Frames();
  }
  EXPECT_GT(Angle(before, strap->Up()), 15);
}

// A helmet with a strap that hangs on a bone of its own, and a skeleton with a tail.
struct ExtraBones : SkinTest {
  ExtraBones() {
    TestScene::Put("Strapped.prefab", R"({ "name": "Strapped",
        "components": { "HelmetModelBehaviour": { "_helmetModel": { "additionalBones": ["Strap"], "headBone": "Skull" } } },
        "children": [ { "name": "Skull" }, { "name": "Strap", "position": [0, 0.2, 0], "components": { "Body": { "kinematic": true } } } ] })");
    TestScene::Put("Tailed.prefab",
                   R"({ "name": "Tailed", "components": { "Skeleton": { "bonesDiff": ["Pelvis/Tail", "Nowhere/Fin"] } },
        "children": [ { "name": "Pelvis", "children": [ { "name": "Tail", "position": [0, 0, -0.2] } ] },
                      { "name": "Nowhere", "children": [ { "name": "Fin" } ] } ] })");
    person = AddPerson();
    PlayerSkinContainer::Helmet strapped;
    strapped.id = "Strapped";
    strapped.helmetObjectPath = "Strapped";
    person->skin->CurrentContainer()->helmetCollection.push_back(strapped);
  }
  Ref<TestPerson> person;
};

TEST_F(ExtraBones, SwingWithTheirHelmetAndGoWithIt) {
  person->skin->SetBodyPart(Helmet, "Strapped");
  const Ref<SceneObject> strap = person->Bone("Strap"), skull = person->Bone("Skull");
  ASSERT_TRUE(strap && skull);
  EXPECT_EQ(strap->Parent(), person->Bone("Neck"));
  EXPECT_EQ(skull->Parent(), person->Bone("Head"));
  EXPECT_FALSE(strap->Find<engine::Body>()->kinematic);
  person->skin->SetBodyPart(Helmet, "HelmetM1");
  EXPECT_FALSE(strap || skull);
}

TEST_F(ExtraBones, HangStillWhereThatIsEnough) {
  person->skin->SetRemoveAdditionalComponents(true);
  person->skin->SetBodyPart(Helmet, "Strapped");
  const Ref<SceneObject> strap = person->Bone("Strap");
  ASSERT_TRUE(strap);
  EXPECT_EQ(strap->Parent(), person->Bone("Head"));
  EXPECT_TRUE(strap->Components().empty());
  EXPECT_NEAR(glm::distance(strap->Position(), person->Bone("Neck")->ToWorld({0, 0.2f, 0})), 0, 1e-5);
}

TEST_F(ExtraBones, OfABodyAreAddedOnceAndEndAtTheFirstWithoutParent) {
  const Ref<Skeleton> skeleton = person->Skeleton(), tailed = Resources::Load<SceneObject>("Tailed")->Find<Skeleton>();
  skeleton->TryMergeWith(tailed);
  const Ref<SceneObject> tail = person->Bone("Tail");
  ASSERT_TRUE(tail);
  EXPECT_EQ(tail->Parent(), person->Bone("Pelvis"));
  skeleton->TryMergeWith(tailed);
  EXPECT_FALSE(tail);
  EXPECT_TRUE(person->Bone("Tail"));
  EXPECT_FALSE(person->Bone("Fin"));
}

TEST_F(SkinTest, MaterialsOfARendererChangeTogetherAndComeBack) {
  TestPerson& person = AddPerson();
  RendererManager& body = *person.Near(Body)->Object().Find<RendererManager>();
  scene.Frames();
  const auto drawn = [&] { return body.Renderer().DrawnMaterials().front(); };
  const Ref<Material> own = drawn();
  body.SetColor("_EdgeColorNear", {1, 0, 0, 1});
  EXPECT_EQ(own->Get<Vec4>("_EdgeColorNear"), Vec4(1, 0, 0, 1));

  const Ref<Material> dissolve = Resources::Load<Material>("Materials/Invisible");
  body.ChangeMaterial(dissolve);
  const Ref<Material> first = drawn();
  body.ChangeMaterial(dissolve);
  EXPECT_FALSE(first) << "the replaced copy is gone";
  EXPECT_NE(drawn(), dissolve);
  body.ResetMaterials();
  EXPECT_EQ(drawn(), own);
  body.SetOverrideMaterials({dissolve});
  const Ref<Material> painted = drawn();
  body.ResetMaterials();
  EXPECT_EQ(drawn(), painted) << "it wasn't changed since";
  body.ChangeMaterial(dissolve);
  body.ResetMaterials();
  EXPECT_EQ(drawn(), painted);
  body.DisableOverrideMaterials();
  EXPECT_EQ(drawn(), own);
}

}  // namespace
}  // namespace game
