#pragma once
#include <cstddef>

class BoardManager;

// Feeds the input of a recorded error report to the board. The game runs the recorded frames with their
// recorded lengths; a frame with input that the board is not ready for is repeated until it is.
class ReportReplay {
 public:
  explicit ReportReplay(BoardManager& board) : _board(board) {}

  void Reset();
  void Step();
  void PlaceRecordedBoosters();  // those that had been placed after the current number of links and continues
  bool ContinueAsRecorded();     // true when the player bought extra moves at this point
  float LevelTime() const;       // seconds since the level was built

 private:
  bool IsBoosterDue() const;
  void ResumeAfterContinue();
  bool PlayNextFrame();
  void AdvanceClock();
  bool WaitsFor(float frameTime, bool isBoardReady);
  bool PlaySuperPowerFrame();
  bool PlayLinkFrame();

  BoardManager& _board;
  std::size_t _lastLinkFrameIndex = 0, _lastSuperPowerFrameIndex = 0;
  double _clock = 0;            // the recording's time
  std::size_t _frameCount = 0;  // recorded frames that have been run
  bool _isHeld = false;         // the board was not ready for this frame's input
  int _continueCount = 0;
};
