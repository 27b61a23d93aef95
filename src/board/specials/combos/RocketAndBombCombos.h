#pragma once
#include "board/effects/skeletons/SpineTypes.h"
#include "board/specials/combos/SpecialComboPieceController.h"

// Two rockets clear the row and the column of the firing cell. Rocket spawners and propellers fire it without a merge.
class RocketWithRocketController : public SpecialComboPieceController {
 public:
  BoardCellExplosionMetas GetBoardCellExplosionMetas(Vec2Int location) override;

 protected:
  void OnActivate(const ComboPtr& combo) override;

 private:
  static void Blast(const ComboPtr& combo, bool isFiredByRocketSpawner);
};

// A rocket and a bomb clear three rows and three columns.
class RocketWithBombController : public SpecialComboPieceController {
 public:
  BoardCellExplosionMetas GetBoardCellExplosionMetas(Vec2Int location) override;
  static SpinePlayAnimationType GetSpinePlayAnimationType(const BoardCell& explodingBoardCell,
                                                          const BoardCells& otherPiecesBoardCells);

 protected:
  void OnActivate(const ComboPtr& combo) override;

 private:
  static void Charge(const ComboPtr& combo);
  static void Blast(const ComboPtr& combo);
};

// Two bombs clear a square that is one ring larger than that of a single bomb.
class BombWithBombController : public SpecialComboPieceController {
 public:
  BoardCellExplosionMetas GetBoardCellExplosionMetas(Vec2Int location) override;

 protected:
  void OnActivate(const ComboPtr& combo) override;

 private:
  static void Charge(const ComboPtr& combo);
  static void Blast(const ComboPtr& combo);
};
