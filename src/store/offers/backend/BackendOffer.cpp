/*
 * Turns a backend answer's end time and rewards into the local time and capped amounts that a
 * saved offer holds.
 */
#include "store/offers/backend/BackendOffer.h"

#include <algorithm>
#include <cstdint>
#include <limits>

#include "engine/text/DateForms.h"
#include "meta/rewards/RewardGrants.h"

std::optional<DateTime> BackendOffer::ReadEndTime(const std::string& endTime) {
  const auto end = Engine::ReadDate(endTime, "yyyy-MM-dd HH:mm:ss +0000 UTC");
  if (!end) return {};
  // At UTC+2, 10:00 in the text becomes 12:00.
  return *end + Engine::Time::LocalOffset();
}

std::vector<EventTypeAmount> BackendOffer::ReadRewards(const std::vector<Game::Common::BackendRewardData>& rewards) {
  std::vector<EventTypeAmount> amounts;
  for (const auto& reward : rewards) {
    // Multiplied in 64 bits, since 50000 times 50000 exceeds an int; a product below zero becomes
    // 0.
    const std::int64_t amount = std::int64_t{reward.value} * reward.count;
    Game::Common::Utils::AddNamedReward(
        amounts, reward.key, static_cast<int>(std::clamp<std::int64_t>(amount, 0, std::numeric_limits<int>::max())));
  }
  return amounts;
}
