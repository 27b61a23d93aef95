/*
 * Starts a small level with one known link, lets time pass or presses a piece, and then counts the
 * pieces that carry a hint icon or are turned. The first two tests go through the running game
 * this way. The last two ask the search for targets and hints directly, so they need no waiting.
 */
#include "board/grid/BoardGeometry.h"
#include "board/hints/HintItems.h"
#include "board/hints/HintManager.h"
#include "board/hints/HintSystemRemoteSettings.h"
#include "board/pieces/GenericPiece.h"
#include "engine/input/Touches.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "player/GlobalSaveData.h"
#include "support/BoardTest.h"
#include "support/PlayTest.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

class HintManagerTest : public PlayTest {
 protected:
  // The only link is the five green pieces of the bottom row.
  void StartWithOneLink(const std::string& missions = "9_G", const std::string& topRow = "R,B,R,B,R") {
    LevelJson json;
    json.id = "T";
    json.boardSize = "5,3";
    json.maxMoveCount = 9;
    // Cells are listed from the bottom row upwards, so topRow comes last. Green has no weight
    // below, so refills add no green pieces.
    json.boardCellMetas = "!G,G,G,G,G,Y,P,Y,P,Y," + topRow;
    json.missions = missions;
    json.defaultPieceWeights = "P:1,Y:1,B:1,R:1";
    json.columnRules = "1,1,1,1,1";
    // Five pieces make a rocket, and icons show only for special pieces that the player knows.
    // Counting one use here makes it known; the test of the icons clears this again.
    TutorialSaveData::UpdateSpecialPieceUseCount(PieceType::RocketHorizontal);
    Start(json);
    ASSERT_TRUE(Wait());
  }

  template <class Test>
  static int CountPieces(Test test) {
    int count = 0;
    // The cast gives null for an empty cell and for an item of another class, so these are not
    // counted.
    for (const auto& cell : BoardUtils::AllBoardCells)
      if (const auto* piece = dynamic_cast<const GenericPiece*>(cell->Piece())) count += test(*piece);
    return count;
  }
  static int Icons() {
    return CountPieces([](const GenericPiece& piece) { return piece.hintVisualSpriteRenderer->IsOn(); });
  }
  static int Wiggling() {
    // A wiggle is seen as a turn about z at this moment.
    return CountPieces([](const GenericPiece& piece) { return piece.GetTransform().LocalRotation().z != 0; });
  }
};

TEST_F(HintManagerTest, AnIdlePlayerIsShownALinkAgainAndAgainUntilAPieceIsTouched) {
  StartWithOneLink();
  // Nothing at 2.9 seconds and a hint at 3.5 fix the idle time between the two.
  World->Run(2.9);
  EXPECT_EQ(Wiggling() + Icons(), 0);
  World->Run(0.6);
  EXPECT_EQ(Wiggling(), 5);
  EXPECT_EQ(Icons(), 5);

  // The hint ends without a touch, and the idle time then counts from the start again.
  ASSERT_TRUE(World->RunUntil([] { return !HintManager::Instance()->IsShown(); }, 4));
  World->Run(2.9);
  EXPECT_EQ(Wiggling() + Icons(), 0);
  World->Run(0.6);
  EXPECT_EQ(Wiggling(), 5);

  // The touched piece is not part of the link, and it stays pressed: a held touch alone keeps
  // hints away.
  Engine::Touches::Current().Press(AutoPlayer::PlaceOf({0, 2}));
  World->Run(5);
  EXPECT_EQ(Wiggling() + Icons(), 0);
}

TEST_F(HintManagerTest, IconsShowWhatTheDraggedLinkCanMakeUnlessHintsAreOffOrThePlayerDoesNotKnowIt) {
  const struct {
    bool IsOn, IsFired, IsExplained;
  } cases[] = {{true, true, false}, {false, true, false}, {true, false, false}, {true, false, true}};
  for (const auto& [isOn, isFired, isExplained] : cases) {
    GlobalSaveData::_isHintDisplayActive = isOn;
    StartWithOneLink();
    if (!isFired) TutorialSaveData::SpecialPieceUseCounts.clear();
    if (isExplained) TutorialSaveData::ShownSpecialPieces = {static_cast<int>(PieceType::RocketHorizontal)};
    Engine::Touches::Current().Press(AutoPlayer::PlaceOf({0, 0}));
    World->Run(0.5);
    EXPECT_EQ(Icons(), isOn && (isFired || isExplained) ? 5 : 0);
    Engine::Touches::Current().Release(AutoPlayer::PlaceOf({0, 0}));
    World->Run(1);
    EXPECT_EQ(Icons(), 0);
    // With the second before it this makes 3.5 idle seconds, enough for a hint. Whether it appears
    // depends on the setting alone, not on knowing the rocket.
    World->Run(2.5);
    EXPECT_EQ(HintManager::Instance()->IsShown(), isOn);
    EXPECT_THAT(HintManager::GetLongestLink(false), SizeIs(5));
  }
}

TEST_F(HintManagerTest, OnlyUncoveredMissionTargetsAreHighlighted) {
  // Both ends of the top row hold a target, but the right one is covered, which leaves (0, 2).
  StartWithOneLink("2_OB", "OB%1,B,R,B,OB%1_2002");
  const auto targets = [] { return Places(Game::HintSystem::TargetHighlight::FindTargetCells()); };
  EXPECT_THAT(targets(), ElementsAre(Vec2Int(0, 2)));
  // A mission with nothing left to collect has no targets, although its item is still on the
  // board.
  LevelManager::Instance()->CurrentLevel()->missions[0]->count = 0;
  EXPECT_THAT(targets(), testing::IsEmpty());
}

TEST_F(HintManagerTest, SpecialPiecesUnderCloudsAreNoHints) {
  // The rocket stands beside a covered bomb, which would otherwise be a pair. It remains as a link
  // of one cell.
  StartWithOneLink("9_G", "Bo_SC,RH,R,Bo_SC,R");
  Game::HintSystem::HintItems items;
  items.UpdateHintData();
  EXPECT_THAT(items.Pairs, IsEmpty());
  EXPECT_THAT(items.Links,
              testing::UnorderedElementsAre(SizeIs(5), ElementsAre(BoardUtils::TryGetBoardCellFromLocation({1, 2}))));
}

}  // namespace
