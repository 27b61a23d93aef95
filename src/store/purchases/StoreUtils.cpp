/*
 * Turns purchase catalogue records into what the store displays: price texts, reward records,
 * localised texts, badges and end times. Rewards take two steps:
 * GetIAPItemRewardsFromIAPProductData flattens a product into kinds and amounts, and
 * GetRewardsToShow groups such a list for display. The functions keep no state between calls; the
 * current language, the local time offset and the IAP catalogue are read afresh by each call that
 * needs them.
 */
#include "store/purchases/StoreUtils.h"

#include <algorithm>
#include <cctype>
#include <charconv>

#include "engine/text/Terms.h"
#include "foundation/utils/RewardKinds.h"
#include "meta/rewards/RewardGrants.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/iap/IAPManager.h"

namespace {

// Compares whole codes without regard to case, so "EN" finds "en" but "en-US" does not. Without a
// match the first entry serves as the default, so the order of the entries matters.
Iap::BundleContent FindBundleContent(const std::vector<Iap::BundleContent>& entries, std::string_view language) {
  // std::tolower is undefined for negative values other than EOF, hence the unsigned char
  // parameters.
  const auto isSameLetter = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
  for (const Iap::BundleContent& entry : entries)
    if (std::ranges::equal(entry.languageCode, language, isSameLetter)) return entry;
  return entries.empty() ? Iap::BundleContent() : entries.front();
}

// Empty text means None. Other text must be the described name of an enumerator, or the error is
// thrown.
template <class Enum>
Enum ParseCatalogueEnum(const std::string& text, const char* error) {
  Enum value = Enum::None;
  if (text.empty() || boost::describe::enum_from_string(text.c_str(), value)) return value;
  throw std::invalid_argument(error);
}

}  // namespace

std::string StoreUtils::GetPriceText(float price) {
  char text[128];
  double rounded = 0;
  std::from_chars(text, std::to_chars(text, std::end(text), price, std::chars_format::scientific, 6).ptr, rounded);
  return {text, std::to_chars(text, std::end(text), rounded, std::chars_format::fixed).ptr};
}

// 4.99 gives "$ 4.99" for USD and "4.99 TL" for TRY. An empty currency code gives a dash, whatever
// the price.
std::string StoreUtils::GetIAPCostText(float price, const std::string& currencyCode) {
  if (currencyCode.empty()) return "-";
  if (currencyCode == "USD") return "$ " + GetPriceText(price);
  return GetPriceText(price) + " " + (currencyCode == "TRY" ? "TL" : currencyCode);
}

IAPProductMeta StoreUtils::GetMeta(const Iap::ProductInfo& info) {
  return {static_cast<float>(info.meta.price), info.meta.currencyCode};
}

// An entry with count 2 and value 100 adds 200. A null record gives no rewards.
std::vector<IAPItemReward> StoreUtils::GetIAPItemRewardsFromIAPProductData(const IAPProductData* record) {
  std::vector<IAPItemReward> rewards;
  if (!record) return rewards;
  for (const Iap::ProductContent& entry : record->products)
    Game::Common::Utils::AddNamedReward(rewards, entry.userDataKey, entry.count * entry.value);
  return rewards;
}

std::vector<EventTypeAmount> StoreUtils::GetEvenTypeAmountsFromIAPItemRewards(
    const std::vector<IAPItemReward>& rewards) {
  std::vector<EventTypeAmount> entries;
  for (const auto& [type, amount] : rewards)
    if (type != EventRewardType::Move) entries.push_back({type, amount});
  return entries;
}

