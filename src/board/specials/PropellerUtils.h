/*
 * Declares stateless helpers for a propeller strike: the cells hit along with its target under
 * each effect type, and a total priority for a whole row or column.
 */
#pragma once
#include "board/grid/BoardCell.h"

// What the strike of a propeller also hits.
BOOST_DEFINE_ENUM_CLASS(ProjectileEffectType, Single, Neighbour, Horizontal, Vertical, HorizontalAndVertical,
                        BombSquare)

class PropellerUtils {
 public:
  static BoardCells GetPropellerInDirectlyEffectedBoardCells(const BoardCell& boardCell,
                                                             ProjectileEffectType projectileEffectType);
  static int GetRowTotalPropellerPriorityValue(int row);
  static int GetColumnTotalPropellerPriorityValue(int column);
};
