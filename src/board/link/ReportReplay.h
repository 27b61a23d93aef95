#pragma once
#include <cstddef>

class BoardManager;

// Feeds the input of a recorded error report to the board. A frame that the board is not ready for holds up the
// replay's clock, so a slower replay still makes the same moves.
class ReportReplay {
 public:
  explicit ReportReplay(BoardManager& board) : _board(board) {}

  void Reset();
  void Step();
  void PlaceRecordedBoosters();  // those that had been placed after the current number of links
  bool ContinueAsRecorded();     // true when the player bought extra moves at this point
  float LevelTime() const;       // seconds since the level was built

 private:
  bool PlayNextFrame();
  bool WaitsFor(float frameTime, bool isBoardReady);
  bool PlaySuperPowerFrame();
  bool PlayLinkFrame();

  BoardManager& _board;
  std::size_t _lastLinkFrameIndex = 0, _lastSuperPowerFrameIndex = 0;
  float _delay = 0;  // of the replay behind the recording
};
