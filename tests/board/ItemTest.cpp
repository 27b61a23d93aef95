/*
 * Puts a single item on a board, hits it directly and reads its health, sprite and answers.
 * Building the next board sends the item back to the pool, and the same object returns for the
 * next box. Several tests rely on this to show that no health, damage id, animation or layer is
 * carried over. Turn tracking is tested with an obstacle made by hand.
 */
#include "board/effects/skeletons/SpineController.h"
#include "board/items/MetaManager.h"
#include "board/level/Level.h"
#include "board/obstacles/Obstacle.h"
#include "board/pool/PoolManager.h"
#include "foundation/signals/BoardSignals.h"
#include "support/BoardTest.h"

using testing::ElementsAre;

namespace {

class ItemTest : public BoardTest {
 protected:
  // Each item is placed on a board of its own.
  Cell& Place(ObstacleType type, int health) {
    // The cell is rewritten before Build, which creates the item from this data.
    const auto level = MakeLevel({"X"});
    level->boardCellMetas[0]->obstacleId = static_cast<int>(type);
    level->boardCellMetas[0]->health = health;
    Build(level);
    return *At(0, 0).Cell;
  }

  void Hit(Item& item, DamageType type, int damageId) {
    // Each answer tells whether the item is gone, and the list keeps them in the order of arrival.
    item.TakeDamage({type, Action<bool>(&_owner, [this](bool isGone) { Answers.push_back(isGone); }), damageId, {}});
  }

  std::vector<bool> Answers;

