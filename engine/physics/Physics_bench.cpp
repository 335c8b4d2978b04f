// Rays and walking people on a hilly map of 20,000 triangles, 500 boxes and 20 people. Bullet gets the same rays.
#include <benchmark/benchmark.h>

#include <thread>

#include "engine/core/Random.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/bodies/BulletShapes.h"
#include "engine/physics/space/Space.h"
#include "engine/testing/TestScene.h"

namespace engine {
namespace {

constexpr int Cells = 100;  // along each side, 1 m wide

float Height(float x, float z) { return 1.5f * std::sin(x * 0.2f) * std::cos(z * 0.17f); }

struct Map {
  TestScene scene;
  TriangleMesh ground;
  Random random{3};
  std::vector<Ray> rays;

  Vec3 Somewhere(float above, float share = 0.9f) {
    const float most = Cells * 0.5f * share, x = random.Between(-most, most), z = random.Between(-most, most);
    return {x, Height(x, z) + above, z};
  }

  Map() {
    BuildGround();
    for (int i = 0; i < 500; ++i) {
      auto& box = scene.Add<BoxCollider>();
      box.size = {random.Between(0.5f, 3), random.Between(0.5f, 3), random.Between(0.5f, 3)};
      box.Object().SetPosition(Somewhere(1));
      box.Object().SetRotation(FromEuler({0, random.Between(0, 360), 0}));
    }
    for (int i = 0; i < 20; ++i) scene.Add<CapsuleCollider>().Object().SetPosition(Somewhere(1));
    for (int i = 0; i < 100'000; ++i) {
      const Vec3 direction{random.Between(-1, 1), random.Between(-0.4f, 0.2f), random.Between(-1, 1)};
      rays.push_back({Somewhere(1.6f), glm::normalize(direction)});
    }
  }

  void BuildGround() {
    for (int z = 0; z <= Cells; ++z)
      for (int x = 0; x <= Cells; ++x) {
        const Vec3 flat{x - Cells / 2, 0, z - Cells / 2};
        ground.points.push_back(flat + Vec3(0, Height(flat.x, flat.z), 0));
      }
    for (int z = 0; z < Cells; ++z)
      for (int x = 0; x < Cells; ++x) {
        const int a = z * (Cells + 1) + x, b = a + Cells + 1;
        for (int corner : {a, b, a + 1, a + 1, b, b + 1}) ground.triangles.push_back(corner);
      }
    ground.OnLoad();
    scene.Add<MeshCollider>().mesh = ground;
  }
};

// The same world for Bullet, with its own tree for the ground.
struct BulletMap {
  btDefaultCollisionConfiguration configuration;
  btCollisionDispatcher dispatcher{&configuration};
  btDbvtBroadphase broadphase;
  btCollisionWorld world{&dispatcher, &broadphase, &configuration};
  std::vector<BulletShape> shapes;
  std::vector<std::unique_ptr<btCollisionObject>> objects;
  std::unique_ptr<btTriangleIndexVertexArray> ground;

