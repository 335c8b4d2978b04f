#include "content/make/Gallery.h"

#include <algorithm>
#include <cstdio>

#include "content/make/Build.h"
#include "content/make/MapMesh.h"
#include "content/make/Motion.h"
#include "content/make/Picture.h"
#include "content/make/Shape.h"
#include "content/make/Tactics.h"

namespace make {

using engine::Color;
using engine::Vec3;

namespace {

constexpr Color Paper{0.78f, 0.8f, 0.83f, 1};

class Gallery {
 public:
  Gallery(const Sources& sources, const std::filesystem::path& into)
      : m_sources(sources), m_into(into), m_catalogue(sources, m_product) {}

  bool DrawAll() {
    DrawShapes("weapons", {.width = 480, .height = 240, .background = Paper}, 3);
    DrawShapes("props", {.width = 320, .height = 320, .background = Paper}, 3);
    DrawPeople();
    DrawTeams();
    DrawPoses();
    for (const auto& [path, source] : m_sources)
      if (source.EndsWith(".plan")) DrawMap(source);
    for (const std::string& fault : m_product.faults) std::fprintf(stderr, "content/%s\n", fault.c_str());
    return m_product.faults.empty();
  }

 private:
  void Save(const std::string& name, const Picture& picture) { WriteFile(m_into / (name + ".png"), picture.ToPng()); }

  Shape Load(const std::string& path) {
    const Source* source = m_catalogue.Find(path);
    return source ? BuildShape(ReadJson(*source, m_product), path, m_catalogue, m_product) : Shape{};
  }

  void DrawShapes(const std::string& folder, View view, int columns) {
    std::vector<const Source*> shapes;
    for (const auto& [path, source] : m_sources)
      if (source.IsBelow("shapes/" + folder + "/")) shapes.push_back(&source);
    const int rows = (int(shapes.size()) + columns - 1) / columns;
    Picture sheet(view.width * columns, view.height * rows, Paper);
    for (int i = 0; i < int(shapes.size()); i++) {
      const Json text = ReadJson(*shapes[std::size_t(i)], m_product);
      const Shape shape = Load(shapes[std::size_t(i)]->path);
      if (text.contains("view")) view.eye = ToVec3(text["view"]);
      sheet.Put(Draw({{.mesh = &shape.mesh}}, view), i % columns * view.width, i / columns * view.height);
      std::printf("%-16s %5zu triangles\n", std::string(shapes[std::size_t(i)]->Name()).c_str(),
                  shape.mesh.indices.size() / 3);
    }
    Save(folder, sheet);
  }

  // Everybody who can be put together from parts of the same number.
  std::vector<std::vector<Shape>> People() {
    std::vector<std::vector<Shape>> people;
    for (const std::string number : {"1", "2", "3"}) {
      std::vector<Shape>& parts = people.emplace_back();
      for (const char* part : {"Body", "Helmet", "Head"})
        if (const Look* helmet = m_catalogue.FindLook("Helmet" + number);
            part == std::string("Head") && helmet && helmet->substitutesHead)
          break;
        else if (const Shape shape = Load("shapes/people/" + (part + number) + ".shape"); !shape.mesh.indices.empty())
          parts.push_back(shape);
    }
    return people;
  }

  std::vector<Figure> Figures(const std::vector<Shape>& parts, int person, std::optional<Color> outline) {
    const Color skins[] = {m_catalogue.ColorOf("#E0B08E"), m_catalogue.ColorOf("#7A4A30"),
                           m_catalogue.ColorOf("#B98A5C")};
    std::vector<Figure> figures;
    for (const Shape& part : parts) figures.push_back({.mesh = &part.mesh, .paint = skins[person], .outline = outline});
    return figures;
  }

  void DrawPeople() {
    constexpr Vec3 Eyes[] = {{0.35f, 0.25f, 1}, {1, 0.25f, 0.1f}, {-0.3f, 0.25f, -1}, {-1, 0.25f, 0.4f}};
    constexpr int Width = 300, Height = 520;
    const auto people = People();
    Picture sheet(Width * 4, Height * int(people.size()), Paper);
    for (int person = 0; person < int(people.size()); person++) {
      for (int side = 0; side < 4; side++) {
        const View view{.width = Width,
                        .height = Height,
                        .eye = Eyes[side],
                        .background = Paper,
                        .ground = 0,
                        .metres = 2.2f,
                        .middle = Vec3(0, 0.9f, 0)};
        sheet.Put(Draw(Figures(people[std::size_t(person)], person, {}), view), side * Width, person * Height);
      }
    }
    Save("people", sheet);
  }

