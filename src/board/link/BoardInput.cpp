/*
 * Turns touches into links on the board and decides when a link may be drawn. On each call
 * LinkControl reads the pointer, asks CanUserMakeLink and passes the gesture to FollowFinger,
 * which extends or finishes the link and records it for the report. IsTakingBoardInput ties a
 * gesture together: an accepted press sets it, a release clears it, and holding counts only while
 * it is set, so a press made while the board was blocked cannot grow into a link. Back key, focus
 * loss and the tutorial's virtual link are handled separately.
 */
#include "board/link/BoardInput.h"

#include "board/grid/BoardSettings.h"
#include "board/level/LevelManager.h"
#include "board/play/ApsStatus.h"
#include "board/play/BoardManager.h"
#include "board/replay/ErrorReport.h"
#include "board/specials/propeller/PropellerSpawnController.h"
#include "engine/device/Alert.h"
#include "engine/input/Touches.h"
#include "foundation/managers/DebugFlags.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/managers/InputHandler.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/adaptive/DynamicSmartTutorialController.h"

using Brivanta::Utility::GenericUtilities::InputHandler;

void BoardInput::GameQuitControl() {
  // Once the board is in the Options state, this test also rejects a further press.
  if (!Engine::Touches::Current().WasPressed(Engine::Key::Back) || _board.BoardState != BoardState::UserControl ||
      TutorialManager::IsRunning())
    return;
  _board.ChangeBoardState(BoardState::Options);
  Signals::Get<UI::Panels::Board::BoardOptionsExitSignal>().Dispatch();
}

void BoardInput::LinkControl() {
  if (LevelManager::Instance()->CurrentLevel()->IsConnectItems()) return;
  const bool isDown = InputHandler::GetMouseButtonDown(), isHeld = InputHandler::GetMouseButton(),
             isUp = InputHandler::GetMouseButtonUp();
  if (CanUserMakeLink(isDown || isHeld || isUp)) FollowFinger(isDown, isHeld, isUp);

  // Cancels a link whose release came while the board was not taking input.
  if (isHeld || IsLinkScripted()) return;
  // Comes after FollowFinger so that a release first gets its chance to finish the link;
  // abandoning earlier would throw the player's link away. Scripted links have returned by now,
  // since no finger holds them.
  _board.IsTakingBoardInput = false;
  if (_board.Link.HoldsAnything()) _board.Finish.AbandonLink();
}

void BoardInput::FollowFinger(bool isDown, bool isHeld, bool isUp) {
  const Vec2 finger = InputHandler::GetMousePosition();
  const auto draw = [this] {
    if (_board.boardCamera)
      _board.Link.CheckAndAddToLink(*_board.boardCamera, _board.BoardState, _board.SelectedSuperPower);
  };
  if (isDown) {
    // A real press takes over from the tutorial's virtual link, which has to be cancelled before
    // the player's own cells are added.
    if (_board.IsVirtualTutorialLinkPlaying) {
      _board.Finish.CancelLinkOnTutorial();
      _board.IsVirtualTutorialLinkPlaying = false;
    }
    _board.IsTakingBoardInput = true;
    ErrorReport::AddLinkFrame(_board.Replay.LevelTime(), ErrorReport::LinkMethod::LinkDown, finger);
    draw();
  } else if (isHeld && CanTakeInputForBoard()) {
    ErrorReport::AddLinkFrame(_board.Replay.LevelTime(), ErrorReport::LinkMethod::LinkStay, finger);
    draw();
    _board.SuperPowers.CheckAndDisableSuperPowerUsageOnMouseDown(finger);
  }
  // Shortly after IgnoreDoubleTap, a release with at most one linked cell counts as the second tap
  // and finishes nothing. A link of two or more cells is still accepted.
  const bool isDoubleTap = Time::Now() < _ignoresTapsUntil && BoardLinkController::LinkStack.size() <= 1;
  if (isUp && !isDoubleTap) {
    // Recorded before the test below, so the report also holds a release that the board does not
    // act on.
    ErrorReport::AddLinkFrame(_board.Replay.LevelTime(), ErrorReport::LinkMethod::LinkUp);
    if (CanTakeInputForBoard()) _board.FinishLink();
    // Cleared only after FinishLink, because CanTakeInputForBoard reads this flag.
    _board.IsTakingBoardInput = false;
  }
}

bool BoardInput::IsLinkScripted() const {
  return _board.IsVirtualTutorialLinkPlaying || ApsStatus::isActive || ErrorReport::IsActiveTest;
}

