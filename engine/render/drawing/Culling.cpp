#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/drawing/RenderWorld.h"

namespace engine {

namespace {

constexpr std::size_t MostDirectional = 32, MostLamps = 255;
constexpr float FlattestSun = 0.2f;  // y of the direction to the sun; a lower sun casts shadows as if it stood here
constexpr float ShadowHeight = 40;   // casters count up to so many metres from the view's middle towards the sun
constexpr float UsualView = 0.577f;  // half the height of the usual view at 1 m from the camera; aiming makes it less

Vec3 EyeOf(const CullingSettings& settings) { return Vec3(glm::inverse(settings.view)[3]); }

float DistanceTo(const Bounds& bounds, Vec3 from) {
  return glm::distance(glm::clamp(from, bounds.min, bounds.max), from);
}

VisibleLight Describe(const Light& light) {
  const Color& c = light.color;
  const float i = light.intensity;
  return {.light = const_cast<Light*>(&light),
          .type = light.type,
          .color = {c.r * c.r * i, c.g * c.g * i, c.b * c.b * i, c.a},
          .range = light.range,
          .toWorld = light.Object().ToWorld(),
          .shadows = light.shadows,
          .baked = light.baked};
}

std::vector<VisibleLight> LightsFor(const CullingSettings& settings) {
  const ViewSides sides(settings.projection * settings.view);
  std::vector<const Light*> suns, lamps;
  for (const Light* light : RenderWorld::Current().lights) {
    const bool isSun = light->type == Light::Type::Directional;
    if (isSun || sides.Sees(light->Object().Position(), light->range)) (isSun ? suns : lamps).push_back(light);
  }
  std::ranges::stable_sort(suns, {}, [](const Light* l) { return std::pair(l->shadows, l->intensity); });
  if (suns.size() > MostDirectional) suns.erase(suns.begin(), suns.end() - MostDirectional);
  const Vec3 eye = EyeOf(settings);
  std::ranges::stable_sort(lamps, {}, [&](const Light* l) { return glm::distance(l->Object().Position(), eye); });
  if (lamps.size() > MostLamps) lamps.resize(MostLamps);

  std::vector<VisibleLight> lights;
  for (const Light* light : suns) lights.push_back(Describe(*light));
  for (const Light* light : lamps) lights.push_back(Describe(*light));
  return lights;
}

// Whether a line comes into a box from outside.
bool Enters(const Bounds& box, Vec3 from, Vec3 to) {
  const Vec3 low = (box.min - from) / (to - from), high = (box.max - from) / (to - from);
  const Vec3 in = glm::min(low, high), out = glm::max(low, high);
  const float first = std::max({in.x, in.y, in.z});
  return first > 0 && first <= std::min({out.x, out.y, out.z, 1.f});
}

// Whether the wall hides the box. The space behind a wall is convex, so a box is hidden if all its corners are in it.
bool Hides(const Bounds& wall, const Bounds& behind, Vec3 eye) {
  for (int i = 0; i < 8; ++i) {
    if (!Enters(wall, eye, glm::mix(behind.min, behind.max, Vec3(i & 1, i >> 1 & 1, i >> 2)))) return false;
  }
  return true;
}

// The bounds of the finest level that has anything to show. None: no level has.
std::optional<Bounds> Around(const LodGroup& group) {
  for (const Lod& level : group.levels) {
    std::optional<Bounds> all;
    for (const Ref<Renderer>& renderer : level.renderers) {
      if (renderer) all = Joined(all.value_or(NoBounds), renderer->WorldBounds());
    }
    if (all) return all;
  }
  return std::nullopt;
}

}  // namespace

ViewSides::ViewSides(const Mat4& viewProjection) {
  const Mat4 rows = glm::transpose(viewProjection);
  for (int i = 0; i < 3; ++i) {
    planes[2 * i] = rows[3] + rows[i];
    planes[2 * i + 1] = rows[3] - rows[i];
  }
  for (Vec4& plane : planes) plane /= std::max(glm::length(Vec3(plane)), 1e-12f);
}

bool ViewSides::Sees(const Bounds& bounds) const {
  return std::ranges::all_of(planes, [&](const Vec4& plane) {
    const Vec3 farthest = glm::mix(bounds.min, bounds.max, glm::greaterThan(Vec3(plane), Vec3(0)));
    return glm::dot(Vec3(plane), farthest) + plane.w >= 0;
  });
}

bool ViewSides::Sees(Vec3 center, float radius) const {
  return std::ranges::all_of(planes, [&](const Vec4& p) { return glm::dot(Vec3(p), center) + p.w >= -radius; });
}

std::optional<CullingSettings> RenderContext::Culling(const Camera& camera) const {
  const Vec2 size = camera.Size();
  const CullingSettings settings{.view = camera.View(), .projection = camera.Projection(), .layers = camera.layers};
  const float turned = glm::determinant(settings.projection * settings.view);
  if (size.x < 1 || size.y < 1 || !std::isfinite(turned) || turned == 0) return std::nullopt;
  return settings;
}

Culled RenderContext::Cull(const CullingSettings& settings) {
  Culled culled;
  culled.settings = settings;
  culled.lights = LightsFor(settings);
  culled.renderers = RenderWorld::Current().Seen(settings);
  return culled;
}

// Leaves at most one level of each group visible, chosen by the diagonal of the finest level's box as a share of the
// picture's height.
void RenderWorld::HideLevels(const CullingSettings& settings) {
  ++m_culling;
  const Vec3 eye = EyeOf(settings);
  for (const LodGroup* group : lodGroups) {
    const std::optional<Bounds> bounds = Around(*group);
    if (!bounds) continue;
    const bool isFlat = settings.projection[3][3] == 1;  // orthographic: distance doesn't matter
    const float away = isFlat ? 1 : std::max(DistanceTo(*bounds, eye), 0.01f);
    const float height = glm::distance(bounds->min, bounds->max) * settings.projection[1][1] / (2 * away);
    bool isShown = false;
    for (const Lod& level : group->levels) {
      const bool shows = !isShown && height * Rendering::LodBias() >= level.height;
      isShown = isShown || shows;
      for (const Ref<Renderer>& renderer : level.renderers) {
        if (renderer && !shows) renderer->m_hiddenIn = m_culling;
      }
    }
  }
}

void RenderWorld::HideBehindWalls(const CullingSettings& settings) {
  if (settings.projection[3][3] == 1) return;  // orthographic: there is no single point from which the camera looks
  const Vec3 eye = EyeOf(settings);
  for (const Occlusion* occlusion : occlusions) {
    for (const Ref<Renderer>& renderer : occlusion->renderers) {
      const Bounds bounds = renderer ? renderer->WorldBounds() : Bounds(), way = Joined(bounds, {eye, eye});
      const auto hides = [&](const Bounds& wall) { return Overlaps(wall, way) && Hides(wall, bounds, eye); };
      if (renderer && std::ranges::any_of(occlusion->walls, hides)) renderer->m_hiddenIn = m_culling;
    }
  }
}

std::vector<Renderer*> RenderWorld::Seen(const CullingSettings& settings) {
  HideLevels(settings);
  HideBehindWalls(settings);
  const ViewSides sides(settings.projection * settings.view);
  std::vector<Renderer*> seen;
  for (Renderer* renderer : renderers) {
    const bool isShown = renderer->m_hiddenIn != m_culling && settings.layers.Has(renderer->Object().layer);
    if (!isShown || !sides.Sees(renderer->WorldBounds())) continue;
    renderer->m_isSeen = true;
    seen.push_back(renderer);
  }
  return seen;
}

std::vector<Renderer*> RenderWorld::Casters(const CullingSettings& settings, const Light& light) const {
  const Vec3 eye = EyeOf(settings);
  std::vector<Renderer*> casters;
  for (Renderer* renderer : renderers) {
    const int layer = renderer->Object().layer;
    const bool casts = renderer->castsShadows && renderer->m_hiddenIn != m_culling && settings.layers.Has(layer) &&
                       light.layers.Has(layer);
    if (casts && DistanceTo(renderer->WorldBounds(), eye) < settings.shadowDistance + ShadowHeight) {
      casters.push_back(renderer);
    }
  }
  return casters;
}

std::optional<Bounds> Culled::ShadowCasters(int index) const {
  const Ref<Light>& light = lights.at(index).light;
  if (!light) return std::nullopt;
  const Vec3 eye = EyeOf(settings);
  std::optional<Bounds> all;
  for (const Renderer* caster : RenderWorld::Current().Casters(settings, *light)) {
    const Bounds one = caster->WorldBounds();
    if (DistanceTo(one, eye) > settings.shadowDistance) continue;
    all = all ? Joined(*all, one) : one;
  }
  return all;
}

// The shadow map covers what the camera sees up to the shadow distance, whichever way it looks and however narrow its
// view is: aiming mustn't lose shadows. It moves in whole texels: else the shadows' edges would shimmer. It lies level
// and along the world's axes, as most walls do: else their shadows would get jagged edges.
ViewMatrices Culled::ShadowView(int index, int mapSize) const {
  const Mat4& projection = settings.projection;
  const float depth = settings.shadowDistance;
  const float up = std::abs(projection[1][1]), aspect = up / std::abs(projection[0][0]);
  const Vec2 side = depth * std::max(1 / up, UsualView) * Vec2(aspect, 1);
  const float width = glm::dot(side, side), center = std::min((depth * depth + width) / (2 * depth), depth);
  const float radius = std::sqrt((depth - center) * (depth - center) + width), texel = 2 * radius / float(mapSize);

  const Vec3 middle = Vec3(glm::inverse(settings.view) * Vec4(0, 0, -center, 1));
  const Vec3 forward = Normalized(Vec3(lights.at(index).toWorld[2]));
  const float down = std::min(forward.y, -FlattestSun);
  const Vec2 slope = Vec2(forward.x, forward.z) / down;
  const Vec2 corner = glm::round((Vec2(middle.x, middle.z) - slope * middle.y) / texel) * texel;
  const Mat4 view(Vec4(1, 0, 0, 0), Vec4(-slope.x, -slope.y, -1 / down, 0), Vec4(0, 1, 0, 0),
                  Vec4(-corner.x, -corner.y, middle.y / down - ShadowHeight, 1));
  return {view, glm::ortho(-radius, radius, -radius, radius, 0.1f, 2 * ShadowHeight)};
}

}  // namespace engine
