#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/frame/Time.h"
#include "foundation/economy/EventTypeAmount.h"
#include "foundation/records/BackendRecords.h"

// Reads what the backend's offers and seasons have in common.
namespace BackendOffer {

// The steps or bundles that an offer or season may have. Each one has a place on the screen and pays something.
constexpr std::size_t MostParts = 100;

// Reads "yyyy-MM-dd HH:mm:ss +0000 UTC" as local time; null for any other form.
std::optional<Engine::DateTime> ReadEndTime(const std::string& endTime);

// Each amount is `value` times `count`.
std::vector<Game::MenuRewards::EventTypeAmount> ReadRewards(
    const std::vector<Game::Common::BackendRewardData>& rewards);

}  // namespace BackendOffer
