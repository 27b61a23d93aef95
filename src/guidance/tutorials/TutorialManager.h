#pragma once
#include <vector>

#include "board/grid/BoardCell.h"
#include "foundation/managers/Singleton.h"

// Runs the tutorials of a level; none as yet.
class TutorialManager : public Singleton<TutorialManager> {
 public:
  static inline std::vector<int> TutorialLevels;  // levels with a menu tutorial. STAND-IN: never filled

  static bool IsRunning() { return Instance() && Instance()->IsInTutorial; }

  PieceType CachedSpecialPieceType = PieceType::None;  // the special piece that the next link is to make
  bool IsInTutorial = false;

  // The link that it asks for: its cells in their order, and how many are joined.
  std::vector<Vec2Int> TutorialCellLocations;
  BoardCells TutorialCellBoardCells;
  int TutorialLocationCurrentIndex = 0;
  bool IsSingleTapTutorial = false;
  bool IsActiveDynamicSpecialComboCheck = false;
  bool ShouldTriggerForcedSpecialTutorial = false;  // the next special piece is to be explained

  bool IsLinkingCorrectForForcedTutorial(Vec2Int /*location*/) const { return true; }
  bool InSpecialPieceComboTutorial() const { return false; }
  bool HasLevelElementTutorialInThisLevel(int /*itemId*/) const { return false; }
  bool IsTutorialFinishedForThisLevel() const { return true; }
  void ChangeForcedTutorialLocationCurrentIndex(int changeAmount) { TutorialLocationCurrentIndex += changeAmount; }
  void ResetTutorialLocationCurrentIndex() { TutorialLocationCurrentIndex = 0; }
  void SetTriggerForcedSpecialTutorial(bool value) { ShouldTriggerForcedSpecialTutorial = value; }
  void LinkFinishedOnTutorial() {}
  void ForceQuitTutorial() {}
  static void CheckForMetaLandingTutorial() {}
};
