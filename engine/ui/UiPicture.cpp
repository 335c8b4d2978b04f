#include "engine/ui/UiPicture.h"

#include <cmath>
#include <cstdio>
#include <map>
#include <memory>

#include "engine/assets/documents/DocumentBuilder.h"
#include "engine/assets/documents/TemplateMerge.h"
#include "engine/assets/files/AssetStore.h"
#include "engine/assets/files/BuiltInFiles.h"
#include "engine/core/Branch.h"
#include "engine/core/Engine.h"
#include "engine/core/Files.h"
#include "engine/render/Window.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Text.h"
#include "engine/ui/UiFile.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"

namespace engine {
namespace {

constexpr Vec2 Reference{1920, 1080};

template <class... Kinds> bool IsAny(const Tracked& object) { return (dynamic_cast<const Kinds*>(&object) || ...); }

// Whether the component draws or lays out. The others are left out, since they need the running game.
bool BelongsToPicture(const TypeInfo& type) {
  static std::map<const TypeInfo*, bool> known;
  const auto [entry, isNew] = known.try_emplace(&type, type.name == "LocalizeText");
  if (!isNew || entry->second || !type.make) return entry->second;
  const std::unique_ptr<Tracked> sample(type.make());
  entry->second = IsAny<UiRect, Canvas, CanvasGroup, Graphic, Mask, UiEffect, LayoutGroup, LayoutSize, FitContent,
                        UiUpkeep, ToggleGroup>(*sample);
  return entry->second;
}

void DropListeners(Json& fields, const TypeInfo& type) {
  for (const TypeInfo::Member& member : type.members) {
    if (member.type->kind == TypeInfo::Kind::Event) fields.erase(member.name);
  }
}

void Strip(Json& object, const std::string& path) {
  if (object.contains("template")) ExpandTemplate(object, path);
  Json kept = Json::object();
  for (auto& [name, fields] : object["components"].items()) {
    const TypeInfo* type = FindType(std::string_view(name).substr(0, name.find('#')));
    if (!type || !BelongsToPicture(*type)) continue;
    DropListeners(fields, *type);
    kept[name] = std::move(fields);
  }
  object["components"] = std::move(kept);
  if (!object.contains("children")) return;
  for (Json& child : object["children"]) Strip(child, path);
}

Ref<SceneObject> Show(const std::string& path, SceneObject& parent) {
  std::optional<Json> document = AssetStore::FindDocument(path);
  if (!document || !document->is_object()) return nullptr;
  Strip(*document, path);
  DocumentBuilder builder(path);
  SceneObject& screen = builder.Build(*document, path);
  builder.ResolveLinks();
  Branch::Enter(screen, parent);
  return screen;
}

// Thin lines around an element.
struct Outline : Graphic {
  void Build(UiMesh& mesh) const override {
    const Rect area = Area();
    const Vec2 high = area.min + area.size;
    constexpr float width = 2;
    for (const Rect& line :
         {Rect{area.min, {area.size.x, width}}, Rect{{area.min.x, high.y - width}, {area.size.x, width}},
          Rect{area.min, {width, area.size.y}}, Rect{{high.x - width, area.min.y}, {width, area.size.y}}}) {
      AddRect(mesh, line, {{0, 0}, {1, 1}}, ToRgba(color));
    }
  }
};

void AddBox(SceneObject& object, int fontSize) {
  SceneObject& box = SceneObject::Create("Box", object);
  box.Add<LayoutSize>().ignored = true;
  UiRect& rect = box.Add<UiRect>();
  rect.SetAnchors({0, 0}, {1, 1});
  rect.SetSizeDelta({0, 0});
  rect.SetAnchoredPosition({0, 0});
  SceneObject& name = SceneObject::Create("Name", box);
  name.Add<UiRect>().PlaceFromTopLeft(0, 4, 100);
  RectOf(name)->PlaceFromTopLeft(1, 2, 20);
  Text& label = name.Add<Text>();
  label.text = object.name;
  label.fontSize = fontSize;
  label.wrap = false;
  label.color = box.Add<Outline>().color = {1, 0.4f, 0.9f, 1};
}

void AddBoxes(SceneObject& object) {
  const std::vector<SceneObject*> children = object.Children();
  for (SceneObject* child : children) AddBoxes(*child);
  if (object.IsActive() && RectOf(object)) AddBox(object, 18);
}

SceneObject& AddCanvas() {
  SceneObject& canvas = SceneObject::Create("Picture");
  canvas.Add<CanvasScaler>().referenceResolution = Reference;
  canvas.Add<Canvas>();
  canvas.Add<Image>().color = {0.35f, 0.42f, 0.48f, 1};  // light and dark things show on it
  return canvas;
}

void Save(const std::filesystem::path& file) {
  Engine::Current().Step(1 / 60.0);
  Engine::Current().Step(1 / 60.0);
  WriteFile(file, Window::Picture());
}

int Print(const std::vector<UiProblem>& problems, const std::string& where) {
  for (const UiProblem& problem : problems) {
    std::printf("%s%s\n", where.c_str(), (problem.line ? problem.Text() : problem.file + ": " + problem.text).c_str());
  }
  return int(problems.size());
}

int DrawScreen(const std::string& path, const UiPictureSettings& settings) {
  int faults = Print(CheckUi(path + ".ui"), "");
  for (Vec2 screen : settings.screens) {
    Window::Resize(int(screen.x), int(screen.y));
    SceneObject& canvas = AddCanvas();
    const std::string size = std::to_string(int(screen.x)) + "x" + std::to_string(int(screen.y));
    if (const Ref<SceneObject> shown = Show(path, canvas)) {
      Engine::Current().Step(1 / 60.0);
      faults += Print(CheckLayout(*RectOf(canvas)), path + " at " + size + ": ");
      if (settings.boxes) AddBoxes(*shown);
      if (settings.saves) Save(settings.folder / (path + "-" + size + ".png"));
    }
    canvas.DestroyNow();
  }
  return faults;
}

// Draws all screens side by side on one sheet.
void DrawSheet(const std::vector<std::string>& paths, const UiPictureSettings& settings) {
  Window::Resize(1920, 1080);
  SceneObject& canvas = AddCanvas();
  const int columns = int(std::ceil(std::sqrt(float(paths.size()))));
  for (int i = 0; i < int(paths.size()); ++i) {
    SceneObject& cell = SceneObject::Create(paths[std::size_t(i)], canvas);
    UiRect& rect = cell.Add<UiRect>();
    rect.SetAnchors({0, 1}, {0, 1});
    rect.SetPivot({0, 1});
    rect.SetSizeDelta(Reference);
    cell.Add<Mask>();
    cell.SetLocalScale(Vec3(0.98f / float(columns)));
    rect.SetAnchoredPosition(Vec2(i % columns, -(i / columns)) * Reference / float(columns));
    Show(paths[std::size_t(i)], cell);
    AddBox(cell, 12 * columns);
  }
  Save(settings.folder / "all.png");
  canvas.DestroyNow();
}

}  // namespace

int DrawUiPictures(std::string_view name, const UiPictureSettings& settings) {
  const bool isAll = name == "all";
  const std::string wanted = "/" + std::string(isAll ? "" : name) + ".ui";
  std::vector<std::string> paths;
  for (const std::string& file : BuiltInFiles().FilesBelow("")) {
    const bool isMeant = isAll ? file.ends_with(".ui") && !file.starts_with(UiPieces) : ("/" + file).ends_with(wanted);
    if (isMeant) paths.push_back(file.substr(0, file.size() - 3));
  }
  if (paths.empty()) paths.emplace_back(name);  // DrawScreen reports that there is no such file
  int faults = 0;
  for (const std::string& path : paths) faults += DrawScreen(path, settings);
  if (isAll && settings.saves) DrawSheet(paths, settings);
  return faults;
}

}  // namespace engine
