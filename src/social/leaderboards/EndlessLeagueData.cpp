/*
 * Works out what the records of the league's answers mean for the game. Scores from the backend
 * are brought into the range of int, and the player's own entry also gains the points still
 * waiting in EndlessLeagueSaveData. The ToString methods join the fields with dashes.
 */
#include "social/leaderboards/EndlessLeagueData.h"

#include <algorithm>
#include <limits>

#include "engine/data/Record.h"
#include "foundation/economy/CappedSum.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/util/UserUtils.h"
#include "social/leaderboards/EndlessLeagueSaveData.h"

using Game::EventSystem::ProgressiveEvent::EventRewardType;

static const SaveDefinitionClass<EndlessLeagueSaveData> endlessLeagueSave(SaveFieldType::OfServer);

bool EndlessLeaguePlayerData::IsPlayer() const { return userid == UserUtils::UserId(); }

int EndlessLeaguePlayerData::CountedScore() const {
  // A negative score counts as 0, and one of 3,000,000,000 becomes 2,147,483,647 instead of
  // wrapping round in the cast.
  return static_cast<int>(std::clamp<std::int64_t>(score, 0, std::numeric_limits<int>::max()));
}

int EndlessLeaguePlayerData::GetScore() const {
  return IsPlayer() ? CappedSum(CountedScore(), EndlessLeagueSaveData::WaitingScore) : CountedScore();
}

std::string EndlessLeaguePlayerTeamData::ToString() const {
  return Format("{}-{}-{}-{}", teamID, teamLogo, teamName, teamType);
}

std::string EndlessLeaguePlayerData::ToString() const {
  return Format("{}-{}-{}-{}", userid, userName, GetScore(), isBot ? "True" : "False");
}

std::string EndlessLeaguePrevLeaderboardData::ToString() const {
  std::string lines;
  for (const EndlessLeaguePlayerData& player : leagueScoreList) lines += player.ToString() + "\n";
  return lines;
}

Game::MenuRewards::EventTypeAmount EndlessLeagueRewardData::GetTypeAndAmount() const {
  // Any reward name other than these two, even an empty one, gives gold.
  const auto type = reward == "colorBlasterBooster" ? EventRewardType::ColorBlasterBooster
                    : reward == "bombBooster"       ? EventRewardType::BombBooster
                                                    : EventRewardType::Gold;
  return {type, count};
}