  explicit BulletMap(Map& map) {
    ground = std::make_unique<btTriangleIndexVertexArray>(
        int(map.ground.triangles.size() / 3), map.ground.triangles.data(), int(3 * sizeof(int)),
        int(map.ground.points.size()), &map.ground.points[0].x, int(sizeof(Vec3)));
    for (const Space::Place& place : Space::Now().Places()) {
      if (!place.collider) continue;
      BulletShape shape = ToBullet(place.shape);
      if (!place.shape.IsRound() && !place.shape.IsBox())
        shape.shape = std::make_unique<btBvhTriangleMeshShape>(ground.get(), true);
      objects.push_back(std::make_unique<btCollisionObject>());
      objects.back()->setCollisionShape(shape.shape.get());
      objects.back()->setWorldTransform(shape.pose);
      world.addCollisionObject(objects.back().get());
      shapes.push_back(std::move(shape));
    }
  }
  ~BulletMap() {
    for (auto& object : objects) world.removeCollisionObject(object.get());
  }
};

// `checksum`: the sum of all rays' lengths, that of a miss counted as 1000 m.
void Report(benchmark::State& state, std::size_t rays, double checksum) {
  state.SetItemsProcessed(std::int64_t(state.iterations() * rays));
  state.counters["checksum"] = checksum;
}

double secondsOfOurs = 0;

double SecondsSince(std::chrono::steady_clock::time_point start) {
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void Rays(benchmark::State& state) {
  Map map;
  double sum = 0;
  const auto start = std::chrono::steady_clock::now();
  for (auto _ : state) {
    sum = 0;
    for (const Ray& ray : map.rays) {
      const std::optional<RayHit> hit = Physics::Cast(ray, 1000);
      sum += hit ? hit->distance : 1000;
    }
  }
  secondsOfOurs = SecondsSince(start) / double(state.iterations());
  Report(state, map.rays.size(), sum);
}
BENCHMARK(Rays)->Unit(benchmark::kMillisecond);

void RaysOnEightThreads(benchmark::State& state) {
  constexpr int count = 8;
  Map map;
  const Space& space = Space::Now();
  std::vector<float> distances(map.rays.size());
  const auto cast = [&](const Ray& ray) {
    return space.Cast({ray.origin, ray.direction}, 1000, {Physics::AllLayers, Triggers::Ignore}).where.distance;
  };
  const auto work = [&](int part) {
    for (std::size_t i = part; i < map.rays.size(); i += count) distances[i] = cast(map.rays[i]);
  };
  for (auto _ : state) {
    std::vector<std::jthread> threads;
    for (int part = 0; part < count; ++part) threads.emplace_back(work, part);
  }
  double sum = 0;
  int different = 0;
  for (std::size_t i = 0; i < distances.size(); ++i) {
    different += distances[i] != cast(map.rays[i]);
    sum += distances[i];
  }
  state.counters["different from one thread"] = different;
  Report(state, map.rays.size(), sum);
}
BENCHMARK(RaysOnEightThreads)->Unit(benchmark::kMillisecond)->UseRealTime();

// Gives a lower checksum than Rays does: some of Bullet's rays stop in empty air before a box.
void RaysOfBullet(benchmark::State& state) {
  Map map;
  BulletMap bullet(map);
  double sum = 0;
  const auto start = std::chrono::steady_clock::now();
  for (auto _ : state) {
    sum = 0;
    for (const Ray& ray : map.rays) {
      const btVector3 from = ToBullet(ray.origin), to = ToBullet(ray.origin + ray.direction * 1000.0f);
      btCollisionWorld::ClosestRayResultCallback hit(from, to);
      bullet.world.rayTest(from, to, hit);
      sum += hit.m_closestHitFraction * 1000;
    }
  }
  if (secondsOfOurs > 0)
    state.counters["ours is faster by"] = SecondsSince(start) / double(state.iterations()) / secondsOfOurs;
  Report(state, map.rays.size(), sum);
}
BENCHMARK(RaysOfBullet)->Unit(benchmark::kMillisecond);

// One iteration is one frame of 8 people who run in circles.
void Walkers(benchmark::State& state) {
  Map map;
  std::vector<CharacterController*> people;
  for (int i = 0; i < 8; ++i) {
    people.push_back(&map.scene.Add<CharacterController>());
    people.back()->Object().SetPosition(map.Somewhere(1.5f, 0.7f));
  }
  map.scene.Frames();
  int frame = 0;
  for (auto _ : state) {
    const float angle = float(frame++ % 300) / 300 * 6.2831853f;
    for (CharacterController* one : people) one->Move(Vec3(5 * std::sin(angle), -3, 5 * std::cos(angle)) / 60.0f);
  }
  state.counters["on the ground"] = double(std::ranges::count_if(people, &CharacterController::IsGrounded));
}
BENCHMARK(Walkers)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
