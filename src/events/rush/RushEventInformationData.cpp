/*
 * Keeps a rush race: the player, the bots, the times and the claim. Points the player earns also
 * drive the bots, and the ranks are worked out from the points at every call instead of being
 * stored. IsWon can be true before the end, whereas CanPlayerGetRewards waits for the finished
 * state and an unclaimed win. The saved WonRaces, keyed by claimId, remember which rewards were
 * taken.
 */
#include "events/rush/RushEventInformationData.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/base/Random.h"
#include "events/rush/RushEventRemoteSettings.h"
#include "events/rush/RushEventSaveData.h"
#include "meta/rewards/DoubleRewardsManager.h"
#include "player/PlayerUtils.h"
#include "sdk/core/util/TimeManager.h"

namespace {

struct RushBotSettings {
  float MinStart = 0, MaxStart = 0, Multiplier = 0;
};

RushBotSettings SettingsOfBot(RushEventRaceBotType type) {
  using R = RushEventRemoteSettings;
  switch (type) {
    case RushEventRaceBotType::Winner:
      return {R::RushBotBaseStartPointWinnerMin, R::RushBotBaseStartPointWinnerMax, R::RushBotPointModifierWinner};
    case RushEventRaceBotType::Runner:
      return {R::RushBotBaseStartPointRunnerMin, R::RushBotBaseStartPointRunnerMax, R::RushBotPointModifierRunner};
    case RushEventRaceBotType::Boomer:
      return {R::RushBotBaseStartPointBoomerMin, R::RushBotBaseStartPointBoomerMax, R::RushBotPointModifierBoomer};
    case RushEventRaceBotType::Loser:
      return {R::RushBotBaseStartPointLoserMin, R::RushBotBaseStartPointLoserMax, R::RushBotPointModifierLoser};
  }
  // A type outside the enumeration, such as a bad number from a save, gets zeros for its start and
  // its multiplier.
  return {};
}

// A damaged save may hold more points than the game can count.
int WholePoints(double points) {
  using Limits = std::numeric_limits<int>;
  // Clamped before the cast, because converting a double beyond the range of int is undefined.
  // 12.9 gives 12, -0.5 gives -1, and 1e12 gives the largest int.
  return static_cast<int>(std::clamp<double>(std::floor(points), Limits::min(), Limits::max()));
}

}  // namespace

int RushEventPlayerInformation::GetPlayerPoint() const { return WholePoints(playerPoint); }
int RushEventPlayerInformation::GetLastGain() const { return WholePoints(playerLastPoint); }
// The sum is rounded once: 10.6 + 0.5 gives 11, where rounding each part would give 10.
int RushEventRaceBotPlayerInformation::GetPlayerPoint() const { return WholePoints(playerPoint + startPoint); }

float RushEventRaceBotPlayerInformation::GetRaceBotStartPoint() const {
  const RushBotSettings settings = SettingsOfBot(rushEventRaceBotType);
  // Each call draws anew, so a bot's start has to be stored by whoever asks for it.
  return Engine::Random().Range(settings.MinStart, settings.MaxStart);
}

float RushEventRaceBotPlayerInformation::GetRaceBotBehaviourMultiplier() const {
  return SettingsOfBot(rushEventRaceBotType).Multiplier;
}

void RushEventInformationData::ResetData() {
  RushEventInformationData fresh;
  // Only the player's entry survives. Everything else returns to its default, including fields
  // added later, because the whole object is replaced.
  fresh.rushEventMyPlayerInformation = rushEventMyPlayerInformation;
  *this = std::move(fresh);
}

void RushEventInformationData::Initialize(DateTime joinTime, RushEventState state, int durationSeconds,
                                          RushEventPlayerInformation player,
                                          std::vector<RushEventRaceBotPlayerInformation> bots,
                                          std::vector<PieceType> rewardPieceTypes) {
  rushEventState = state;
  rushEventJointDateTime = joinTime;
  rushEventEndDateTime = joinTime + std::chrono::seconds(durationSeconds);
  rushEventMyPlayerInformation = std::move(player);
  rushEventBotPlayerInformations = std::move(bots);
  rushEventRewardPieceTypes = std::move(rewardPieceTypes);
  // The new race must not find the claim of the one before it in WonRaces.
  claimId.clear();
}

