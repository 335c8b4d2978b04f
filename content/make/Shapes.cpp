// .shape: a mesh for each level of detail, the templates that show it, and a picture.
#include "content/make/Kinds.h"
#include "content/make/Picture.h"
#include "content/make/Shape.h"

namespace make {

using engine::Vec3;

namespace {

constexpr float WomensScale = 0.95f;

Json Renderer(const std::string& mesh, const std::string& material) {
  return {{"mesh", mesh}, {"materials", {material}}};
}

void AddPicture(const std::string& path, const Shape& shape, const Json& text, const View& size, Product& product) {
  View view = size;
  if (text.contains("view")) view.eye = ToVec3(text["view"]);
  product.Resource(path + ".png", Draw({{.mesh = &shape.mesh}}, view).ToPng());
}

// What a first-person gun refers to.
Json GunParts(const Weapon& weapon) {
  const std::string preset = "Weapons/" + weapon.sid + "/" + weapon.sid;
  if (weapon.IsMelee()) return {{weapon.gun, {{"preset1", preset}}}};
  Json info{
      {"preset1", preset},         {"tracerPoint", "Model/muzzle"},        {"_projectilePoint", "Model/muzzle"},
      {"aimPivot", "Model/sight"}, {"particlesFire", "Model/muzzle/Fire"}, {"particlesShell", "Model/shell/Shells"}};
  info.update(weapon.model);
  const std::string hands = "Motion/Hands/" + weapon.hands;
  Json sounds{{"_type", "Weapons"},
              {"_busName", "SFX"},
              {"_audioGroups", Json::array({{{"_name", "Fire"}, {"_audioGroupName", weapon.sound}}})}};
  return {{weapon.gun,
           {{"info", std::move(info)}, {"animInfo", Json::array({{"HumanMale", hands}, {"HumanFemale", hands}})}}},
          {"SoundController", {{"_audioGroupsCollection", Json::array({std::move(sounds)})}}}};
}

// The common template of this kind with the weapon's mesh and points.
Json WeaponTemplate(const Weapon& weapon, const std::string& kind, const Shape& shape) {
  Json points = Json::array();
  for (const auto& [name, place] : shape.points) points.push_back({{"name", name}, {"position", ToList(place)}});
  Json model{{"name", "Model"},
             {"components", {{"MeshRenderer", {{"mesh", "Shapes/Weapons/" + weapon.sid}}}}},
             {"children", std::move(points)}};
  if (kind != "SHP") model["position"] = ToList(-shape.points.at("grip"));  // it lies in the hand
  Json object{{"name", weapon.sid + "_" + kind},
              {"template", "Weapons/Parts/" + kind + (weapon.IsMelee() && kind == "TPS" ? "_Melee" : "")},
              {"children", {std::move(model)}}};
  if (kind == "FPS") object["components"] = GunParts(weapon);
  return object;
}

void MakeWeapon(const Source& source, const Json& text, const Catalogue& catalogue, Product& product) {
  const Weapon* weapon = catalogue.FindWeapon(source.Name());
  if (!weapon) return product.Fault(source.path, "catalogue/weapons.json has no weapon of this name");
  const Shape shape = BuildShape(text, source.path, catalogue, product);
  const std::string name(source.Name());
  product.Resource("Shapes/Weapons/" + name + ".mesh", shape.mesh.ToBytes());
  for (const char* kind : {"FPS", "TPS", "SHP"})
    product.Packed("weapons", "Weapons/" + name + "/" + name + "_" + kind + ".prefab",
                   WriteJson(WeaponTemplate(*weapon, kind, shape)));
  AddPicture("Icons/Weapons/" + name, shape, text, {.width = 512, .height = 256}, product);
}

// A helmet's own bones swing from its skull.
void AddHanging(const std::vector<Bone>& bones, Json& object) {
  if (bones.empty()) return;
  Json names = Json::array();
  object["children"].push_back({{"name", "Skull"}, {"components", {{"Body", {{"kinematic", true}}}}}});
  for (const Bone& bone : bones) {
    names.push_back(bone.name);
    object["children"].push_back({{"name", bone.name},
                                  {"layer", "Effects"},
                                  {"position", ToList(bone.position)},
                                  {"components",
                                   {{"Body", {{"mass", 0.1}, {"kinematic", true}}},
                                    {"SphereCollider", {{"radius", 0.03}}},
                                    {"Joint", {{"to", "Skull"}}}}}});
  }
  object["components"] = {
      {"HelmetModelBehaviour", {{"_helmetModel", {{"_additionalBones", std::move(names)}, {"_headBone", "Skull"}}}}}};
}

// A part of people's looks: for both sexes the same, a little smaller for women.
void MakeLook(const Source& source, const Json& text, const Catalogue& catalogue, Product& product) {
  const Look* look = catalogue.FindLook(source.Name());
  if (!look) return product.Fault(source.path, "catalogue/looks.json has no look with this shape");
  const auto build = [&](const ShapeWish& wish) { return BuildShape(text, source.path, catalogue, product, wish); };
  for (const bool female : {false, true}) {
    const std::string sid = look->Sid(female), mesh = "Shapes/People/" + sid;
    const float scale = female ? WomensScale : 1;
    const Shape shape = build({.scale = scale});
    product.Resource(mesh + ".mesh", shape.mesh.ToBytes());
    product.Resource(mesh + "_Far.mesh", build({.detail = Detail::Coarse, .scale = scale}).mesh.ToBytes());
    const auto level = [&](const std::string& name, const std::string& path) {
      return Json{{"name", name},
                  {"components",
                   {{"SkinnedMeshRenderer", Renderer(path, "Materials/Person")},
                    {"RendererManager", {{"m_RendererGroup", "ThirdPersone"}}}}}};
    };
    Json object{{"name", sid}, {"children", {level(sid + "_Near", mesh), level(sid + "_Far", mesh + "_Far")}}};
    AddHanging(shape.hanging, object);
    product.Resource("People/Parts/" + sid + ".prefab", WriteJson(object));
    if (look->part != "Body") continue;
    product.Resource("Shapes/People/" + sid + "_Arms.mesh", build({.scale = scale, .onlyArms = true}).mesh.ToBytes());
    product.Resource("People/Arms/" + sid + ".prefab",
                     WriteJson({{"name", sid},
                                {"children",
                                 {{{"name", sid + "_Arms"},
                                   {"components",
                                    {{"SkinnedMeshRenderer", Renderer(mesh + "_Arms", "Materials/PersonFirst")},
                                     {"RendererManager", {{"m_RendererGroup", "FirstPersone"}}}}}}}}}));
  }
  AddPicture("Icons/Looks/" + std::string(source.Name()), build({}), text, {.width = 256, .height = 256}, product);
}

void MakeProp(const Source& source, const Json& text, const Catalogue& catalogue, Product& product) {
  const Shape shape = BuildShape(text, source.path, catalogue, product);
  const std::string path = "Shapes/Props/" + std::string(source.Name());
  product.Resource(path + ".mesh", shape.mesh.ToBytes());
}

}  // namespace

void MakeShape(const Source& source, const Catalogue& catalogue, Product& product) {
  const Json text = ReadJson(source, product);
  if (text.is_null()) return;
  if (source.Folder() == "weapons") return MakeWeapon(source, text, catalogue, product);
  if (source.Folder() == "people") return MakeLook(source, text, catalogue, product);
  MakeProp(source, text, catalogue, product);
}

}  // namespace make
