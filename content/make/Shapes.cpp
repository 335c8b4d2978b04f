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

void AddPicture(const std::string& path, const Shape& shape, View view, Product& product) {
  view.eye = shape.view.value_or(view.eye);
  product.Resource(path + ".png", Draw({{.mesh = &shape.mesh}}, view).ToPng());
}

// A weapon's sounds, as heard from one's own hands and from those of others.
Json SoundsOf(const Weapon& weapon) {
  Json sounds{{"_type", "Weapons"},
              {"_busName", "SFX"},
              {"_audioGroups", {{{"_name", "Fire"}, {"_audioGroupName", weapon.sound}}}}};
  for (const char* sound : {"Unload", "Reload"})
    if (!weapon.IsMelee()) sounds["_audioGroups"].push_back({{"_name", sound}, {"_audioGroupName", sound}});
  return {{"_audioGroupsCollection", Json::array({std::move(sounds)})}};
}

// The components of a first-person weapon that differ from weapon to weapon.
Json GunParts(const Weapon& weapon) {
  if (weapon.IsMelee())
    return {{weapon.gun,
             {{"preset1", "Weapons/" + weapon.sid + "/" + weapon.sid}, {"particles", "template:Effects/HitEnemy"}}}};
  const std::string hands = "Motion/Hands/" + weapon.sid;
  Json parts{
      {weapon.gun, {{"info", weapon.model}, {"animInfo", Json::array({{"HumanMale", hands}, {"HumanFemale", hands}})}}},
      {"Animator", {{"controller", "Motion/Guns/" + weapon.sid}}}};
  parts.merge_patch(weapon.components);
  return parts;
}

constexpr std::string_view Stock = "stock";  // left out in first person: it is at the shoulder, out of view

std::string PartMesh(const Weapon& weapon, const std::string& part) {
  return "Shapes/Weapons/" + weapon.sid + "_" + (part.empty() ? "Frame" : part);
}

// A part of a gun that moves. It turns about the shape's point of the same name.
Json MovingPart(const Weapon& weapon, const Shape& shape, const std::string& part, bool isOwn) {
  const Json mesh{{"MeshRenderer", {{"mesh", PartMesh(weapon, part)}}}};
  Json object{{"name", part + "Part"},
              {"template", isOwn ? "Weapons/Parts/Moving" : "Weapons/Parts/MovingTPS"},
              {"position", ToList(PointOf(shape.points, part))},
              {"components", mesh}};
  if (!isOwn) return object;
  if (part == weapon.glows)
    object["children"] = {{{"name", "Glow"}, {"template", "Weapons/Parts/Glow"}, {"components", mesh}}};
  if (part == weapon.drum) object["children"] = {{{"name", "Drum"}, {"template", "Weapons/Parts/Drum"}}};
  return object;
}

// The common template of this kind with the weapon's mesh and points. In first person some of its parts move, and in
// others' hands those of a few guns.
Json WeaponTemplate(const Weapon& weapon, const std::string& kind, const Shape& shape) {
  const bool isOwn = kind == "FPS", moves = isOwn || (kind == "TPS" && !weapon.others.empty());
  const bool isWhole = !moves || shape.moving.empty();
  const std::string mesh = isWhole ? "Shapes/Weapons/" + weapon.sid : PartMesh(weapon, "");
  Json children = Json::array();
  for (const auto& [name, place] : shape.points) {
    Json& point = children.emplace_back(Json{{"name", name}, {"position", ToList(place)}});
    if (name == "meter" && kind == "FPS") point["template"] = "Weapons/Parts/Meter";
    if (name != "muzzle" || weapon.IsMelee() || kind == "SHP") continue;
    point["children"] = {
        {{"name", "Fire"}, {"template", "Weapons/Parts/" + weapon.fire + (kind == "FPS" ? "First" : "")}}};
  }
  if (!isWhole)
    for (const std::string& part : shape.moving)
      if (part != Stock) children.push_back(MovingPart(weapon, shape, part, isOwn));
  Json model{
      {"name", "Model"}, {"components", {{"MeshRenderer", {{"mesh", mesh}}}}}, {"children", std::move(children)}};
  if (kind != "SHP") model["position"] = ToList(-PointOf(shape.points, "grip"));  // the grip lies in the hand
  Json object{{"name", weapon.sid + "_" + kind},
              {"template", "Weapons/Parts/" + kind + (weapon.IsMelee() && kind == "TPS" ? "_Melee" : "")},
              {"children", {std::move(model)}}};
  if (kind == "FPS") object["components"] = GunParts(weapon);
  if (kind == "TPS" && !weapon.IsMelee()) {
    const std::string body = "Motion/Body/" + weapon.sid;
    object["components"]["EmptyWeaponController"] = {
        {"animInfo", Json::array({{"HumanMale", body}, {"HumanFemale", body}})}};
    object["components"].merge_patch(weapon.others);
  }
  if (kind != "SHP") {
    object["components"]["SoundController"] = SoundsOf(weapon);
  } else if (!weapon.IsMelee()) {
    const std::string shown = "Motion/Preview/" + weapon.sid;
    object["components"]["ShopWepaonController"] = {
        {"animInfo", Json::array({{"HumanMale", shown}, {"HumanFemale", shown}})}};
  }
  return object;
}

