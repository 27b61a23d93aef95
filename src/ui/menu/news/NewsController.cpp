/*
 * Fetches announcements and keeps those that fit the player's level. CollectAnnouncements sends
 * the query unless the last success is too recent, and OnAnswer filters, sorts and stores the
 * result before it sends NewsDataFetched. The button and the popup read the stored list and never
 * ask the backend themselves. All state is static and is emptied through the registered reset.
 */
#include "ui/menu/news/NewsController.h"

#include <algorithm>

#include "engine/data/Record.h"
#include "engine/device/DeviceFacts.h"
#include "engine/text/Characters.h"
#include "engine/text/Terms.h"
#include "foundation/managers/StaticReset.h"
#include "foundation/signals/MainMenuSignals.h"
#include "player/GlobalSaveData.h"
#include "sdk/backend/BackendServiceManager.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/util/TimeManager.h"
#include "sdk/core/util/UserUtils.h"
#include "ui/menu/news/NewsData.h"

namespace {

const StaticReset newsReset(&NewsController::ResetStaticVariables);

// The variable names here must match the keys that CollectAnnouncements fills in, and level has to
// be a whole number.
constexpr const char* GetInGameAnnouncementQuery =
    "query getInGameAnnouncement($lang: String!,$platform: String!, $country: String!, $appVersion: String!, "
    "$level: Int!) {\n"
    "    getInGameAnnouncement(lang :$lang,platform: $platform, country: $country, appVersion: $appVersion, "
    "level: $level)}";

// The player's level stands on the left of the comparison. With lessThan and a filter of 20, level
// 19 passes and level 20 does not. An operator not listed here hides the announcement, while an
// empty one lets it through.
bool IsForLevel(const NewsData& news, int level) {
  const std::string& comparison = news.levelFilterOperator;
  if (comparison == "equal") return level == news.levelFilter;
  if (comparison == "notEqual") return level != news.levelFilter;
  if (comparison == "lessThan") return level < news.levelFilter;
  if (comparison == "lessThanInclusive") return level <= news.levelFilter;
  if (comparison == "greaterThan") return level > news.levelFilter;
  if (comparison == "greaterThanInclusive") return level >= news.levelFilter;
  return comparison.empty();
}

}  // namespace

void NewsController::CollectAnnouncements() {
  if (TimeManager::IsRecent(_lastFetchedAnnouncementsDate, std::chrono::minutes(FetchCooldownInMinutes))) return;
  const BackendServiceManager::Variables variables{{"platform", "ANDROID"},
                                                   {"lang", Engine::ToUpper(Engine::Terms::Current().Language())},
                                                   {"country", Engine::ToUpper(UserUtilsSave::CountryCode)},
                                                   {"appVersion", Engine::DeviceFacts::Version},
                                                   {"level", GlobalSaveData::Level()}};
  MarketingSDK::BackendServiceManager().SendQueryForJson<std::vector<NewsData>>(
      "getInGameAnnouncement", GetInGameAnnouncementQuery, &NewsController::OnAnswer, variables);
}

void NewsController::OnAnswer(bool success, const std::vector<NewsData>& announcements) {
  // A failure keeps the old list and the old date, so the next call may try again without waiting
  // for the cooldown.
  if (!success) return;
  _lastFetchedAnnouncementsDate = TimeManager::GetSystemTime();
  _newsDatas.clear();
  // The level is read again here, as the player may have moved on since the query was sent.
  for (const NewsData& news : announcements)
    if (IsForLevel(news, GlobalSaveData::Level())) _newsDatas.push_back(std::make_shared<NewsData>(news));
  // Newest first. Announcements with equal dates keep the order in which the backend sent them.
  std::stable_sort(_newsDatas.begin(), _newsDatas.end(),
                   [](const auto& a, const auto& b) { return a->updatedAt > b->updatedAt; });
  // Sent last, since listeners read the finished list at once. It goes out for an empty list too,
  // so that the button can disappear.
  Signals::Get<NewsDataFetched>().Dispatch();
}

void NewsController::ResetStaticVariables() {
  _newsDatas.clear();
  // The date has to go with the list, or the cooldown could leave the list empty for up to an
  // hour.
  _lastFetchedAnnouncementsDate = {};
}
