// pictures/textures.json: drawings that become textures and sprites.
#include <librsvg/rsvg.h>

#include <memory>

#include "content/make/Kinds.h"
#include "content/make/Picture.h"

namespace make {

namespace {

struct Release {
  void operator()(cairo_t* context) const { cairo_destroy(context); }
  void operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }
  void operator()(RsvgHandle* handle) const { g_object_unref(handle); }
};
template <class T> using Owned = std::unique_ptr<T, Release>;

std::string Hex(const engine::Color& color) {
  char text[8];
  std::snprintf(text, sizeof text, "#%02X%02X%02X", int(color.r * 255 + 0.5f), int(color.g * 255 + 0.5f),
                int(color.b * 255 + 0.5f));
  return text;
}

using Words = std::map<std::string, std::string>;

// Replaces "{n}" and other `words`; any other name is taken for a colour of the palette.
std::string FilledIn(std::string_view text, const Words& words, const Catalogue& catalogue) {
  std::string filled;
  while (true) {
    const std::size_t open = text.find('{'), close = text.find('}', open);
    filled += text.substr(0, open);
    if (close == text.npos) return filled;
    const std::string word(text.substr(open + 1, close - open - 1));
    text.remove_prefix(close + 1);
    if (const auto known = words.find(word); known != words.end())
      filled += FilledIn(known->second, words, catalogue);
    else if (const auto color = catalogue.FindColor(word))
      filled += Hex(*color);
    else
      throw std::invalid_argument("nothing is known of {" + word + "}");
  }
}

Picture Render(const std::string& svg, int width, int height) {
  GError* error = nullptr;
  const Owned<RsvgHandle> handle(
      rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(svg.data()), svg.size(), &error));
  if (!handle) {
    const std::string what = error->message;
    g_error_free(error);
    throw std::invalid_argument(what);
  }
  const Owned<cairo_surface_t> surface(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, width, height));
  const Owned<cairo_t> context(cairo_create(surface.get()));
  const RsvgRectangle whole{0, 0, double(width), double(height)};
  rsvg_handle_render_document(handle.get(), context.get(), &whole, nullptr);
  cairo_surface_flush(surface.get());

  Picture picture(width, height, {});
  const unsigned char* rows = cairo_image_surface_get_data(surface.get());
  const int stride = cairo_image_surface_get_stride(surface.get());
  for (int y = 0; y < height; y++) {
    for (int x = 0; x < width; x++) {
      const unsigned char* bgra = rows + y * stride + x * 4;  // multiplied by alpha
      const float alpha = std::max(float(bgra[3]), 1.f);
      picture.At(x, y) = {float(bgra[2]) / alpha, float(bgra[1]) / alpha, float(bgra[0]) / alpha, float(bgra[3]) / 255};
    }
  }
  return picture;
}

// How far the drawing's middle lies from the picture's, as a share of its size; 0.5: nothing is drawn.
float DistanceFromMiddle(Picture& picture, int width, int height) {
  engine::Vec2 low(2), high(0);
  for (int y = 0; y < height; y++) {
    for (int x = 0; x < width; x++) {
      if (picture.At(x, y).a < 0.2f) continue;
      const engine::Vec2 place((float(x) + 0.5f) / float(width), (float(y) + 0.5f) / float(height));
      low = glm::min(low, place);
      high = glm::max(high, place);
    }
  }
  const engine::Vec2 away = glm::abs(low + high - 1.f) / 2.f;
  return std::max(away.x, away.y);
}

struct Drawing {
  const Json* row;
  Words words;
};

// A row with "each" is drawn once for every weapon, ability or icon. Returns for each of them the words that replace
// names like "{sid}" in the drawing and in its path.
std::vector<Words> WordsFor(const std::string& each, const Catalogue& catalogue, Product& faults) {
  std::vector<Words> all;
  if (each == "weapons") {
    for (const Weapon& weapon : catalogue.weapons) all.push_back({{"sid", weapon.sid}, {"title", weapon.title}});
  } else if (each == "abilities") {
    for (const Json& ability : catalogue.abilities.at("active")) {
      const std::string id = ability.at("presetId");
      if (const Source* glyph = catalogue.Find("pictures/glyphs/" + id + ".svg"))
        all.push_back({{"id", id}, {"glyph", glyph->text}});
    }
  } else if (each == "icons") {
    const Json icons = catalogue.Read("pictures/icons.json", faults);
    for (const auto& [name, drawing] : icons.items()) all.push_back({{"name", name}, {"drawing", drawing}});
  } else {
    throw std::invalid_argument("nothing can be drawn for each of '" + each + "'");
  }
  return all;
}

std::vector<Drawing> DrawingsOf(const Json& row, const Catalogue& catalogue, Product& faults) {
  std::vector<Drawing> drawings;
  if (row.contains("each"))
    for (Words& words : WordsFor(row["each"], catalogue, faults)) drawings.push_back({&row, std::move(words)});
  else if (row.contains("n"))
    for (int n = row["n"].at(0); n <= row["n"].at(1); n++) drawings.push_back({&row, {{"n", std::to_string(n)}}});
  else
    drawings.push_back({&row, {}});
  return drawings;
}

void Make(const Drawing& drawing, const Catalogue& catalogue, Product& product) {
  const Json& row = *drawing.row;
  const Source* svg = catalogue.Find("pictures/" + row.at("from").get<std::string>());
  if (!svg) throw std::invalid_argument("pictures/" + row["from"].get<std::string>() + " is missing");
  const std::string path = FilledIn(row.at("to").get<std::string>(), drawing.words, catalogue);
  const int width = row.at("size").at(0), height = row["size"].at(1);
  Picture picture = Render(FilledIn(svg->text, drawing.words, catalogue), width, height);
  if (drawing.words.contains("drawing") && DistanceFromMiddle(picture, width, height) > 0.15f)
    product.Fault("pictures/icons.json: " + drawing.words.at("name"), "lies on one side: a part of it is missing");
  if (row.contains("package")) return product.Packed(row["package"].get<std::string>(), path + ".png", picture.ToPng());
  if (!row.contains("border")) return product.Resource(path + ".png", picture.ToPng());
  product.Resource(path + "_Texture.png", picture.ToPng());
  product.Asset(path, "Sprite", {{"texture", path + "_Texture"}, {"border", row["border"]}});
}

}  // namespace

void MakeTextures(const Source& source, const Catalogue& catalogue, Product& product) {
  const Json rows = ReadJson(source, product);
  std::vector<Drawing> drawings;
  for (const Json& row : rows)
    for (Drawing& drawing : DrawingsOf(row, catalogue, product)) drawings.push_back(std::move(drawing));
  std::vector<Product> products(drawings.size());
  InParallel(drawings.size(), [&](std::size_t i) {
    Guarded(source.path + ": " + drawings[i].row->value("from", ""), products[i],
            [&] { Make(drawings[i], catalogue, products[i]); });
  });
  for (Product& part : products) product.Add(std::move(part));
}

}  // namespace make
