/*
 * Runs one step for each frame of the game, for recordings and replays alike. While recording,
 * Step merely stores the length of the frame. During a replay it advances a clock by the recorded
 * lengths, plays the input that has become due and forces the length of the next frame. When the
 * board isn't ready for an input, the clock stops and the frame is repeated. Boosters and
 * continues are tied to counts of links and continues, which ContinueAsRecorded and
 * PlaceRecordedBoosters compare with the record.
 */
#include "board/replay/ReportReplay.h"

#include "board/grid/BoardGeometry.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/replay/ErrorReport.h"
#include "engine/frame/FrameLength.h"
#include "foundation/signals/BoardSignals.h"

namespace {

constexpr float TimeRounding = 0.0005f;

// Limited, because the report is a file that anybody may have edited.
float FrameLength(std::size_t frame) {
  return std::clamp(ErrorReport::ErrorReportJson.frameLengths[frame], 1e-6f, 1.0f);
}

}  // namespace

void ReportReplay::Reset() {
  _lastLinkFrameIndex = _lastSuperPowerFrameIndex = 0;
  _clock = 0;
  _frameCount = 0;
  _isHeld = false;
  _continueCount = 0;
}

float ReportReplay::LevelTime() const { return static_cast<float>(Time::Now() - _board.LevelStartTime); }

void ReportReplay::Step() {
  constexpr float startDelay = 1;
  if (Time::Delta() == 0 || LevelTime() == 0) return;  // the game is paused, or the level was built in this frame
  ErrorReport::AddFrameLength(Time::Delta());
  // The recording's clock starts after this delay, so it runs behind LevelTime; input is therefore
  // compared with _clock.
  if (!ErrorReport::IsActiveTest || LevelTime() < startDelay) return;
  // A held frame has been counted already, so it must not advance the clock again. The flag is
  // cleared here, and WaitsFor sets it again if the board is still not ready.
  if (!std::exchange(_isHeld, false)) AdvanceClock();
  if (_continueCount > 0 && _board.BoardState == BoardState::BoosterDistribution) ResumeAfterContinue();
  // One frame can hold several inputs; the loop ends when nothing is due or the board isn't ready.
  while (PlayNextFrame()) {
  }
  const std::vector<float>& lengths = ErrorReport::ErrorReportJson.frameLengths;
  // A held frame is run again with its own length, which is one back because AdvanceClock has
  // already counted it. Past the end of the list, no length is forced.
  const std::size_t next = _isHeld ? _frameCount - 1 : _frameCount;
  if (next < lengths.size()) Engine::ForceNextFrameLength(FrameLength(next));
}

void ReportReplay::AdvanceClock() {
  const bool isRecorded = _frameCount < ErrorReport::ErrorReportJson.frameLengths.size();
  // Once the recorded lengths have run out, the clock goes on with the real ones, so that later
  // input still becomes due.
  _clock += isRecorded ? FrameLength(_frameCount) : Time::Delta();
  ++_frameCount;
}

// Merges two lists that are each in order of time. At equal times the link frame goes first.
// Returns true when a frame was used up, so that Step asks for another.
bool ReportReplay::PlayNextFrame() {
  const ErrorReport::Json& report = ErrorReport::ErrorReportJson;
  const bool hasLinkFrame = _lastLinkFrameIndex < report.linkFrames.size();
  if (_lastSuperPowerFrameIndex < report.superPowerFrames.size() &&
      (!hasLinkFrame ||
       report.superPowerFrames[_lastSuperPowerFrameIndex].time < report.linkFrames[_lastLinkFrameIndex].time))
    return PlaySuperPowerFrame();
  return hasLinkFrame && PlayLinkFrame();
}

bool ReportReplay::WaitsFor(float frameTime, bool isBoardReady) {
  // Input that lies in the future doesn't hold the clock; only input that is due and can't be
  // played does.
  if (frameTime > _clock + TimeRounding) return true;
  _isHeld = !isBoardReady;
  return _isHeld;
}

bool ReportReplay::PlaySuperPowerFrame() {
  const ErrorReport::SuperPowerFrame& frame = ErrorReport::ErrorReportJson.superPowerFrames[_lastSuperPowerFrameIndex];
  const bool isSelection = frame.methodType == ErrorReport::SuperPowerMethod::Selected;
  const BoardState state = _board.BoardState;
  // Selecting waits until the player could have done it, whereas deselecting is played in any
  // state.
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
  // Counted before it is handled, so a frame that is skipped below is used up as well.
  ++_lastLinkFrameIndex;

  if (frame.methodType == LinkDown) {
    if (_board.Link.HoldsAnything()) _board.CancelLink(true);  // the player's link was interrupted
    _board.IsTakingBoardInput = true;
  } else if (!_board.Input.CanTakeInputForBoard()) {
    // The rest of a link that the board no longer accepts is passed over without effect, and the
    // replay goes on.
    return true;
  }
  if (frame.methodType == LinkUp) {
    _board.IsTakingBoardInput = false;
    _board.FinishLink();
  } else if (_board.boardCamera) {
    const Vec2 finger = ErrorReport::ToCurrentScreen(Vec2Int(frame.x.value_or(0), frame.y.value_or(0)));
    _board.Link.CheckAndAddToLink(*_board.boardCamera, _board.BoardState, _board.SelectedSuperPower, true, finger);
    if (frame.methodType == LinkStay) _board.SuperPowers.CheckAndDisableSuperPowerUsageOnMouseDown(finger);
  }
  return true;
}

// Looks at the front booster alone. One with linkCount 5 and continueCount 1 is not due after five
// links until ContinueAsRecorded has raised _continueCount to 1.
bool ReportReplay::IsBoosterDue() const {
  const auto& boosters = ErrorReport::ErrorReportJson.setUp.boosters;
  return ErrorReport::IsActiveTest && !boosters.empty() && boosters.front().linkCount <= _board.LinkCount &&
         boosters.front().continueCount <= _continueCount;
}

void ReportReplay::PlaceRecordedBoosters() {
  auto& boosters = ErrorReport::ErrorReportJson.setUp.boosters;
  while (IsBoosterDue()) {
    const ErrorReport::Booster booster = boosters.front();
    // Leaves the booster in the list; ResumeAfterContinue tries again in the next frame.
    if (booster.continueCount > 0 && booster.time > _clock + TimeRounding) return;  // it may open a curtain
    // Removed before the cell is looked up, so a booster whose cell has no piece is dropped and
    // the loop still ends.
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
  // Must be raised before the boosters are placed, as both Step and IsBoosterDue compare it.
  ++_continueCount;
  _board.ChangeBoardState(BoardState::BoosterDistribution);
  return true;
}

// The boosters of a continue come before the player's turn, which may begin with a shuffle.
void ReportReplay::ResumeAfterContinue() {
  PlaceRecordedBoosters();
  // A booster that is still due here waits for its time, so the board stays in BoosterDistribution
  // and Step calls this again.
  if (!IsBoosterDue()) _board.ChangeBoardState(BoardState::UserControl);
}
