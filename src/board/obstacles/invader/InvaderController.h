#pragma once
#include <vector>

#include "board/grid/BoardCell.h"
#include "board/obstacles/invader/InvaderObstacle.h"
#include "foundation/enums/GameState.h"

namespace Game {

// Keeps track of the invaders of a level and lets one of them spread after each turn in which none was hit.
class InvaderController {
 public:
  static void Initialize();  // once all cells of a level are filled
  static void Deinitialize();
  static void ResetStaticVariables();
  static int GetInitialInvaderCount();

 private:
  using InvaderObstacle = Obstacles::InvaderObstacle;
  struct Entry {
    Ref<InvaderObstacle> Invader;
    BoardCells Targets;
  };

  static void OnGameStateChanged(GameState oldState, GameState newState);
  static void Handle_OnTurnFinished(int turnId);
  static void Handle_OnInvaderTookDamage(int turnId, const Ref<InvaderObstacle>& invader);
  static void OnCarriedItemFreed(int itemId, const Ref<BoardCell>& cell);

  static void Register(const BoardCell& cell);
  static void ConfigureInvaders();
  static void UpdateMissionsAndStopWhenCleared();
  static BoardCells FindInvaderNeighbors(const BoardCell& cell);
  static void UpdateInvaders();
  static std::vector<Entry> SelectAvailableInvaders();
  static void SortInvadersByLowestPlace(std::vector<Entry>& invaders);
  static BoardCell* GetTargetBoardCell(BoardCells targets);
  static void MakeInvader(InvaderObstacle& parent, BoardCell& target);
  static InvaderObstacle& PlaceInvader(BoardCell& target);

  static inline std::vector<Entry> _invaders;  // those that can spread, in the order of registration
  static inline int _carriedInvadersCount = 0;
  static inline std::vector<int> _turnIds;  // turns in which an invader was hit
};

}  // namespace Game
