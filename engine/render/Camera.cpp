#include "engine/render/Camera.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/core/Device.h"
#include "engine/core/Log.h"
#include "engine/render/drawing/RenderWorld.h"
#include "engine/render/gpu/Gpu.h"

namespace engine {

namespace {

const Registered<Camera> registered;

Vec3 Apply(const Mat4& matrix, Vec3 point) {
  const Vec4 p = matrix * Vec4(point, 1);
  return Vec3(p) / (p.w == 0 ? 1e-6f : p.w);
}

}  // namespace

void Camera::OnEnable() { RenderWorld::Current().cameras.push_back(this); }
void Camera::OnDisable() { std::erase(RenderWorld::Current().cameras, this); }

Ref<Camera> Camera::Main() {
  for (Camera* camera : RenderWorld::Current().cameras) {
    if (camera->Object().tag == "MainCamera") return camera;
  }
  return nullptr;
}

Vec2 Camera::Size() const {
  if (target) return {target->Settings().width, target->Settings().height};
  return {Device::Current().screenWidth, Device::Current().screenHeight};
}

Mat4 Camera::Projection() const {
  if (ownProjection) return *ownProjection;
  const Vec2 size = Size();
  const float shape = aspect > 0 ? aspect : size.x / size.y;
  if (!orthographic) return glm::perspective(glm::radians(fieldOfView), shape, nearPlane, farPlane);
  const float height = orthographicSize, width = height * shape;
  return glm::ortho(-width, width, -height, height, nearPlane, farPlane);
}

Mat4 Camera::View() const {
  if (ownView) return *ownView;
  const SceneObject& object = Object();
  const Mat4 pose = glm::translate(Mat4(1), object.Position()) * glm::mat4_cast(object.Rotation());
  return glm::inverse(glm::scale(pose, Vec3(1, 1, -1)));
}

Mat4 Camera::Oblique(Vec4 plane) const {
  Mat4 projection = Projection();
  const Vec4 corner = glm::inverse(projection) * Vec4(glm::sign(plane.x), glm::sign(plane.y), 1, 1);
  const Vec4 third = plane * (2 / glm::dot(plane, corner));
  for (int column = 0; column < 4; ++column) projection[column][2] = third[column] - projection[column][3];
  return projection;
}

void Camera::CopySettings(const Camera& other) {
  static_cast<CameraSettings&>(*this) = other;
  Object().SetPosition(other.Object().Position());
  Object().SetRotation(other.Object().Rotation());
}

void Camera::Render() {
  RenderWorld& world = RenderWorld::Current();
  if (world.IsDrawing()) return Log::Error("Camera " + Object().name + ": asked to draw while a frame is being drawn");
  // Draws even after Window::SetDrawing(false): whoever asks for this picture wants to keep it.
  Gpu* gpu = Gpu::Current();
  const bool drew = gpu && std::exchange(gpu->draws, true);
  world.Draw({this});
  if (gpu) gpu->draws = drew;
}

Vec3 Camera::ToViewport(Vec3 place) const {
  const Vec3 seen = Vec3(View() * Vec4(place, 1)), flat = Apply(Projection(), seen);
  return {flat.x * 0.5f + 0.5f, flat.y * 0.5f + 0.5f, -seen.z};
}

Vec3 Camera::ToScreen(Vec3 place) const { return ToViewport(place) * Vec3(Size(), 1); }

Ray Camera::ScreenRay(Vec2 pixels) const { return ViewportRay(pixels / Size()); }

Ray Camera::ViewportRay(Vec2 place) const {
  const Mat4 toWorld = glm::inverse(Projection() * View());
  const Vec2 flat = place * 2.f - 1.f;
  const Vec3 from = Apply(toWorld, Vec3(flat, -1));
  return {from, Normalized(Apply(toWorld, Vec3(flat, 1)) - from)};
}

}  // namespace engine
