#include "content/make/MapStyle.h"

#include <algorithm>

namespace make {

namespace {

Area ReadArea(const Json& text, const Catalogue& catalogue) {
  const auto color = [&](const char* name, const char* usual) { return catalogue.ColorOf(text.value(name, usual)); };
  Area area{.floor = color("floor", "#CFCBBD"),
            .ledge = color("ledge", "#C9B88F"),
            .wall = color("wall", "#D9DCE0"),
            .band = color("band", "sand"),
            .shed = color("shed", "#B9BEC8"),
            .paint = color("paint", text.value("band", "sand").c_str()),
            .panels = text.value("panels", std::vector<std::string>())};
  const auto range = [&](const char* name, int& first, int& last) {
    if (!text.contains(name)) return;
    first = text[name].at(0);
    last = text[name].at(1);
  };
  range("rows", area.firstRow, area.lastRow);
  range("columns", area.firstColumn, area.lastColumn);
  return area;
}

}  // namespace

bool Area::Has(int row, int column) const {
  return row + 1 >= firstRow && row + 1 <= lastRow && column + 1 >= firstColumn && column + 1 <= lastColumn;
}

MapStyle::MapStyle(const Json& map, const Catalogue& catalogue) {
  for (const Json& area : map.value("areas", Json::array())) areas.push_back(ReadArea(area, catalogue));
  areas.push_back(ReadArea(Json::object(), catalogue));
  for (const Json& text : map.value("things", Json::array())) {
    Thing thing{.shape = text.at("shape"),
                .position = ToVec3(text.at("at")),
                .turn = text.value("turn", 0.f),
                .paint = catalogue.ColorOf(text.value("paint", "sand"))};
    things.push_back(thing);
    if (!text.value("pair", false)) continue;
    thing.position.x *= -1;
    thing.turn *= -1;
    things.push_back(thing);
  }
  if (map.contains("sun")) sun = {map["sun"].at(0).get<float>(), map["sun"].at(1).get<float>()};
  const auto readLight = [&](const char* name, engine::Color& light) {
    if (!map.contains(name)) return;
    const engine::Vec3 amounts = ToVec3(map[name]);
    light = {amounts.x, amounts.y, amounts.z};
  };
  readLight("sky", sky);
  readLight("ground", ground);
}

const Area& MapStyle::At(int row, int column) const {
  const auto area = std::ranges::find_if(areas, [&](const Area& one) { return one.Has(row, column); });
  return area == areas.end() ? areas.back() : *area;
}

}  // namespace make