 private:
  Tracked _owner;
};

TEST_F(ItemTest, AHitCountsOnceAndOnlyWhenAllItsDamageBitsAreAccepted) {
  using enum DamageType;
  // Health 9 outlasts the four hits that land, so each answer is false.
  Cell& box = Place(ObstacleType::ColoredBoxRed, 9);
  // Id 7 counts once, even when another damage type brings it again, while -1 is exempt and lands
  // twice. NearbyRed with Link fails because one refused bit is enough. The last hit lands
  // although id 8 came before, since refused hits do not use up their id.
  const struct {
    DamageType Type;
    int Id;
    bool Lands;
  } hits[] = {
      {NearbyRed, 7, true},         {SpecialPieceBomb, 7, false}, {NearbyRed, -1, true},        {NearbyRed, -1, true},
      {NearbyBlue, 8, false},       {Nearby, 8, false},           {NearbyRed | Link, 8, false}, {None, 8, false},
      {SpecialPieceRocket, 8, true}};
  for (const auto& [type, id, lands] : hits) {
    SCOPED_TRACE(Format("type {}, id {}", static_cast<int>(type), id));
    const int before = box.CurrentHealth;
    Hit(box, type, id);
    EXPECT_EQ(before - box.CurrentHealth, lands ? 1 : 0);
    // Taking the answers out after each hit shows that a refused hit is answered too, and exactly
    // once.
    EXPECT_THAT(std::exchange(Answers, {}), ElementsAre(false));
  }
  EXPECT_THAT(box.DamageIDs, ElementsAre(7, 8));
}

TEST_F(ItemTest, ShowsItsHealthAndCompletesTheLastHitAfterShrinking) {
  Cell& box = Place(ObstacleType::Box, 5);
  const std::vector<Engine::Sprite>& sprites = box.ItemMeta->sprites;
  // With three sprites the index is (health - 1) % 3: health 5 shows 1, 4 shows 0 and 3 shows 2.
  for (const int shown : {1, 0, 2, 1, 0}) {  // the sprites repeat when health exceeds their number
    EXPECT_EQ(box.visualSpriteRenderer->sprite, sprites.at(shown)) << box.CurrentHealth;
    Hit(box, DamageType::Nearby, -1);
  }
  // The fifth hit has emptied the health, but its answer waits until the box has shrunk, and until
  // then the box stays active.
  EXPECT_EQ(Answers.size(), 4u);
  EXPECT_TRUE(box.visualSpriteRenderer->GetObject().IsActive());
  World->Run(1);
  EXPECT_THAT(Answers, ElementsAre(false, false, false, false, true));
}

TEST_F(ItemTest, PoolingResetsAllState) {
  Cell& first = Place(ObstacleType::Box, 3);
  const auto isAtRest = [&first] {
    const Transform& container = first.visualContainer->GetTransform();
    return container.LocalPosition() == Vec3() && container.LocalRotation() == Quaternion();
  };
  for (int use = 0; use < 3; ++use) {
    SCOPED_TRACE(use);
    // The same damage id lands in each round only because pooling forgets the ids of the round
    // before.
    Hit(first, DamageType::Nearby, 1);
    EXPECT_EQ(first.CurrentHealth, 2);
    World->Run(0.05);
    EXPECT_FALSE(isAtRest());
    first.StopShakeTweens();
    EXPECT_TRUE(isAtRest());  // the reused shake still calls its completion
    // This animation is still running when the box goes back to the pool. If it survived, it would
    // move the box during the short run after the next placement.
    first.PlayNotLinkableAnimation(false);
    World->Run(0.05);

    // The rest of the round means something only if the pool hands out the same object.
    ASSERT_EQ(&Place(ObstacleType::Box, 3), &first);
    World->Run(0.05);
    EXPECT_TRUE(isAtRest());
    EXPECT_EQ(first.GetCellSortingOrder(), first.ItemMeta->spriteSortingOrder);
  }
}

// Asks to be told about turns and notes what it hears. Its empty OnTakeDamage leaves only the
// bookkeeping of the base class to test.
class TurnCounter : public Obstacle {
 public:
  bool IsTurnBasedItem() const override { return true; }
  void TurnFinished(bool didTakeDamage) override { Turns.push_back(didTakeDamage); }
  void OnTakeDamage(const ItemDamageParams&) override {}
  std::vector<bool> Turns;
};

TEST_F(ItemTest, ItemsThatTrackTurnsAreToldWhetherTheyWereHit) {
  const Cell& box = Place(ObstacleType::Box, 1);
  TurnCounter& item = Object::New("item").Add<TurnCounter>();
  // No board builds this item, so it gets its renderer, data and health here; the data of the box
  // lets it accept nearby damage.
  item.visualSpriteRenderer = item.GetObject().Add<Engine::SpriteRenderer>();
  item.ItemMeta = box.ItemMeta;
  item.CurrentHealth = 1;
  // Both hits belong to turn 4, which is noted once.
  for (const int damageId : {1, 2})
    item.TakeDamage({.DamageType = DamageType::Nearby, .DamageId = damageId, .TurnId = 4});
  for (const int turn : {3, 4}) Signals::Get<OnTurnFinished>().Dispatch(turn);
  EXPECT_THAT(item.TurnIDs, ElementsAre(4));

  // Back in the pool the item no longer listens: the next signal adds no third entry to Turns.
  item.OnSentBackToPool();
  Signals::Get<OnTurnFinished>().Dispatch(4);
  EXPECT_THAT(item.Turns, ElementsAre(false, true));
  EXPECT_TRUE(item.TurnIDs.empty());
}

TEST_F(ItemTest, ATutorialRestoresTheItemsThatItRaised) {
  Cell& box = Place(ObstacleType::Box, 1);
  const Engine::SpriteRenderer& sprite = *box.visualSpriteRenderer;
  const int layer = sprite.GetObject().Layer();
  box.MoveToUILayerForTutorial();
  EXPECT_EQ(sprite.sortingLayer, Engine::SortingLayer::UI);
  EXPECT_NE(sprite.GetObject().Layer(), layer);
  ASSERT_EQ(&Place(ObstacleType::Box, 1), &box);  // even when its level ends meanwhile
  EXPECT_NE(sprite.sortingLayer, Engine::SortingLayer::UI);
  EXPECT_EQ(sprite.GetObject().Layer(), layer);
}

// Remote levels may use any of these items.
TEST_F(ItemTest, EveryItemCanBePlacedAndIsVisible) {
  for (const auto& meta : MetaManager::GetAllCellMetas()) {
    SCOPED_TRACE(meta->ItemId());
    // The health of a road block follows from its length, and its template holds its skeleton.
    if (meta->ItemId() == static_cast<int>(ObstacleType::RoadBlock)) continue;
    // Index 1 is the cell (0, 1). It leaves two columns and two rows for larger items, above a row
    // of obstacles.
    const auto level = MakeLevel({"..", "..", "XX"});
    BoardCellMeta& cell = *level->boardCellMetas[1];
    (meta->ItemId() < 2000 ? cell.pieceId : cell.obstacleId) = meta->ItemId();
    Build(level);
    const Ref<Cell> item = At(0, 1).Cell;
    ASSERT_TRUE(item);
    EXPECT_EQ(item->CurrentHealth, meta->maxHealth);
    // Exactly one of the two shows the item: its skeleton or its active sprite.
    EXPECT_NE(static_cast<bool>(item->SpineController), item->visualSpriteRenderer->GetObject().IsActive());
  }
}

}  // namespace
