#pragma once
#include <cstddef>

class BoardManager;

// Plays the touches of a recorded level again.
class ReportReplay {
 public:
  explicit ReportReplay(BoardManager& board) : _board(board) {}

  void Reset() { _lastLinkFrameIndex = _lastSuperPowerFrameIndex = 0; }
  void Step();
  float LevelTime() const;  // seconds since the level was built

 private:
  BoardManager& _board;
  std::size_t _lastLinkFrameIndex = 0, _lastSuperPowerFrameIndex = 0;
};
