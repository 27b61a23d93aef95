/*
 * Lists the kinds of tutorial and describes them for lookup by name.
 */
#pragma once
#include "engine/base/Describe.h"

// The kinds of tutorial.
enum class TutorialType : int {
  None,
  ForcedMechanics,
  ForcedSpecialPiece,
  ForcedSpecialPieceCombo,
  LevelElement,
  Booster,
  SuperPower,
  Propeller,
  TargetPanel,
  BonusLevel,
  TargetReminder
};
// Repeat each new kind here, or Boost.Describe will not know it.
BOOST_DESCRIBE_ENUM(TutorialType, None, ForcedMechanics, ForcedSpecialPiece, ForcedSpecialPieceCombo, LevelElement,
                    Booster, SuperPower, Propeller, TargetPanel, BonusLevel, TargetReminder)
