/*
 * Names the states of the board as fixed numbers, with None at -1 below the rest.
 */
#pragma once
#include "engine/base/Describe.h"

namespace Game::Enum {

enum class BoardState {
  None = -1,
  NotInBoardPlay = 0,
  BoosterDistribution = 1,
  UserControl = 2,
  Shuffle = 3,
  MissionCompleted = 4,
  MissionCompletedPieceConversion = 5,
  GameSuccess = 6,
  OutOfMove = 7,
  SuperPowerSelected = 8,
  Options = 9,
  InGamePurchase = 10,
  Shifting = 11,
  PropellerGeneration = 12
};
// A new state must be listed here as well, or Boost.Describe will not know its name.
BOOST_DESCRIBE_ENUM(BoardState, None, NotInBoardPlay, BoosterDistribution, UserControl, Shuffle, MissionCompleted,
                    MissionCompletedPieceConversion, GameSuccess, OutOfMove, SuperPowerSelected, Options,
                    InGamePurchase, Shifting, PropellerGeneration)

}  // namespace Game::Enum
