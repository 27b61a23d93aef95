/*
 * Plays a real level and uses the super power buttons and the propeller meter as a player would.
 * Selecting a power opens its panel and changes the board state; a tap on a piece spends it, and
 * the other ways out return control without cost. The meter is filled directly through
 * PropellerSpawnController, and the board's Shift then starts the flight of the propeller. Results
 * are read from save data, board state and the visible parts, after waits that leave the
 * animations time to finish.
 */
#include "app/debug/autoplay/AutoPlayer.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/play/PropellerGeneration.h"
#include "board/specials/propeller/PropellerSpawnController.h"
#include "engine/base/Text.h"
#include "engine/objects/Objects.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "player/SuperPowerSaveData.h"
#include "support/WholeGameTest.h"
#include "ui/level/super_powers/PropellerPlatform.h"
#include "ui/level/super_powers/SuperPowerPanelController.h"

namespace {

class SuperPowerPanelTest : public WholeGameTest {
 protected:
  // The level has to be set before the unlock check, which depends on it. The tutorials are marked
  // as passed before the level starts, so that none of them steps in between the test and the
  // panel.
  void StartAtLevel(int number) {
    ASSERT_TRUE(Begin());
    Do(Format("debug level {}", number));
    SuperPowerSaveData::CheckForSuperPowerTypeUnlocking();
    TutorialSaveData::MarkPassedPropellerTutorial();
    TutorialSaveData::MarkPassedSuperPowerTutorials();
    ASSERT_TRUE(StartLevel("DL5"));
    ASSERT_TRUE(WaitFor("SuperPowerPanel"));
  }

