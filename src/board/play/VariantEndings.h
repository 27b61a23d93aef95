#pragma once
#include <vector>

#include "board/grid/BoardCell.h"
#include "foundation/enums/RewardTypes.h"

class BoardManager;
struct DiffInfo;

// Handles the alternatives to the ordinary level end: continuing a lost level with extra moves, leaving a bonus level
// early, and winning or losing a connect-items level.
class VariantEndings : public Tracked {
 public:
  explicit VariantEndings(BoardManager& board) : _board(board) {}

  // Adds the moves and puts as many of the reward boosters on the board as there is room for.
  void ContinueWithExtraMove(int extraMoveCount,
                             const std::vector<Game::EventSystem::ProgressiveEvent::EventRewardType>& eventRewardTypes,
                             const DiffInfo& diffInfo);
  void CheckAllColumnsStabilizationForBonusLevelEarlyQuit();

  // For connect-items levels.
  void SwitchToOutOfMove();
  void SwitchToSuccess();
  void OnConnectItemGameModeCrossMarkRequested(Vec3 position, float displayDuration);
  void HideCrossMark();

 private:
  void PlaceReward(const BoardCell& boardCell, PieceType type, bool isLast);
  void ResumePlay();
  void AnnounceConnectLevelWin();

  BoardManager& _board;
  int _crossMarkRequestCount = 0;
};
