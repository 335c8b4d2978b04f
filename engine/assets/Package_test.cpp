#include "engine/assets/Package.h"

#include <gmock/gmock.h>
#include <zip.h>

#include "engine/assets/Record.h"
#include "engine/core/Files.h"
#include "engine/core/Random.h"
#include "engine/testing/TestScene.h"

namespace engine {
namespace {

using Files = std::vector<std::pair<std::string, std::string>>;

std::string Zip(const Files& files) {
  const std::filesystem::path path = Folders::Data() / "made.zip";
  std::filesystem::remove(path);
  zip_t* archive = zip_open(path.c_str(), ZIP_CREATE, nullptr);
  for (const auto& [name, bytes] : files) {
    const zip_int64_t number = zip_file_add(
        archive, name.c_str(), zip_source_buffer(archive, bytes.data(), bytes.size(), 0), ZIP_FL_ENC_UTF_8);
    zip_set_file_compression(archive, static_cast<zip_uint64_t>(number), ZIP_CM_DEFLATE, 0);
  }
  zip_close(archive);
  return *ReadFile(path);
}

struct Palette : Asset {
  std::vector<Color> colors;
  Ref<Palette> next;
  int loads = 0;
  void OnLoad() override { ++loads; }
  static void Fields(auto&& field) { field(Names<&Palette::colors, &Palette::next>); }
};
const Registered<Palette> palette;

const Files weapons = {
    {"Assets/Bundles/Weapons/N/N_FPS.prefab", R"({"children": [{"name": "Barrel"}]})"},
    {"Assets/Bundles/Weapons/Look.asset", R"({"Palette": {"colors": [[1, 0, 0]], "next": "Weapons/Next"}})"},
    {"Assets/Bundles/Weapons/Next.asset", R"({"Palette": {"next": "Weapons/Look"}})"},
    {"Assets/Bundles/Weapons/Notes.txt", "sharp"},
};

TEST(Package, ServesItsAssetsInAnyCase) {
  TestScene scene;
  const std::shared_ptr<Package> package = Package::FromMemory(Zip(weapons));
  ASSERT_TRUE(package);
  EXPECT_EQ(package->Names()[0], weapons[0].first);
  const Ref<SceneObject> gun = package->Load<SceneObject>("assets/bundles/weapons/n/n_fps.PREFAB");
  ASSERT_TRUE(gun);
  EXPECT_EQ(gun->name, "N_FPS");
  EXPECT_EQ(package->Load<SceneObject>("Weapons/N/N_FPS"), gun);
  EXPECT_FALSE(package->Load<TextAsset>("Weapons/N/N_FPS"));
  EXPECT_EQ(package->LoadAll<Asset>().size(), 3u);

  const Ref<Palette> look = package->Load<Palette>("Weapons/Look");
  EXPECT_EQ(look->next->next, look);
  EXPECT_EQ(look->loads, 1);
  EXPECT_EQ(look->colors[0].g, 0);
  EXPECT_EQ(look->colors[0].a, 1);
  EXPECT_FALSE(Resources::Load<Palette>("Weapons/Look")) << "that is the built-in folder's";
  EXPECT_EQ(scene.Log(), "");

  package->Unload(true);
  EXPECT_FALSE(gun);
  EXPECT_FALSE(look);
  EXPECT_FALSE(package->Load<Palette>("Weapons/Look"));
}

TEST(Package, WhatWasLoadedMayOutliveIt) {
  TestScene scene;
  Ref<Palette> look = Package::FromMemory(Zip(weapons))->Load<Palette>("Weapons/Look");
  ASSERT_TRUE(look);
  EXPECT_EQ(look->name, "Look");

  Palette& copy = CopyAsset(*look);
  EXPECT_EQ(copy.name, "Look(Clone)");
  EXPECT_EQ(copy.colors.size(), 1u);
  EXPECT_EQ(copy.next, look->next);
  EXPECT_EQ(copy.loads, 1);
  copy.Destroy();
  look->Destroy();
  EXPECT_FALSE(look);
}

TEST(Package, WhatIsDamagedOrUnsafeIsRefused) {
  TestScene scene;
  const std::string whole = Zip(weapons);
  EXPECT_FALSE(Package::Open("none.zip"));
  EXPECT_FALSE(Package::FromMemory(whole.substr(0, whole.size() / 2)));
  EXPECT_FALSE(Package::FromMemory(Zip({{"Assets/Bundles/../../x.txt", "x"}})));
  EXPECT_EQ(scene.Log(),
            "Error: There is no package none.zip\n"
            "Error: Package: this is no whole package\n"
            "Error: Package: it has a file that leads out of it\n");
}

TEST(Package, AnyBytesAreSafe) {
  TestScene scene;
  const std::string whole = Zip(weapons);
  Random random(1);
  for (int round = 0; round < 3000; ++round) {
    std::string bytes = whole;
    for (int i = random.Below(8); i >= 0; --i) {
      bytes[static_cast<std::size_t>(random.Below(static_cast<int>(bytes.size())))] =
          static_cast<char>(random.Below(256));
    }
    if (random.Below(8) == 0) bytes.resize(static_cast<std::size_t>(random.Below(static_cast<int>(bytes.size()))));
    if (const std::shared_ptr<Package> package = Package::FromMemory(bytes)) {
      package->LoadAll<Asset>();
      package->LoadAll<SceneObject>();
      package->Unload(true);
    }
  }
}

TEST(PackageCache, KeepsOneWholeVersionOfEachAddress) {
  TestScene scene;
  const std::string first = Md5("first"), second = Md5("second");
  EXPECT_FALSE(PackageCache::Store("http://a/x.zip", first, "firsT"));
  EXPECT_FALSE(PackageCache::Find("http://a/x.zip", first));
  EXPECT_TRUE(PackageCache::Store("http://a/x.zip", first, "first"));
  ASSERT_TRUE(PackageCache::Find("http://a/x.zip", first));
  EXPECT_FALSE(PackageCache::Find("http://a/y.zip", first));
  EXPECT_TRUE(PackageCache::Store("http://a/x.zip", second, "second"));
  EXPECT_FALSE(PackageCache::Find("http://a/x.zip", first));
  const auto path = PackageCache::Find("http://a/x.zip", second);
  EXPECT_EQ(ReadFile(*path), "second");
  WriteFile(*path, "seconD");
  EXPECT_FALSE(PackageCache::Find("http://a/x.zip", second)) << "damaged on the disk";
}

}  // namespace
}  // namespace engine
