#include "content/check/DocumentCheck.h"

#include <gmock/gmock.h>

#include "engine/core/Engine.h"
#include "engine/core/Files.h"

namespace check {

TEST(Documents, TellWhatTheyMiss) {
  const std::filesystem::path content = testing::TempDir() + "documents";
  engine::WriteFile(content / "resources/Wall.prefab",
                    R"({"name": "Wall", "components": {"MeshCollider": {}}, "children": [
    {"name": "Door", "components": {"MeshCollider": {"mesh": "Nowhere"}, "BoxCollider": {"sise": [1, 1, 1]}}}]})");
  engine::WriteFile(content / "resources/Scenes/Yard.scene",
                    R"([{"name": "Ball", "components": {"SphereCollider": {"radius": "big"}}}])");
  {
    const engine::Engine engine({.content = content, .data = content / "data"});
    const Findings findings = CheckDocuments(content);
    EXPECT_THAT(findings.classes, testing::IsEmpty());
    EXPECT_THAT(findings.faults,
                testing::UnorderedElementsAre("Wall: Wall.MeshCollider.mesh is empty",
                                              "Wall: Door.MeshCollider.mesh: nothing fits Nowhere",
                                              "Wall: Door.BoxCollider: BoxCollider has no field sise",
                                              "Scenes/Yard: Ball.SphereCollider.radius: needs float, not this string"));
  }
  engine::WriteFile(content / "resources/Wall.prefab",
                    R"({"name": "Wall", "components": {"Gate": {}, "MeshCollider": {"mesh": "Gate"}}})");
  const engine::Engine engine({.content = content, .data = content / "data"});
  EXPECT_THAT(CheckDocuments(content).classes, testing::ElementsAre("Gate"));
  std::filesystem::remove_all(content);
}

}  // namespace check
