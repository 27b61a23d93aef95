#pragma once
#include "engine/base/Describe.h"
#include "foundation/Names.h"

// These values are saved as numbers, and the manager names are the keys of the remote priority tables.
namespace Game::Enum {
BOOST_DEFINE_ENUM_CLASS(KnotwellEventType, None, RushEvent, BadgeRaceEvent, TeamProgressiveEvent, TeamBattleEvent,
                        JourneyPassEvent, WinStreakEvent, TriplePlane, DoubleColorBlaster, ChainRewardsEvent,
                        LevelRaceEvent)
}

// Foreshadow is the teaser of an event that is still locked.
BOOST_DEFINE_ENUM_CLASS(EventButtonShowType, Normal, Foreshadow)

BOOST_DEFINE_ENUM_CLASS(ManagerIdentifierName, WelcomeBackGift, MilestoneRewards, RateUsPop, LimitedTimeOffersBundle,
                        ChainRewardsEventType1, ChainRewardsEventType2, JourneyPassEvent, ProgressiveRewards, Team,
                        SuperPower, BadgeRaceEvent, PiggyBank, WinStreakEvent, TeamBattleEvent, TriplePlaneEvent,
                        DoubleColorBlasterEvent, RushEvent, LevelRace, SevenStreakEvent, MultiBundleOfferEvent,
                        TeamProgressiveEvent)
