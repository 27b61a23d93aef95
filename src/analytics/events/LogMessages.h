#pragma once
#include "sdk/core/analytics/records/LogData.h"

namespace TallymetricHelper::Events {

using namespace TallymetricData;

// The message of the log type "user_tag".
struct UserTagMessageData : MessageData {
  explicit UserTagMessageData(std::string tag) : tag(std::move(tag)) {}

  std::string tag;

  ANALYTICS_RECORD(UserTagMessageData, (MessageData), (tag))
};

// The message of the log type "endless_league", sent for each level won in the league.
struct EndlessLeagueEventMessageData : MessageData {
  EndlessLeagueEventMessageData(int endlessLeagueSeasonId, int endlessLeagueLeagueId, std::string endlessLeagueGroupId,
                                std::string levelId, int score, int totalScore, int currentRanking)
      : endless_league_season_id(endlessLeagueSeasonId),
        endless_league_league_id(endlessLeagueLeagueId),
        endless_league_group_id(std::move(endlessLeagueGroupId)),
        level_id(std::move(levelId)),
        score(score),
        total_score(totalScore),
        current_ranking(currentRanking) {}

  int endless_league_season_id;
  int endless_league_league_id;
  std::string endless_league_group_id;
  std::string level_id;
  int score;
  int total_score;
  int current_ranking;

  ANALYTICS_RECORD(EndlessLeagueEventMessageData, (MessageData),
                   (endless_league_season_id, endless_league_league_id, endless_league_group_id, level_id, score,
                    total_score, current_ranking))
};

// The message of the log type "native_sound_status": whether the device is not muted.
struct NativeSoundMessageData : MessageData {
  explicit NativeSoundMessageData(bool isNativeSoundOpen) : is_native_sound_open(isNativeSoundOpen) {}

  bool is_native_sound_open;

  ANALYTICS_RECORD(NativeSoundMessageData, (MessageData), (is_native_sound_open))
};

}  // namespace TallymetricHelper::Events
