/*
 * Replays recorded links and superpower choices in order of time, together with boosters and
 * bought moves. Step runs the frames that are due, taking the earlier of the two lists' next
 * entries, until one has to wait. Each list has its own index, which moves on only when its frame
 * is played, so a waiting frame is tried again at the next step.
 */
#include "board/link/ReportReplay.h"

#include "app/debug/ErrorReport.h"
#include "board/grid/BoardGeometry.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "foundation/signals/BoardSignals.h"

void ReportReplay::Reset() {
  _lastLinkFrameIndex = _lastSuperPowerFrameIndex = 0;
  // The replay starts one second behind the recording, so a frame recorded at 3.0 is due at a
  // level time of about 4.0.
  _delay = 1;
}

float ReportReplay::LevelTime() const { return static_cast<float>(Time::Now() - _board.LevelStartTime); }

void ReportReplay::Step() {
  if (!ErrorReport::IsActiveTest) return;
  if (_board.BoardState == BoardState::UserControl) PlaceRecordedBoosters();
  while (PlayNextFrame()) {
  }
}

// Returns false when nothing is left or the next frame must wait, which ends the loop in Step.
// When both times are equal, the link frame goes first.
bool ReportReplay::PlayNextFrame() {
  const ErrorReport::Json& report = ErrorReport::ErrorReportJson;
  const bool hasLinkFrame = _lastLinkFrameIndex < report.linkFrames.size();
  if (_lastSuperPowerFrameIndex < report.superPowerFrames.size() &&
      (!hasLinkFrame ||
       report.superPowerFrames[_lastSuperPowerFrameIndex].time < report.linkFrames[_lastLinkFrameIndex].time))
    return PlaySuperPowerFrame();
  return hasLinkFrame && PlayLinkFrame();
}

// A frame that is due on an unready board sets the replay's clock back to just before it. At level
// time 10.00, with a delta of 0.02 and a frame at 9.00, the delay becomes 1.02 and the clock reads
// 8.98. After another 0.02 it reads 9.00 and the frame is due again. The rounding absorbs small
// float differences.
bool ReportReplay::WaitsFor(float frameTime, bool isBoardReady) {
  constexpr float rounding = 0.002f;
  if (frameTime > LevelTime() - _delay + rounding) return true;
  if (!isBoardReady) _delay = LevelTime() + Time::Delta() - frameTime;
  return !isBoardReady;
}

bool ReportReplay::PlaySuperPowerFrame() {
  const ErrorReport::SuperPowerFrame& frame = ErrorReport::ErrorReportJson.superPowerFrames[_lastSuperPowerFrameIndex];
  const bool isSelection = frame.methodType == ErrorReport::SuperPowerMethod::Selected;
  const BoardState state = _board.BoardState;
  // Only a selection depends on the board's state; a deselection is played as soon as it is due.
  if (WaitsFor(frame.time, !isSelection || state == BoardState::UserControl || state == BoardState::SuperPowerSelected))
    return false;
  ++_lastSuperPowerFrameIndex;
  if (isSelection)
    _board.SuperPowers.SuperPowerSelected(frame.superPowerType.value_or(SuperPowerType()));
  else
    _board.SuperPowers.SuperPowerDeSelected();
  return true;
}

bool ReportReplay::PlayLinkFrame() {
  using enum ErrorReport::LinkMethod;
  const ErrorReport::LinkFrame& frame = ErrorReport::ErrorReportJson.linkFrames[_lastLinkFrameIndex];
  const BoardState state = _board.BoardState;
  // A link that was drawn while pieces were falling is replayed while they fall.
  if (WaitsFor(frame.time, state == BoardState::UserControl || state == BoardState::SuperPowerSelected ||
                               (state == BoardState::Shifting && frame.boardState == state)))
    return false;
  ++_lastLinkFrameIndex;

  if (frame.methodType == LinkDown) {
    if (!_board.IsLinkStackEmpty()) _board.CancelLink(true);  // the player's link was interrupted
    _board.IsTakingBoardInput = true;
  } else if (!_board.Input.CanTakeInputForBoard()) {
    // The index has already moved on, so this frame is dropped instead of tried again, and the
    // next one follows.
    return true;
  }
  if (frame.methodType == LinkUp) {
    _board.IsTakingBoardInput = false;
    _board.FinishLink();
  } else if (_board.boardCamera) {
    // The recorded position is converted to the current screen first. A missing coordinate counts
    // as 0.
    const Vec2 finger = ErrorReport::ToCurrentScreen(Vec2Int(frame.x.value_or(0), frame.y.value_or(0)));
    _board.Link.CheckAndAddToLink(*_board.boardCamera, _board.BoardState, _board.SelectedSuperPower, true, finger);
    if (frame.methodType == LinkStay) _board.SuperPowers.CheckAndDisableSuperPowerUsageOnMouseDown(finger);
  }
  return true;
}

// Looks only at the front of the list and stops at the first booster with a higher link count, so
// the list must be ordered by link count.
void ReportReplay::PlaceRecordedBoosters() {
  auto& boosters = ErrorReport::ErrorReportJson.setUp.boosters;
  while (ErrorReport::IsActiveTest && !boosters.empty() && boosters.front().linkCount <= _board.LinkCount) {
    // Copied, because erasing the front entry would leave a reference pointing at something else.
    // The entry is gone even if its cell holds no piece, so it cannot block those behind it.
    const ErrorReport::Booster booster = boosters.front();
    boosters.erase(boosters.begin());
    const BoardCell* cell = BoardUtils::TryGetBoardCellFromLocation(booster.location);
    if (!cell || !cell->Piece()) continue;
    cell->Piece()->PieceTypeIsChangedByBoosters(booster.isWinStreak);
    cell->Piece()->ChangeToSpecialPieceTypeWithAnimation(
        booster.type, {.IsFromBooster = !booster.isWinStreak, .IsFromWinStreak = booster.isWinStreak});
  }
}

bool ReportReplay::ContinueAsRecorded() {
  const std::optional<int> moves = ErrorReport::TakeContinue();
  if (!moves) return false;
  _board.IsContinueWithExtraMoveUsed = true;
  LevelManager::Instance()->CurrentLevel()->ChangeRemainingMoveCount(*moves);
  Signals::Get<MoveCountUpdated>().Dispatch(*moves);
  _board.ChangeBoardState(BoardState::UserControl);
  return true;
}
