#include "game/data/sheets/Sheet.h"

#include <gtest/gtest.h>

#include "engine/testing/TestScene.h"
#include "game/data/players/PlayerContainer.h"

namespace game {
namespace {

TEST(Sheet, CellsMayHoldCommas) {
  TestScene scene;
  const auto sheet = Sheet::Parse("\"a\",\"b,c\",\"d\"\n\"2.5\",\"1,5\",\"x\"\n\"3.5\"\n\"0.4\",\"0.6\"");
  ASSERT_TRUE(sheet);
  EXPECT_EQ(sheet->RowCount(), 4);
  EXPECT_EQ(sheet->ColumnCount(), 3);
  EXPECT_EQ(sheet->Item(0, 1), "b,c");
  EXPECT_EQ(sheet->ParseFloat(1, 1), 1.5f);
  EXPECT_EQ(sheet->ParseInt(1, 0), 2);
  EXPECT_EQ(sheet->ParseInt(2, 0), 4);
  EXPECT_EQ(sheet->ParseInt(2, 2), 0);
  EXPECT_FALSE(sheet->ParseBool(3, 0));
  EXPECT_TRUE(sheet->ParseBool(3, 1));
  EXPECT_EQ(sheet->FindRowIndex("2.5"), 1);
  EXPECT_EQ(sheet->FindRowIndex("d"), -1);
  EXPECT_EQ(scene.Log(), "");
  EXPECT_EQ(sheet->ParseFloat(1, 2), 0);
  EXPECT_EQ(scene.Log(), "Error: Unable to parse: r:1  c:2 item: x\n");
  EXPECT_FALSE(Sheet::Parse("\"a\"\n\"b\",\"c\""));
}

TEST(Sheet, PresetsTakeWhatIsThere) {
  TestScene scene;
  PlayerContainer player;
  player.name = "Player";
  player.maxArmor = 5;
  const std::string rows = "\"\",\"\"\n\"run\",\"6\"\n\"\",\"\"\n\"\",\"\"\n\"hp\",\"99.6\"";
  player.TryRestoreFromSheet({std::string(Sheet::BalanceModel), true, rows});
  EXPECT_EQ(player.speedRun, 0);
  player.TryRestoreFromSheet({std::string(Sheet::CharacterSettings), true, rows});
  EXPECT_EQ(player.speedRun, 6);
  EXPECT_EQ(player.timeNoDamage, 0);
  EXPECT_EQ(player.maxHp, 100);
  EXPECT_EQ(player.maxArmor, 5);
  EXPECT_EQ(scene.Log(), "Warning: Unable to restore asset Player: exception: no cell (5, 1)\n");
}

}  // namespace
}  // namespace game