void BoardInput::VirtualLinkControlOnTutorial() {
  // The virtual link pauses while the player's own gesture is active.
  if (!_board.IsTakingBoardInput && _board.IsVirtualTutorialLinkPlaying)
    _board.Link.CheckAndAddToVirtualTutorialLink(_virtualTutorialLinkInputPosition);
}

bool BoardInput::CanTakeInputForBoard() const {
  // A selected super power adds a second condition, which the link controller decides.
  return _board.IsTakingBoardInput &&
         (_board.BoardState != BoardState::SuperPowerSelected || _board.Link.CanTakeInputOnSuperPowerSelection());
}

void BoardInput::IgnoreDoubleTap() {
  constexpr float duration = 0.4f;
  _board.IsTakingBoardInput = false;
  // A call at second 10.0 affects releases before 10.4.
  _ignoresTapsUntil = Time::Now() + duration;
}

void BoardInput::OnApplicationPreFocus(bool hasFocus) {
  if (hasFocus || GameStatus::CurrentGameState != GameState::Gameplay) return;
  // Runs before the player's turn is determined, so that the test below sees the state that the
  // reset leaves behind.
  if (_board.BoardState == BoardState::SuperPowerSelected && !TutorialManager::IsRunning())
    _board.SuperPowers.ResetSuperPowerSelection(false, true);
  if (IsLinkScripted()) return;
  const bool isPlayersTurn = _board.BoardState == BoardState::UserControl && !TutorialManager::IsRunning();
  // Outside the player's turn, only a link that already holds something is abandoned, such as one
  // drawn while pieces fall.
  if (isPlayersTurn || _board.Link.HoldsAnything()) _board.Finish.AbandonLink();
}

void BoardInput::SetInputBlocking(const std::string& reason, bool state) {
  _isInputBlocked = state;
  Signals::Get<UIManagerChangeUserInputBlocking>().Dispatch(reason, state);
}

// Returns why the board must settle before a link may start, or null when links may be drawn while pieces fall.
const char* BoardInput::ReasonToWait() const {
  const Ref<TutorialManager>& tutorials = TutorialManager::Instance();
  if (tutorials && !tutorials->IsTutorialFinishedForThisLevel()) return "Wait until stabilization for tutorial!";
  if (DynamicSmartTutorialController::IsPossibleShowTutorial())
    return "Wait until stabilization for dynamic smart tutorial!";
  if (_board.Boosters.AreAnyDelayed()) return "Wait until stabilization for booster and winstreak placement!";
  if (_board.ShouldWaitStabilizationAfterSpecialPieceAction)
    return "Wait Until stabilization After Special Piece action!";
  // Applies only before the first cell is linked, so a link that has begun is not cut off.
  if (PropellerSpawnController::CanGeneratePropeller() && _board.IsLinkStackEmpty())
    return "Wait Until stabilization For Propeller Generation !";
  return nullptr;
}

// The result is always false, so a caller can refuse and give the reason in one return statement.
bool BoardInput::Refuse(const char* reason) const {
  if (_board.userBlockingLogActive) Log::Info("{}", reason);
  return false;
}

bool BoardInput::CanUserMakeLink(bool isAnyButtonPressed) {
  if (ApsStatus::isActive || !isAnyButtonPressed) return false;
  // Falling pieces allow a link only if nothing requires waiting. UserControl and
  // SuperPowerSelected skip those reasons, and every other state refuses.
  if (_board.BoardState == BoardState::Shifting) {
    if (const char* reason = ReasonToWait()) return Refuse(reason);
  } else if (_board.BoardState != BoardState::UserControl && _board.BoardState != BoardState::SuperPowerSelected) {
    return false;
  }
  const int moves = LevelManager::Instance()->CurrentLevel()->RemainingMoveCount();
  // Active tester moves lift all three blocks. Otherwise the flag is cleared too, so a finger that
  // stays down does not resume its link when the block ends; it takes a new press.
  if ((moves <= 0 || _board.SuperPowers.IsSelectionForced() || _isInputBlocked) &&
      !BoardSettings::GetTesterMoveActiveStatus()) {
    _board.IsTakingBoardInput = false;
    return false;
  }
  if (_board.IsPropellerTooltipBlockingBoardInput) return false;
  // The last move can start only on a settled board, but a link that already has cells may go on.
  if (moves == 1 && _board.IsLinkStackEmpty() && !_board.AreAllColumnsStabilized)
    return Refuse("Wait Until stabilization For Last Move!");
  return !DebugFlags::IsOpen && !Engine::Alert::Current().Shown();  // their touches are not meant for the board
}