  // As small as they are across a map on a phone: friend, enemy, and how they look far away.
  void DrawTeams() {
    const auto people = People();
    const Color teams[] = {m_catalogue.ColorOf("blue"), m_catalogue.ColorOf("red")};
    Picture sheet(900, 130, Paper);
    int x = 0;
    for (const int height : {100, 50}) {
      for (const Color& team : teams) {
        for (int person = 0; person < int(people.size()); person++) {
          const View view{.width = height,
                          .height = height * 12 / 10,
                          .eye = {0.3f, 0.2f, person == 1 ? -1.f : 1.f},
                          .background = Paper,
                          .ground = 0,
                          .metres = 2.16f,
                          .middle = Vec3(0, 0.9f, 0)};
          sheet.Put(Draw(Figures(people[std::size_t(person)], person, team), view), x, 0);
          x += height;
        }
      }
    }
    Save("teams", sheet);
  }

  // Every pose once. Whoever fights holds a rifle.
  void DrawPoses() {
    constexpr int Size = 200, Columns = 9;
    const std::vector<Bone> skeleton = ReadSkeleton(m_catalogue);
    const Poses poses(m_catalogue);
    const std::vector<Shape> person = People()[0];
    const Shape rifle = Load("shapes/weapons/S1_Rifle.shape");
    const Json names = ReadJson(*m_catalogue.Find("motion/poses.json"), m_product);
    Picture sheet(Size * Columns, Size * ((int(names.size()) + Columns - 1) / Columns), Paper);
    bool isArmed = false;
    for (int i = 0; const auto& [name, turns] : names.items()) {
      isArmed |= name == "ready";
      const Pose pose = poses.Find(name);
      std::vector<Figure> figures = Figures(person, 0, {});
      for (Figure& figure : figures) figure.bones = BoneMatrices(skeleton, pose, *figure.mesh);
      if (isArmed) figures.push_back({.mesh = &rifle.mesh, .place = InRightHand(skeleton, pose)});
      const View view{.width = Size,
                      .height = Size,
                      .eye = {0.9f, 0.25f, 0.8f},
                      .background = Paper,
                      .ground = 0,
                      .metres = 2.2f,
                      .middle = Vec3(0, 0.95f, 0)};
      sheet.Put(Draw(figures, view), i % Columns * Size, i / Columns * Size);
      i++;
    }
    Save("poses", sheet);
  }

  static engine::Mat4 InRightHand(const std::vector<Bone>& skeleton, const Pose& pose) {
    const Vec3 hand = JointAt(skeleton, "HandR") + Vec3(0, -0.06f, 0.03f);
    const engine::Mat4 hold = glm::translate(engine::Mat4(1), hand) * glm::mat4_cast(engine::FromEuler({90, 0, 0}));
    return BoneMatrix(skeleton, pose, "HandR") * glm::translate(hold, Vec3(0, 0.09f, 0.05f));
  }

  void DrawMap(const Source& source) {
    const Json text = ReadJson(source, m_product);
    const Plan plan(text, source.path, m_product);
    const std::vector<MapPiece> pieces = BuildMapPieces(plan, MapStyle(text, m_catalogue), m_catalogue, m_product);
    std::vector<Figure> figures;
    for (const MapPiece& piece : pieces)
      for (const engine::MeshData* mesh : {&piece.mesh, &piece.shaded}) figures.push_back({.mesh = mesh});
    const std::vector<Shape> person = People()[0];
    for (const auto& [sign, marks] : plan.marks) {
      if (sign != 'R' && sign != 'B') continue;
      for (const Mark& mark : marks)
        for (Figure figure : Figures(person, 0, m_catalogue.ColorOf(sign == 'R' ? "red" : "blue"))) {
          figure.place = glm::translate(engine::Mat4(1), mark.position);
          figures.push_back(figure);
        }
    }
    const View view{
        .width = 1400, .height = 900, .eye = {0.15f, 1, -0.45f}, .background = Color{0.35f, 0.38f, 0.44f, 1}};
    Save("map_" + std::string(source.Name()), Draw(figures, view));
    if (!text.at("scene").get<std::string>().starts_with("BattleScene")) return;
    std::printf("%s\n", source.path.c_str());
    for (const std::string& line : DescribeTactics(plan, BuildHull(plan))) std::printf("  %s\n", line.c_str());
  }

  const Sources& m_sources;
  std::filesystem::path m_into;
  Product m_product;
  Catalogue m_catalogue;
};

}  // namespace

bool DrawGallery(const std::filesystem::path& folder, const std::filesystem::path& into) {
  const Sources sources = ReadSources(folder);
  return Gallery(sources, into).DrawAll();
}

}  // namespace make
