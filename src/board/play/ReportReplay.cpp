/*
 * Replays the recorded frames of an error report against the live board. Step first applies the
 * super power choices that are due, then the touches. Two indices remember how far each list has
 * been consumed, so a frame is not taken twice until Reset rewinds them.
 */
#include "board/play/ReportReplay.h"

#include "app/debug/ErrorReport.h"
#include "board/play/BoardManager.h"

float ReportReplay::LevelTime() const { return static_cast<float>(Time::Now() - _board.LevelStartTime); }

void ReportReplay::Step() {
  constexpr float start = 1;
  if (!ErrorReport::IsActiveTest ||
      (_board.BoardState != BoardState::UserControl && _board.BoardState != BoardState::SuperPowerSelected))
    return;
  // The replay clock runs one second behind the level time: a frame stamped 2.0 is due once
  // LevelTime() exceeds 3.0.
  const float now = LevelTime() - start;

  const auto& choices = ErrorReport::ErrorReportJson.superPowerFrames;
  // Stops at the first frame that is not yet due, so the list has to be in ascending order of
  // time.
  while (_lastSuperPowerFrameIndex < choices.size() && choices[_lastSuperPowerFrameIndex].time < now) {
    const ErrorReport::SuperPowerFrame& frame = choices[_lastSuperPowerFrameIndex++];
    if (frame.methodType == ErrorReport::SuperPowerMethod::Selected)
      _board.SuperPowers.SuperPowerSelected(frame.superPowerType.value_or(SuperPowerType()));
    else
      _board.SuperPowers.SuperPowerDeSelected();
  }

  const auto& touches = ErrorReport::ErrorReportJson.linkFrames;
  while (_lastLinkFrameIndex < touches.size() && touches[_lastLinkFrameIndex].time < now) {
    const ErrorReport::LinkFrame& frame = touches[_lastLinkFrameIndex++];
    const Vec2 finger(static_cast<float>(frame.x.value_or(0)), static_cast<float>(frame.y.value_or(0)));
    if (frame.methodType == ErrorReport::LinkMethod::LinkDown) _board.IsTakingBoardInput = true;
    // The index has already moved on, so a touch skipped here is dropped for good rather than
    // retried in a later step.
    if (!_board.Input.CanTakeInputForBoard() && frame.methodType != ErrorReport::LinkMethod::LinkDown) continue;
    if (frame.methodType == ErrorReport::LinkMethod::LinkUp) {
      _board.IsTakingBoardInput = false;
      _board.FinishLink();
    } else if (_board.boardCamera) {
      _board.Link.CheckAndAddToLink(*_board.boardCamera, _board.BoardState, _board.SelectedSuperPower, true, finger);
      if (frame.methodType == ErrorReport::LinkMethod::LinkStay)
        _board.SuperPowers.CheckAndDisableSuperPowerUsageOnMouseDown(finger);
    }
  }
}
