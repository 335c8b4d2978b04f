#include "game/arsenal/grid/WeaponGridBuilder.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Device.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/Widgets.h"
#include "game/foundation/GameObjectExtensions.h"
#include "game/foundation/tools/Format.h"
#include "game/gui/widgets/Lines.h"
#include "game/meta/IGameModel.h"
#include "game/meta/weapons/IWeaponUpgrades.h"

namespace game {
namespace {

UiRect& CreateRect(std::string name, SceneObject& parent) {
  SceneObject& object = SceneObject::Create(std::move(name), parent);
  object.layer = parent.layer;
  UiRect& rect = object.Add<UiRect>();
  return rect;
}

}  // namespace

void GridsCellController::Init(std::string name, Vec2 size) {
  Object().name = std::move(name);
  RectOf(Object())->SetSize(size);
}

UpgradeElement& GridsCellController::CreateContent() {
  m_content = SceneObject::Copy(*m_contentPrefab, {.parent = Object()}).Find<UpgradeElement>();
  const Ref<CanvasGroup> group = Object().Find<CanvasGroup>();
  group->SetAlpha(1);
  group->blocksTouches = true;
  return *m_content;
}

void WeaponGridBuilder::BuildGrid(const Settings& settings) {
  Clear();
  int rows = 0, columns = 0;
  for (const Ref<WeaponProgress>& entry : Upgrades().WeaponProgress()) {
    if (!entry->CanOpenNewWeapon()) continue;
    columns = std::max(columns, entry->Config().position);
    rows = std::max(rows, entry->Config().position_y);
  }
  AddStripes(columns);
  AddRows(rows, columns);
  FillCells(settings);
  Canvas::LayoutNow();
  Connect();
}

void WeaponGridBuilder::Clear() {
  for (const Ref<SceneObject>& row : m_rows) row->DestroyNow();
  GameObjectExtensions::ClearChilds(m_bgRoot->Object(), /*destroyImmediate=*/true);
  GameObjectExtensions::ClearChilds(*m_connectionsTransform, /*destroyImmediate=*/true);
  m_rows.clear(), m_grid.clear(), m_cells.clear(), m_backgrounds.clear();
  m_firstFocusedNode = nullptr;
}

void WeaponGridBuilder::AddRows(int rows, int columns) {
  const Vec2 size{static_cast<float>(columns) * (m_cellSize.x + m_spacing) - m_spacing, m_cellSize.y};
  for (int row = 0; row < rows; ++row) {
    UiRect& rect = CreateRect(Format("Row_{0}", row + 1), *m_content);
    rect.SetSize(size);
    rect.Object().Add<Row>().spacing = m_spacing;
    m_rows.push_back(rect.Object());
    auto& cells = m_grid.emplace_back();
    for (int column = 0; column < columns; ++column) {
      cells.push_back(SceneObject::Copy(*m_cellPrefab, {.parent = rect.Object()}).Find<GridsCellController>());
      cells.back()->Init(Format("Cell_{0}", column), m_cellSize);
    }
  }
}

// --- Stripes behind the columns

void WeaponGridBuilder::AddStripes(int columns) {
  const float width = m_cellSize.x + m_spacing * m_columnBgSizeMultipler, excess = m_cellSize.x - width;
  m_bgRoot->childAlignment = Align::Left;
  m_bgRoot->padding.left = m_startOffset;
  m_bgRoot->spacing = m_spacing + excess;
  const float before = std::round(excess * 0.5f + static_cast<float>(m_vLayout->padding.left));
  AddStripe("Bg_Padding_Left", m_legaueColors.front(), before - static_cast<float>(m_startOffset));
  for (int column = 0; column < columns; ++column) {
    const bool isLast = column == columns - 1;
    m_backgrounds.emplace_back(AddStripe(Format("Bg_{0}", column + 1), ColorOfColumn(static_cast<std::size_t>(column)),
                                         isLast ? 2 * width : width));
  }
}

UiRect& WeaponGridBuilder::AddStripe(std::string name, Color color, float width) {
  UiRect& stripe = CreateRect(std::move(name), m_bgRoot->Object());
  stripe.SetSize({width, 2.0f * static_cast<float>(Device::Current().screenHeight)});
  Image& image = stripe.Object().Add<Image>();
  image.color = color;
  image.touchable = false;

  UiRect& separator = CreateRect("separator", stripe.Object());
  separator.SetAnchors({1, 0}, {1, 1});
  separator.SetSizeDelta({m_separatorWidth, 0});
  separator.SetAnchoredPosition({0, 0});
  Image& line = separator.Object().Add<Image>();
  line.sprite = m_separatorSprite;
  line.color = m_separatorColor;
  line.touchable = false;
  return stripe;
}

Color WeaponGridBuilder::ColorOfColumn(std::size_t column) const {
  const auto& tiers = Model().GameConfig().tiers;
  if (column >= tiers.size()) return m_legaueColors.back();
  const auto division = static_cast<std::size_t>(tiers[column].battle_bucket - 1);
  return division < m_legaueColors.size() ? m_legaueColors[division] : Color{0, 0, 0, 0};
}

std::vector<float> WeaponGridBuilder::ColumnEdges() const {
  std::vector<float> edges;
  for (const Ref<UiRect>& stripe : m_backgrounds) {
    edges.push_back(stripe->AnchoredPosition().x - stripe->Pivot().x * stripe->Size().x);
  }
  return edges;
}

// The stripes scroll sideways only.
void WeaponGridBuilder::OnLateFrame() {
  SceneObject& stripes = m_bgRoot->Object();
  const Vec3 position = stripes.Position();
  const float middle = stripes.Root().Position().y;
  if (position.y != middle) stripes.SetPosition({position.x, middle, position.z});
}

// --- Weapons

void WeaponGridBuilder::FillCells(const Settings& settings) {
  for (WeaponProgressNode* node : Upgrades().Tree().WeaponNodes()) {
    const WeaponProgress& weapon = node->WeaponProgressData();
    const int row = weapon.Config().position_y - 1, column = weapon.Config().position - 1;
    if (row < 0 || column < 0) continue;
    const Ref<GridsCellController> cell = m_grid[static_cast<std::size_t>(row)][static_cast<std::size_t>(column)];
    if (cell->Content()) continue;
    UpgradeElement& element = cell->CreateContent();
    element.Init(*node, {.toggleGroup = m_toggleGroup,
                         .row = row,
                         .column = column,
                         .editingSlot = settings.editingSlot,
                         .pressed = settings.pressed,
                         .shouldBeActive = settings.playerLevel >= weapon.Config().tier});
    element.SetTierViewVisible(false);
    m_cells[weapon.WeaponId()] = cell;
    if (weapon.WeaponId() != settings.defaultWeaponId) continue;
    element.Select();
    m_firstFocusedNode = element;
  }
}

void WeaponGridBuilder::Connect() {
  for (const auto& [weaponId, cell] : m_cells) {
    for (const WeaponProgressNode* next : cell->Content()->Node()->ChildWeapons()) {
      const auto found = m_cells.find(next->WeaponProgressData().WeaponId());
      if (found != m_cells.end()) AddLine(cell->OutPoint(), found->second->InPoint());
    }
  }
}

// A line to another row goes up or down in the gap between two columns: elsewhere it would cross cards.
void WeaponGridBuilder::AddLine(Vec3 from, Vec3 to) {
  const Ref<UISpline> line = SceneObject::Copy(*m_uiLinePrefab, {.parent = m_connectionsTransform}).Find<UISpline>();
  const auto push = [&](Vec2 position, Vec2 backward, Vec2 forward) {
    line->Push({.position = position, .forward = forward, .backward = backward, .width = 4});
  };
  const Vec2 start(line->Object().ToLocal(from)), end(line->Object().ToLocal(to)), turn(start.x, end.y), none(0);
  const float radius = m_spacing / 2;
  const Vec2 ahead(radius, 0), aside(0, std::copysign(radius, end.y - start.y));
  push(start, none, ahead);
  if (std::abs(end.y - start.y) > m_spacing) {
    push(start + ahead + aside, -aside, none);
    push(turn + ahead - aside, none, aside);
    push(turn + 2.0f * ahead, -ahead, none);
  }
  push(end, none, none);
}

bool WeaponGridBuilder::IsOutdated() const {
  return std::ranges::any_of(m_cells, [](const auto& cell) { return !cell.second->Content()->Node(); });
}

void WeaponGridBuilder::UpdateNodes(int playerLevel) {
  for (const auto& [weaponId, cell] : m_cells) {
    UpgradeElement& element = *cell->Content();
    element.UpdateView(playerLevel >= element.Progress().Config().tier);
  }
}

static const Registered<GridsCellController> cell;
static const Registered<WeaponGridBuilder> builder;

}  // namespace game
