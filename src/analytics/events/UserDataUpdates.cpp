// The operations of TallymetricEventHelper that keep the user data current.
#include "analytics/TallymetricEventHelper.h"
#include "analytics/events/KnotwellUserData.h"
#include "events/progressive/PlayerEventSaveData.h"
#include "meta/rewards/PlayerHealthManager.h"
#include "meta/rewards/PlayerHealthRemoteConfigs.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/analytics/CrashMonitoringManager.h"
#include "sdk/core/analytics/tallymetric/TallymetricManager.h"
#include "sdk/core/services/HelpDeskManager.h"
#include "social/leaderboards/EndlessLeagueManager.h"

using namespace TallymetricHelper::Events;

namespace {

// Reported in place of the real number of hearts while unlimited time remains.
constexpr int HeartsWhileUnlimited = 999;

// Shared with the platform. Both are null before the first Initialize.
std::shared_ptr<KnotwellUserData> fullUserData;
// Initialize creates the two together, so a test of fullUserData is enough before either is used.
std::shared_ptr<KnotwellLiteUserData> liteUserData;

// A new player gets the first lives and stars a little later than the first events are sent.
int ReportedHearts() {
  // Unlimited time comes first and hides the saved health, whatever that is.
  if (PlayerHealthManager::UnlimitedRemainingTime() > 0) return HeartsWhileUnlimited;
  const int health = PlayerHealthSaveData::_playerHealth;
  // A negative value means that no health has been given yet, and the maximum is reported instead.
  // With a maximum of 5, a saved -1 is reported as 5, while a saved 0 stays 0.
  return health < 0 ? PlayerHealthRemoteConfigs::GetMaxPlayerHealth() : health;
}

// Tells those who read about a player's problems.
void ReportLevel() {
  // Reads the saved level, not a parameter. The save must already hold the new level when
  // UpdateUserDataLevel is called, or these services receive the old one.
  const std::string level = Engine::ToText(GlobalSaveData::_level);
  MarketingSDK::HelpDesk().AddCustomIssueField("level", "sl", level);
  MarketingSDK::CrashMonitoring().SetCustomKey("Level", level);
}

}  // namespace

void TallymetricEventHelper::Initialize() {
  const int level = GlobalSaveData::_level, experience = PlayerEventSaveData::_progressAmount;
  // A star count below 0, as before the first stars are given, is reported as 0.
  fullUserData = std::make_shared<KnotwellUserData>(
      GlobalSaveData::_playerGold, std::max(GlobalSaveData::_playerStar, 0), ReportedHearts(), level, experience);
  liteUserData = std::make_shared<KnotwellLiteUserData>(level, experience);
  // The objects are new after each Initialize and must be handed over again; otherwise later
  // updates would change objects that the platform does not hold.
  SetKnotwellUserData();
  ReportLevel();
}

void TallymetricEventHelper::SetKnotwellUserData() { SetUserData(fullUserData, liteUserData); }

void TallymetricEventHelper::SetUserData(std::shared_ptr<UserData> userData,
                                         std::shared_ptr<UserDataLite> userDataLite) {
  MarketingSDK::Tallymetric().SetUserData(userData, userDataLite);
}

void TallymetricEventHelper::UpdateUserDataGold(std::int64_t gold) {
  if (fullUserData) fullUserData->gold.currency_amount = gold;
  // Hearts can change as time passes, when an unlimited period runs out, so the other updates
  // refresh them too.
  UpdateUserDataHealth();
}

void TallymetricEventHelper::UpdateUserDataStar(int star) {
  if (fullUserData) fullUserData->star.currency_amount = star;
  UpdateUserDataHealth();
}

void TallymetricEventHelper::UpdateUserDataHealth() {
  if (fullUserData) fullUserData->heart.property_amount = ReportedHearts();
}

void TallymetricEventHelper::UpdateUserDataLevel(int level) {
  if (!fullUserData) return;
  // Writes the same level to the full and the lite data, so the two cannot differ.
  fullUserData->level.property_amount = liteUserData->level.property_amount = level;
  UpdateUserDataHealth();
  ReportLevel();
}

void TallymetricEventHelper::UpdateUserDataExperience(int experience) {
  if (!fullUserData) return;
  fullUserData->experience.property_amount = experience;
  liteUserData->experience = fullUserData->experience;
  UpdateUserDataHealth();
}

void TallymetricEventHelper::UpdateUserDataEndlessLeagueInfo() {
  if (!fullUserData) return;
  // Starts from default values, so a player who has left the league loses the earlier season,
  // score and level index.
  EndlessLeagueUserData values;
  if (EndlessLeagueManager::IsInEndlessLeague()) {
    values.is_endless = true;
    // The league data may be missing even in the league; the season id then keeps its default
    // while the score and level index are still filled.
    if (const auto league = EndlessLeagueManager::GetEndlessLeagueData())
      values.endless_league_season_id = league->seasonID;
    values.total_score = EndlessLeagueManager::GetMyScore();
    values.endless_league_level_index = GlobalSaveData::_endlessLeagueLevelIndex;
  }
  // Assigning through the base type replaces the league part alone and leaves gold, hearts, level
  // and the other fields as they are.
  static_cast<EndlessLeagueUserData&>(*fullUserData) = values;
  static_cast<EndlessLeagueUserData&>(*liteUserData) = values;
  UpdateUserDataHealth();
}
