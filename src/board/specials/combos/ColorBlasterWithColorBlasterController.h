#pragma once
#include "board/specials/combos/ComboColorBlasterController.h"

class ColorBlasterSpineController;

// Two colour blasters hit every cell of the board, ring by ring. During the double colour blaster event they do it
// twice.
class ColorBlasterWithColorBlasterController : public ComboColorBlasterController {
 public:
  // Set while the combo runs; paint buckets do not repaint then.
  static inline bool IsColorBlasterWithColorBlasterActive = false;
  static void ResetColorBlasterWithColorBlasterStaticProperties() { IsColorBlasterWithColorBlasterActive = false; }

  // Includes inactive cells. The nearest ring has step 1.
  BoardCellExplosionMetas GetBoardCellExplosionMetas(Vec2Int location) override;
  static BoardCells GetAllActiveBoardCells(Vec2Int location);  // except the one at the location

 protected:
  void OnActivate(const ComboPtr& combo) override;

 private:
  struct DoubleBlast;
  using BlastPtr = std::shared_ptr<DoubleBlast>;

  static void StartColorBlasterSpineAnimation(ColorBlasterSpineController& colorBlasterSpineController,
                                              Vec2Int location);
  static void OperateColorBlasterWithColorBlaster(const BlastPtr& blast);  // one pass
  static void Explode(const BlastPtr& blast);
  static void HitRing(const BlastPtr& blast, const BoardCellExplosionMetas& ring);
  static void OnPassCompleted(const BlastPtr& blast);
  static void FinishAllExplosionTweenForColorBlasterWithColorBlaster(const Combo& combo,
                                                                     bool shouldFreeExplodingAndMergingBoardCell);
};
