/*
 * Draws the editor previews of extra cell records and checks the sprites they produce. Each
 * preview goes to a new object, whose sprite renderers are then compared by number, sprite, colour
 * or position.
 */
#include "board/items/MetaManager.h"
#include "board/level/BoardCellMeta.h"
#include "board/level/CellExtras.h"
#include "engine/draw/SpriteRenderer.h"
#include "support/BoardTest.h"

namespace {

class CellExtraPreviewsTest : public BoardTest {
 protected:
  // A new object for every call keeps the sprites of an earlier preview out of the result.
  static std::vector<Engine::SpriteRenderer*> Preview(const CellExtraBase& record) {
    Object& cell = Object::New("cell");
    record.UpdateVisualForBoardEditor(cell, {});
    return cell.GetAllInChildren<Engine::SpriteRenderer>();
  }
};

TEST_F(CellExtraPreviewsTest, ACageShowsItsItemAtItsHealth) {
  CageObstacleExtra cage;
  EXPECT_TRUE(Preview(cage).empty());
  cage.itemType = 3;
  EXPECT_EQ(Preview(cage).at(0)->sprite, Engine::Sprite::Find("question-mark"));
  EXPECT_EQ(Preview(cage).at(0)->color, Color(0, 1, 0));
  cage.itemType = static_cast<int>(ObstacleType::Box);
  // The type is assigned directly, so the cage has to be told of the change before it is drawn
  // again.
  cage.OnItemTypeChanged();
  EXPECT_EQ(Preview(cage).at(0)->sprite, MetaManager::TryGetCellMeta(cage.itemType)->sprites.back());
}

TEST_F(CellExtraPreviewsTest, ARoadBlockShowsItsArmInItsDirection) {
  RoadBlockObstacleExtra block;
  block.length = 2;
  block.direction = Game::Enum::Direction::Down;
  const auto parts = Preview(block);
  ASSERT_EQ(parts.size(), 2u);
  EXPECT_NE(parts[0]->sprite, parts[1]->sprite);
  // Down must put the arm lower than the block, by more than 0.1.
  EXPECT_LT(parts[1]->GetTransform().Position().y, parts[0]->GetTransform().Position().y - 0.1f);
}

TEST_F(CellExtraPreviewsTest, AHolderShowsAtMostSixBottles) {
  BottleHolderObstacleExtra holder;
  holder.InitializeForEditor();
  EXPECT_EQ(Preview(holder).size(), 6u);
  // The holder starts with six bottles. A seventh gives an error and no preview at all, not the
  // first six.
  holder.bottles.push_back(BottleColor::Blue);
  EXPECT_TRUE(Preview(holder).empty());
  EXPECT_EQ(TakeErrors().size(), 1u);
}

}  // namespace