  static BoardManager& Board() { return *BoardManager::Instance(); }
  static SuperPowerPanelController& Panel() {
    return *Engine::Objects::Current().Root().GetInChildren<SuperPowerPanelController>();
  }
  // Takes the start of the longest link, so the location is sure to hold a piece on whatever board
  // was dealt.
  static Vec2Int AnyPiece() { return AutoPlayer::FindLongestLink().front(); }
  static int Propellers() { return BoardUtils::GetItemCountByItemId(static_cast<int>(PieceType::Propeller)); }
};

TEST_F(SuperPowerPanelTest, EachPowerIsSelectedAimedAndSpent) {
  StartAtLevel(30);
  for (const auto& [button, screen] : {std::pair(Panel().tileBreakerButton, "TileBreakerPanel"),
                                       {Panel().rowBreakerButton, "RowBreakerPanel"},
                                       {Panel().columnBreakerButton, "ColumnBreakerPanel"}}) {
    // Read before the selection, so that the button's text can be compared with one less at the
    // end.
    const int count = SuperPowerSaveData::GetSuperPowerCount(button->superPowerType);
    Do("tap SuperPowerPanel/" + button->GetObject().Name());
    Do("wait 0.8");
    ASSERT_TRUE(IsOpen(screen));
    EXPECT_TRUE(button->superPowerSelectedFxGo->IsActive());
    // Aiming at a piece sends the icon from the button to the board, so the button's own image is
    // off until the power has done its work.
    AutoPlayer(*World).Tap(AnyPiece());
    EXPECT_FALSE(button->superPowerImage->IsEnabled()) << "the icon has left its button";
    ASSERT_TRUE(WaitForTurn());
    Do("wait 0.6");
    EXPECT_FALSE(IsOpen(screen));
    EXPECT_TRUE(button->superPowerImage->IsEnabled());
    EXPECT_EQ(button->countText->text, Engine::ToText(count - 1));
  }
}

TEST_F(SuperPowerPanelTest, ASelectionIsLeftByItsButtonTheBackgroundOrADragOffTheBoard) {
  StartAtLevel(30);
  const int count = SuperPowerSaveData::GetSuperPowerCount(SuperPowerType::RowBreaker);
  // Covers the three ways out: the same button again, a point beside the board, and a drag that
  // starts on the board and ends outside it.
  for (const char* way : {"tap SuperPowerPanel/row", "tap 540 60", "drag 540 1000 540 600 540 60"}) {
    SCOPED_TRACE(way);
    Do("tap SuperPowerPanel/row");
    ASSERT_TRUE(WaitFor("RowBreakerPanel"));
    Do(way);
    Do("wait 0.5");
    EXPECT_EQ(Board().BoardState, BoardState::UserControl);
    EXPECT_FALSE(IsOpen("RowBreakerPanel"));
    EXPECT_FALSE(Panel().rowBreakerButton->superPowerSelectedFxGo->IsActive());
  }
  // The late exit signal of a closing panel must not end the next selection.
  Do("tap SuperPowerPanel/row");
  ASSERT_TRUE(WaitFor("RowBreakerPanel"));
  Do("tap 540 60");
  Do("tap SuperPowerPanel/tile");
  Do("wait 0.5");
  EXPECT_EQ(Board().BoardState, BoardState::SuperPowerSelected);
  // Four row breaker selections were left without being used, so none may have been spent.
  EXPECT_EQ(SuperPowerSaveData::GetSuperPowerCount(SuperPowerType::RowBreaker), count);
}

TEST_F(SuperPowerPanelTest, LockedButtonsAndTheLockedMeterNameTheirUnlockLevel) {
  StartAtLevel(5);
  std::vector<std::string> messages;
  Signals::Get<RequestDialogPanel>().AddListener(this,
                                                 [&messages](const std::string& text) { messages.push_back(text); });
  for (const char* button : {"tile", "column", "meter/locked"}) Do(Format("tap SuperPowerPanel/{}", button));
  // At level 5 the powers and the meter are all locked. Each tap must name the level of its own
  // button and must not start a selection.
  EXPECT_THAT(messages, testing::ElementsAre("Opens at level 12", "Opens at level 17", "Opens at level 10"));
  EXPECT_EQ(Board().BoardState, BoardState::UserControl);
}

TEST_F(SuperPowerPanelTest, AFullMeterFliesAPropellerToTheBoardAndEmpties) {
  StartAtLevel(30);
  const PropellerPlatform& meter = *Panel().propellerPlatform;
  PropellerSpawnController::FillPropellerScore();
  Do("wait 0.4");
  // The bar moves between 0.41 when empty and 0.59 when full, so it never reaches 0 or 1.
  EXPECT_FLOAT_EQ(meter.propellerProgressBarImage->fillAmount, 0.59f);
  Board().Shift();
  Do("wait 0.2");
  EXPECT_EQ(Board().BoardState, BoardState::PropellerGeneration);
  EXPECT_TRUE(meter.propellerPlacementAnimationImage->IsActive());
  Board().Shift();  // a late effect must not start a second one
  // The propeller is still flying and becomes a piece of the board only on landing. Exactly one
  // must be there at the end, despite the second Shift.
  EXPECT_EQ(Propellers(), 0);
  ASSERT_TRUE(WaitForTurn());
  Do("wait 5");
  EXPECT_EQ(Propellers(), 1);
  EXPECT_FLOAT_EQ(meter.propellerProgressBarImage->fillAmount, 0.41f);
}

TEST_F(SuperPowerPanelTest, TheMeterGlowsWhenPointsArriveAndFlashesWhenItIsFull) {
  StartAtLevel(30);
  PropellerPlatform& meter = *Panel().propellerPlatform;
  Piece* rocket = BoardUtils::TryGetBoardCellFromLocation(AnyPiece())->Piece();
  rocket->ChangeToSpecialPieceTypeWithAnimation(PieceType::RocketVertical, {});
  // Only the signal is sent, as if the rocket had been used, so the points travel to the meter
  // without an explosion changing the board.
  Signals::Get<SpecialPieceConsumed>().Dispatch(rocket, Vec3());
  EXPECT_FALSE(Panel().propellerFillGlow->IsPlaying()) << "the trail is still on its way";
  // Waits for the arrival, for at most two seconds. The expectation is repeated afterwards because
  // running out of time does not fail by itself.
  World->RunUntil([] { return Panel().propellerFillGlow->IsPlaying(); }, 2);
  EXPECT_TRUE(Panel().propellerFillGlow->IsPlaying());
  EXPECT_FALSE(meter.propellerSingleFlashParticle->IsPlaying());

  for (const bool isSingle : {true, false}) {
    // The flag chooses between the single flash and the full set. The single particle plays in
    // both cases, the last of the others only without the flag.
    meter._isPropellerSingleFlashParticlePlaying = isSingle;
    PropellerSpawnController::FillPropellerScore();
    Do("wait 0.1");
    EXPECT_TRUE(meter.propellerSingleFlashParticle->IsPlaying());
    EXPECT_EQ(meter.propellerFlashParticles.back()->IsPlaying(), !isSingle);
  }
}

TEST_F(SuperPowerPanelTest, TheMetersTooltipClosesByAPressOrAfterThreeSeconds) {
  StartAtLevel(30);
  const Object& tooltip = *Panel().propellerPlatform->tooltipContainer;
  // Each way starts from a closed tooltip, which the first tap opens. The wait of 3.1 seconds lies
  // just beyond its three seconds.
  for (const char* way : {"tap SuperPowerPanel/propellerButton", "tap 320 1520", "wait 3.1"}) {
    Do("tap SuperPowerPanel/propellerButton");
    EXPECT_TRUE(tooltip.IsActive()) << way;
    Do(way);
    EXPECT_FALSE(tooltip.IsActive()) << way;
  }
  // A tooltip that closed without clearing this flag would leave the board deaf to taps.
  EXPECT_FALSE(Board().IsPropellerTooltipBlockingBoardInput);
}

TEST_F(SuperPowerPanelTest, WithPropellersFromLinksTheMeterIsHidden) {
  StartAtLevel(30);
  // Set after the first start, so the level has to be started again for the panel to take it into
  // account. The power buttons then move to -60, as the meter no longer needs its place.
  RemoteConfigs::PropellerSpawnLinkCount = 3;
  Do("debug start DL5");
  EXPECT_FALSE(Panel().propellerPlatform->IsEnabled());
  EXPECT_EQ(Panel().superPowerUsageButtonsParent->GetRect().AnchoredX(), -60);
}

}  // namespace
