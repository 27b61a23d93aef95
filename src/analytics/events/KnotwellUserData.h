/*
 * Defines the full and the lite snapshot of the player that go with the events. Both take their
 * endless-league members from one shared base, so code that fills those members can treat the two
 * alike. The constructors pair each number with its name, and the league members keep their
 * defaults until someone sets them.
 */
#pragma once
#include "sdk/core/analytics/records/UserData.h"

namespace TallymetricHelper::Events {

using namespace TallymetricData;

// The endless-league members of both kinds of user data.
struct EndlessLeagueUserData {
  bool is_endless = false;
  // Without a value, this and the next two members are omitted, whereas is_endless is written even
  // when false.
  std::optional<std::int64_t> endless_league_season_id;
  std::optional<std::int64_t> total_score;
  std::optional<int> endless_league_level_index;

  static constexpr Note Notes[] = {{"endless_league_season_id", OmitIfNull},
                                   {"total_score", OmitIfNull},
                                   {"endless_league_level_index", OmitIfNull}};
  BOOST_DESCRIBE_CLASS(EndlessLeagueUserData, (),
                       (is_endless, endless_league_season_id, total_score, endless_league_level_index), (), ())
};

// The game's full user data.
struct KnotwellUserData : UserData, EndlessLeagueUserData {
  // All five parameters have the same type, so only their order tells gold from stars or hearts.
  KnotwellUserData(std::int64_t goldAmount, std::int64_t stars, std::int64_t hearts, std::int64_t levelNumber,
                   std::int64_t experienceAmount)
      : UserData("knotwell"),
        gold{"gold", goldAmount},
        star{"star", stars},
        heart{"heart", hearts},
        level{"level", levelNumber},
        experience{"experience", experienceAmount} {}

  Currency gold, star;
  UserProperties heart, level, experience;
  ANALYTICS_RECORD(KnotwellUserData, (UserData, EndlessLeagueUserData), (gold, star, heart, level, experience))
};

// The game's lite user data, which has no balances.
struct KnotwellLiteUserData : UserDataLite, EndlessLeagueUserData {
  explicit KnotwellLiteUserData(std::int64_t levelNumber, std::optional<std::int64_t> experienceAmount = {})
      : UserDataLite("knotwell_lite"), level{"level", levelNumber} {
    // Tests whether a value was given, not its size: an experience of 0 is still recorded, and
    // only a missing one is omitted.
    if (experienceAmount) experience = {"experience", *experienceAmount};
  }

  UserProperties level;
  std::optional<UserProperties> experience;

  static constexpr Note Notes[] = {{"experience", OmitIfNull}};
  ANALYTICS_RECORD(KnotwellLiteUserData, (UserDataLite, EndlessLeagueUserData), (level, experience))
};

}  // namespace TallymetricHelper::Events
