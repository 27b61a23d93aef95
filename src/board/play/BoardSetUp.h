#pragma once
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

class BoardManager;
class Level;

// Builds the board of a level and slides it into view.
class BoardSetUp : public Tracked {
 public:
  explicit BoardSetUp(BoardManager& board) : _board(board) {}

  void PreCreateLevel();  // stops what is left of the previous level
  void CreateLevel(Level& level, bool isRetry);
  void UpdateBoardCellLevelBasedParams();
  void ResetBoardCamPos();  // after a screen shake
  void BackgroundFadeIn();

 private:
  void ResetLevelState();
  void CreateColumns(const Level& level);
  void ArrangeCamera();
  void Enter();
  void PlaceBoosters();
  void CountLevel(const Level& level, bool isRetry);

  BoardManager& _board;
  Vec3 _initialCameraPos;
  Engine::Tween _entry;  // the camera's slide to the board
};