std::vector<const RushEventPlayerInformation*> RushEventInformationData::GetAllPlayers() const {
  std::vector<const RushEventPlayerInformation*> players;
  // Bots go in before the player and the sort is stable, so on equal points the bot stays ahead:
  // the player must have more to be first. The pointers lead into this object and hold only until
  // its players are replaced.
  for (const RushEventRaceBotPlayerInformation& bot : rushEventBotPlayerInformations) players.push_back(&bot);
  if (rushEventMyPlayerInformation) players.push_back(&*rushEventMyPlayerInformation);
  std::stable_sort(players.begin(), players.end(),
                   [](const auto* a, const auto* b) { return a->GetPlayerPoint() > b->GetPlayerPoint(); });
  return players;
}

int RushEventInformationData::GetMyPlayerRank() const {
  const auto players = GetAllPlayers();
  const auto mine = std::find_if(players.begin(), players.end(), [this](const auto* one) { return IsMyPlayer(*one); });
  // Without an entry of the player the search ends behind the list, so four bots give rank 5.
  return static_cast<int>(mine - players.begin()) + 1;
}

bool RushEventInformationData::IsMyPlayer(const RushEventPlayerInformation& entry) const {
  // Compares addresses, not contents, so a copy of the player's entry is not recognised.
  return rushEventMyPlayerInformation && &entry == &*rushEventMyPlayerInformation;
}

std::string RushEventInformationData::GetShownName(const RushEventPlayerInformation& entry) const {
  return IsMyPlayer(entry) ? Game::Common::Utils::ShownUsername() : entry.playerName;
}

void RushEventInformationData::IncreaseMyPlayerPoint(int score) {
  if (!rushEventMyPlayerInformation) return;
  // Doubled before it is shared, so a score of 10 reaches the bots as 20 as well.
  const float gain = static_cast<float>(score) * (DoubleRewardsManager::IsDoubleRewardsActive() ? 2.0f : 1.0f);
  rushEventMyPlayerInformation->AddPoint(gain);
  for (RushEventRaceBotPlayerInformation& bot : rushEventBotPlayerInformations) bot.UpdateRaceBotPoint(gain);
}

bool RushEventInformationData::IsWon() const {
  const auto canCatchUp = [](const auto& bot) { return bot.GetRaceBotBehaviourMultiplier() > 1; };
  // A bot with a multiplier above 1, say 1.2, keeps the race open even while the player leads.
  // Without such a bot, or once the race is finished, the first rank is enough.
  const bool isOpen =
      rushEventState != RushEventState::Finished && std::ranges::any_of(rushEventBotPlayerInformations, canCatchUp);
  return !isOpen && GetMyPlayerRank() == 1;
}

bool RushEventInformationData::CanPlayerGetRewards() const {
  const bool hasJoined = rushEventJointDateTime != DateTime();  // the event days may have ended before
  // Looked up with find, because [] would add an entry for a race that was merely asked about. A
  // missing entry counts as unclaimed.
  const auto won = RushEventSaveData::WonRaces.find(claimId);
  const bool isClaimed = won != RushEventSaveData::WonRaces.end() && won->second;
  return rushEventState == RushEventState::Finished && hasJoined && !isClaimed && GetMyPlayerRank() == 1;
}

void RushEventInformationData::SetRewardClaimed() {
  // Marks the claim and the player's having seen the finish in one step; [] creates the entry if
  // there is none.
  RushEventSaveData::WonRaces[claimId] = isFinishedStateObservedFromUser = true;
}

void RushEventInformationData::CatchUpWithClock() {
  const auto ahead = rushEventJointDateTime - TimeManager::GetUtcTime();
  if (ahead.count() <= 0) return;
  // A join time in the future means the clock was set back. Both times move by the same amount, so
  // the duration holds: joined at 12:10 and ending at 13:10, with the clock at 12:00, becomes
  // 12:00 and 13:00. Unshifted, 70 minutes would remain of a race of 60.
  rushEventJointDateTime -= ahead;
  rushEventEndDateTime -= ahead;
}

std::chrono::microseconds RushEventInformationData::GetRemainingTimeForRushEvent() const {
  // Past the end the difference is negative, and 0 is returned instead.
  return std::max(rushEventEndDateTime - TimeManager::GetUtcTime(), std::chrono::microseconds(0));
}