MenuRewardsDatas StoreUtils::GetRewardsToShow(const std::vector<IAPItemReward>& rewards, bool areTimesInSeconds) {
  const int timeUnitsPerMinute = areTimesInSeconds ? 60 : 1;
  // Lives are summed before the division, so two entries of 90 seconds show as 3 minutes and not
  // as 1 + 1. Timed board elements are converted one by one, and each keeps its own entry.
  int gold = 0, livesTime = 0;
  std::vector<EventTypeAmount> elements;
  for (const auto& [type, amount] : rewards) {
    if (type == EventRewardType::Gold) gold += amount;
    if (type == EventRewardType::UnlimitedHealthBooster) livesTime += amount;
    if (Game::Common::IsBoardElementReward(type))
      elements.push_back({type, Game::Common::IsTimedReward(type) ? amount / timeUnitsPerMinute : amount});
  }
  MenuRewardsDatas records;
  if (gold > 0) records.push_back(std::make_shared<HudRewardData>(MenuRewardsType::Gold, gold));
  if (livesTime > 0)
    records.push_back(
        std::make_shared<HudRewardData>(MenuRewardsType::UnlimitedHealth, livesTime / timeUnitsPerMinute));
  if (!elements.empty())
    records.push_back(std::make_shared<BoardElementEarnData>(MenuRewardsType::BoardElementEarn, 0, elements));
  return records;
}

bool StoreUtils::ContainBooster(const MenuRewardsDatas& records) {
  for (const std::shared_ptr<MenuRewardsData>& record : records)
    if (const auto* elements = dynamic_cast<const BoardElementEarnData*>(record.get()))
      for (const EventTypeAmount& entry : elements->EventRewardTypes)
        if (Game::Common::IsBoosterReward(entry.EventRewardType)) return true;
  return false;
}

Iap::BundleContent StoreUtils::GetBundleContentInfoForLanguage(const std::vector<Iap::BundleContent>& entries) {
  return FindBundleContent(entries, Engine::Terms::Current().Language());
}

Iap::BundleContent StoreUtils::GetBundleContentInfoForEnglish(const std::vector<Iap::BundleContent>& entries) {
  return FindBundleContent(entries, "en");
}

// Points into the record, so the result is valid only while the record lives and its badge list is
// unchanged.
const Iap::BadgeInfo* StoreUtils::GetFirstBadge(const IAPProductData* record) {
  return record && !record->badge.empty() ? &record->badge.front() : nullptr;
}

// Returns nullopt only for a null badge. With neither the current language nor English present the
// title is an empty string, so callers have two cases to handle. Codes are compared exactly here,
// unlike in FindBundleContent.
std::optional<std::string> StoreUtils::GetBadgeTitleFromContent(const Iap::BadgeInfo* badge) {
  if (!badge) return std::nullopt;
  std::string english;
  for (const Iap::BadgeContent& content : badge->contents) {
    if (content.lang == Engine::Terms::Current().Language()) return content.title;
    if (content.lang == "en") english = content.title;
  }
  return english;
}

// remainingTime counts from the arrival of the record and not from now, so the end does not slide
// with later calls.
DateTime StoreUtils::GetDisplayEndTimeForIAPProductData(const IAPProductData& record) {
  if (record.remainingTime == -1) return NoEndTime;
  return record.arrivalTime + Time::LocalOffset() + std::chrono::seconds(record.remainingTime);
}

Game::Store::BadgeType StoreUtils::ParseBadgeType(const std::string& text) {
  return ParseCatalogueEnum<Game::Store::BadgeType>(text, "Could not parse badge type");
}

Game::Store::BorderType StoreUtils::ParseBorderType(const std::string& text) {
  return ParseCatalogueEnum<Game::Store::BorderType>(text, "Could not parse border type");
}

bool StoreUtils::IsUnlimitedBooster(EventRewardType kind) {
  using enum EventRewardType;
  return kind == RocketBoosterTimed || kind == BombBoosterTimed || kind == ColorBlasterBoosterTimed;
}

bool StoreUtils::IsCountedBooster(EventRewardType kind) {
  using enum EventRewardType;
  return kind == RocketBooster || kind == BombBooster || kind == ColorBlasterBooster;
}

bool StoreUtils::IsSuperPower(EventRewardType kind) { return Game::Common::IsSuperPowerReward(kind); }

bool StoreUtils::DoesProductIdExist(const std::string& productId) {
  IAPProductData record;
  return MarketingSDK::IAP().TryGetIAPProductData(productId, record);
}
