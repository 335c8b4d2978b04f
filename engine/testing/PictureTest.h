#pragma once
#include <gmock/gmock.h>

#include "engine/render/Camera.h"
#include "engine/render/Window.h"
#include "engine/render/drawing/RenderWorld.h"
#include "engine/samples/Shapes.h"
#include "engine/testing/TestScene.h"

namespace engine {

// A running engine that draws, on a screen of 320 x 180.
struct PictureTest : testing::Test {
  TestScene scene{"[]", "content"};
  PictureTest() {
    Window::Open(Output::Memory, 320, 180);
    Rendering::SetPipeline(nullptr);  // the engine's plain one
  }

  // A pixel's red, green, blue and alpha, counted from the lower left corner.
  static std::array<int, 4> Pixel(const Texture& texture, int x, int y) {
    const std::vector<std::uint8_t> all = texture.Read();
    const std::uint8_t* pixel = &all[4 * (std::size_t(y) * texture.Settings().width + x)];
    return {pixel[0], pixel[1], pixel[2], pixel[3]};
  }
  static std::array<int, 4> ScreenPixel(int x, int y) { return Pixel(RenderWorld::Current().Screen(), x, y); }

  // Adds a box that is one metre wide, and white if it has no material.
  static MeshRenderer& AddBox(Vec3 at, Ref<Material> material = {}) {
    samples::Shape shape;
    shape.Box({});
    auto& renderer = SceneObject::Create("Box").Add<MeshRenderer>();
    renderer.mesh = shape.Finish();
    renderer.Object().SetPosition(at);
    if (material) renderer.SetMaterials({material});
    return renderer;
  }

  static Material& Plain(Color color) {
    Material& material = Material::Create("unlit");
    material.Set("_Color", color);
    return material;
  }
};

}  // namespace engine
