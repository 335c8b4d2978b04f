#pragma once
#include <functional>
#include <vector>

#include "engine/assets/Record.h"
#include "engine/core/Scene.h"
#include "game/foundation/Game.h"

namespace engine {
class ScrollView;
class UiRect;
}  // namespace engine

namespace game {

// Beside a ScrollView: a list of any length. Only the rows that one sees exist; as it scrolls they show other entries.
class CarouselVerticalScroller : public Component {
 public:
  using ShowEntry = std::function<void(SceneObject& row, int index)>;

  void Init(int count, ShowEntry showEntry);  // begins at the top
  void SetCount(int count);                   // stays where it is, and shows all anew

  void OnLateFrame() override;

  static void Fields(auto&& field) {
    using T = CarouselVerticalScroller;
    field(Names<&T::m_row, &T::m_spacing>);
  }

 private:
  struct Row {
    Ref<SceneObject> object;
    int index = -1;
  };
  engine::ScrollView& Scroll() const;
  float Step() const;  // from one row to the next
  void MakeRows(int count);
  void Show(Row& row, int index);

  Ref<engine::UiRect> m_row;  // to copy into the content; all are as tall
  float m_spacing = 12;
  int m_count = 0;
  ShowEntry m_showEntry;
  std::vector<Row> m_rows;  // entry i is shown by row i modulo their number
};

}  // namespace game
