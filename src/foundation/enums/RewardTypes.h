/*
 * Gives names to the numbers that stand for rewards, missions and chest kinds, and describes them
 * with Boost so that code can turn a value into its name and back. Apart from the missions, the
 * enums count up from 0 in the order written, so a name put in the middle shifts the numbers after
 * it.
 */
#pragma once
#include "engine/base/Describe.h"

namespace Game::EventSystem::ProgressiveEvent {

// None is 0, Gold 1, Chest 15 and DoubleBoosterTimed 20.
BOOST_DEFINE_ENUM_CLASS(EventRewardType, None, Gold, PropellerBooster, PropellerBoosterTimed, RocketBooster,
                        RocketBoosterTimed, BombBooster, BombBoosterTimed, ColorBlasterBooster,
                        ColorBlasterBoosterTimed, TileBreakerPower, RowBreakerPower, ColumnBreakerPower, ColorBlaster,
                        UnlimitedHealthBooster, Chest, Star, MaxHealth, Health, Move, DoubleBoosterTimed)

enum class EventMissionType {
  // The numbers are fixed, and 0 is no mission. Creating, using and destroying list the four
  // pieces in the same order, four apart: CreateBomb is 8, UseBomb 12, DestroyWithBomb 16.
  CreatePropeller = 6,
  CreateRocket = 7,
  CreateBomb = 8,
  CreateColorBlaster = 9,
  UsePropeller = 10,
  UseRocket = 11,
  UseBomb = 12,
  UseColorBlaster = 13,
  DestroyWithPropeller = 14,
  DestroyWithRocket = 15,
  DestroyWithBomb = 16,
  DestroyWithColorBlaster = 17,
  DestroyGreenPiece = 1001,
  DestroyYellowPiece = 1002,
  DestroyBluePiece = 1003,
  DestroyRedPiece = 1004,
  DestroyPurplePiece = 1005
};
// Repeats the names above: a mission missing here still compiles but has no description.
BOOST_DESCRIBE_ENUM(EventMissionType, CreatePropeller, CreateRocket, CreateBomb, CreateColorBlaster, UsePropeller,
                    UseRocket, UseBomb, UseColorBlaster, DestroyWithPropeller, DestroyWithRocket, DestroyWithBomb,
                    DestroyWithColorBlaster, DestroyGreenPiece, DestroyYellowPiece, DestroyBluePiece, DestroyRedPiece,
                    DestroyPurplePiece)

}  // namespace Game::EventSystem::ProgressiveEvent

namespace Game::MenuRewards {

// There is no None here, so a zeroed value means Gold.
BOOST_DEFINE_ENUM_CLASS(MenuRewardsType, Gold, LevelEndProgressiveEvent, ProgressiveEventEarn, BoardElementEarn,
                        RushEventProgress, UnlimitedHealth, LevelEndStar, BadgeRaceEventProgress,
                        TeamProgressiveEventProgress, PiggyBank, TeamBattleEventProgress, JourneyPassEvent,
                        WinStreakEvent, GoldenProfile, MaxHealth, TeamGift, DoubleColorBlasterEvent, TriplePlaneEvent,
                        FloatingRewards, LevelRace, Health, DoubleBooster, PopupRewardEarn)

BOOST_DEFINE_ENUM_CLASS(MenuRewardsAcquireType, None, Default, PiggyBank, ChestGold, ChestSilver, ChestBronze)

}  // namespace Game::MenuRewards

namespace UI::Popups::Chest::Animation {

// The names are in lower case, and so is the text made from them.
BOOST_DEFINE_ENUM_CLASS(ChestRewardType, none, gold, silver, bronze)

}  // namespace UI::Popups::Chest::Animation
