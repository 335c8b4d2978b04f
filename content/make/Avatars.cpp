// pictures/avatars.json: portraits of people in what they wear.
#include <algorithm>

#include "content/make/Kinds.h"
#include "content/make/Picture.h"
#include "content/make/Shape.h"

namespace make {

namespace {

constexpr int Size = 192;

// As on the game's panels, the upper left corner becomes round, and the lower right one is cut off straight.
void CutCorners(Picture& picture) {
  constexpr float Corner = Size * 0.22f;
  for (int y = 0; y < Size; y++) {
    for (int x = 0; x < Size; x++) {
      const engine::Vec2 fromRound = glm::max(Corner - engine::Vec2(x, y), 0.f);
      const float inside = std::min(Corner - glm::length(fromRound), float(2 * Size - x - y) - Corner);
      picture.At(x, y).a *= std::clamp(inside, 0.f, 1.f);
    }
  }
}

Picture DrawAvatar(const Json& row, const Catalogue& catalogue, Product& faults) {
  std::vector<Shape> shapes;
  engine::Color skin;
  for (const std::string name : row.at("wears")) {
    const Look* look = catalogue.FindLook(name);
    if (!look) throw std::invalid_argument("there is no " + name);
    if (look->part == "Head") skin = look->skin;
    shapes.push_back(
        BuildShape("shapes/people/" + name + ".shape", catalogue, faults, {.woman = row.value("woman", false)}));
  }
  std::vector<Figure> figures;
  for (const Shape& shape : shapes) figures.push_back({.mesh = &shape.mesh, .paint = skin});
  Picture picture = Draw(figures, {.width = Size,
                                   .height = Size,
                                   .eye = {0.45f, 0.12f, 1},
                                   .background = catalogue.ColorOf(row.at("ground").get<std::string>()),
                                   .metres = 0.5f,
                                   .middle = engine::Vec3(0, 1.62f, 0)});
  // The head must stand free: the middle of the picture's left edge shows only the background.
  const engine::Color ground = picture.At(0, 0);
  if (picture.At(0, Size / 2) != ground || picture.At(Size / 2, Size / 2) == ground)
    throw std::invalid_argument("the head isn't in the middle of the picture");
  CutCorners(picture);
  return picture;
}

}  // namespace

void MakeAvatars(const Source& source, const Catalogue& catalogue, Product& product) {
  for (int number = 0; const Json& row : ReadJson(source, product))
    product.Resource("Icons/Avatars/Avatar" + std::to_string(number++) + ".png",
                     DrawAvatar(row, catalogue, product).ToPng());
}

}  // namespace make
