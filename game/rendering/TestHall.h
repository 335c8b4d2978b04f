#pragma once
#include "engine/core/Files.h"
#include "engine/render/Camera.h"
#include "engine/render/Window.h"
#include "game/presentation/TestPerson.h"
#include "game/rendering/CameraAdditionalData.h"
#include "game/rendering/CinderPipelineAsset.h"

namespace game {

// For tests: the lobby's hall with people in it, drawn as in the game.
struct TestHall : SkinTest {
  TestHall() {
    Window::Open(Output::Memory);
    Rendering::SetPipeline(Resources::Load<RenderPipelineAsset>("Pipeline/Cinder"));
    for (const char* part : {"Maps/Hall", "Stage/Hall"}) Put(part);
    AddPeople();
    SceneObject& eye = SceneObject::Create("Eye");
    camera = eye.Add<Camera>();
    data = eye.Add<CameraAdditionalData>();
    data->postProcessing = data->autoExposure = true;
    Look({9.7f, 2.4f, 0}, {1, 1.6f, 5.2f});
  }

  static SceneObject& Put(const std::string& template_, const Placement& at = {}) {
    return SceneObject::Copy(*Resources::Load<SceneObject>(template_), at);
  }

  void Look(Vec3 from, Vec3 towards) {
    camera->Object().SetPosition(from);
    camera->Object().SetRotation(LookRotation(towards - from));
  }

  void UsePreset(const std::string& name) {
    CinderPipelineAsset::Current()->SetQuality(Resources::Load<CinderPipelineQualitySettings>("Pipeline/" + name));
  }

  Ref<Camera> camera;
  Ref<CameraAdditionalData> data;
  std::vector<Ref<TestPerson>> people;

 private:
  void AddPeople() {
    struct Guest {
      Vec3 at;
      float yaw;
      BodyType type;
      const char *head, *body, *helmet;
    };
    static constexpr BodyType M = BodyType::HumanMale, F = BodyType::HumanFemale;
    static constexpr Guest guests[] = {
        {{6.9f, 0, 1}, -50, M, "HeadM1", "BodyM2", "HelmetM2"}, {{3.8f, 0, 5.2f}, 160, F, "HeadF2", "BodyF1", ""},
        {{2.7f, 0, 5}, 130, M, "HeadM3", "BodyM3", ""},         {{4.8f, 0, -0.9f}, -35, M, "HeadM2", "BodyM1", ""},
        {{-2, 2, 3}, 110, F, "HeadF1", "BodyF3", "HelmetF3"},   {{-1.2f, 0, 1.2f}, 90, M, "HeadM3", "BodyM1", ""},
        {{7.4f, 0, 4.4f}, 250, F, "HeadF3", "BodyF2", ""}};
    for (const Guest& guest : guests) {
      TestPerson& person = AddPerson(guest.at, guest.type);
      person.Object().SetRotation(FromEuler({0, guest.yaw, 0}));
      person.skin->SetBodyPart(BodyPart::Head, guest.head);
      person.skin->SetBodyPart(BodyPart::Body, guest.body);
      if (*guest.helmet) person.skin->SetBodyPart(BodyPart::Helmet, guest.helmet);
      people.emplace_back(person);
    }
  }
};

}  // namespace game