void MakeWeapon(const Source& source, const Catalogue& catalogue, Product& product) {
  const Weapon* weapon = catalogue.FindWeapon(source.Name());
  if (!weapon) return product.Fault(source.path, "catalogue/weapons.json has no weapon of this name");
  const Shape shape = BuildShape(source.path, catalogue, product);
  const std::string name(source.Name());
  product.Resource("Shapes/Weapons/" + name + ".mesh", shape.mesh.ToBytes());
  const auto addPart = [&](const std::string& part) {
    Shape piece = BuildShape(source.path, catalogue, product, {.moving = part});
    for (engine::Vertex& vertex : piece.mesh.vertices) vertex.position -= PointOf(shape.points, part);
    piece.mesh.FitBounds();
    product.Resource(PartMesh(*weapon, part) + ".mesh", piece.mesh.ToBytes());
  };
  if (!shape.moving.empty()) addPart("");
  for (const std::string& part : shape.moving)
    if (part != Stock) addPart(part);
  for (const char* kind : {"FPS", "TPS", "SHP"})
    product.Packed("weapons", "Weapons/" + name + "/" + name + "_" + kind + ".prefab",
                   WriteJson(WeaponTemplate(*weapon, kind, shape)));
  AddPicture("Icons/Weapons/" + name, shape, {.width = 512, .height = 256}, product);
}

// A helmet's hanging parts swing on bones of their own, from the skull: their weight is 12 cm below.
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
                                    {"SphereCollider", {{"center", {0, -0.12, 0}}, {"radius", 0.03}}},
                                    {"Joint", {{"to", "Skull"}}}}}});
  }
  object["components"] = {
      {"HelmetModelBehaviour", {{"_helmetModel", {{"_additionalBones", std::move(names)}, {"_headBone", "Skull"}}}}}};
}

// A part of people's looks, a little smaller for women.
void MakeLook(const Source& source, const Catalogue& catalogue, Product& product) {
  const Look* look = catalogue.FindLook(source.Name());
  if (!look) return product.Fault(source.path, "catalogue/looks.json has no look with this shape");
  const auto build = [&](const ShapeWish& wish) { return BuildShape(source.path, catalogue, product, wish); };
  for (const bool female : {false, true}) {
    const std::string sid = look->Sid(female), mesh = "Shapes/People/" + sid;
    const float scale = female ? WomensScale : 1;
    const Shape shape = build({.scale = scale, .woman = female});
    product.Resource(mesh + ".mesh", shape.mesh.ToBytes());
    product.Resource(mesh + "_Far.mesh",
                     build({.detail = Detail::Coarse, .scale = scale, .woman = female}).mesh.ToBytes());
    const auto level = [&](const std::string& name, const std::string& path) {
      return Json{{"name", name},
                  {"components",
                   {{"SkinnedMeshRenderer", Renderer(path, "Materials/Person")},
                    {"RendererManager", {{"m_RendererGroup", "ThirdPersone"}}},
                    {"UniqueShadowsComponent", Json::object()}}}};
    };
    Json object{{"name", sid}, {"children", {level(sid + "_Near", mesh), level(sid + "_Far", mesh + "_Far")}}};
    AddHanging(shape.hanging, object);
    product.Resource("People/Parts/" + sid + ".prefab", WriteJson(object));
    AddPicture(look->Icon(female), build({.woman = female}), {.width = 256, .height = 256}, product);
    if (look->part != "Body") continue;
    product.Resource("Shapes/People/" + sid + "_Arms.mesh",
                     build({.scale = scale, .woman = female, .onlyArms = true}).mesh.ToBytes());
    product.Resource("People/Arms/" + sid + ".prefab",
                     WriteJson({{"name", sid},
                                {"children",
                                 {{{"name", sid + "_Arms"},
                                   {"layer", "Personal"},
                                   {"components",
                                    {{"SkinnedMeshRenderer", Renderer(mesh + "_Arms", "Materials/PersonFirst")},
                                     {"RendererManager", {{"m_RendererGroup", "FirstPersone"}}}}}}}}}));
  }
}

}  // namespace

void MakeShape(const Source& source, const Catalogue& catalogue, Product& product) {
  if (source.Folder() == "weapons") return MakeWeapon(source, catalogue, product);
  if (source.Folder() == "people") return MakeLook(source, catalogue, product);
  product.Resource("Shapes/Props/" + std::string(source.Name()) + ".mesh",
                   BuildShape(source.path, catalogue, product).mesh.ToBytes());
}

}  // namespace make
