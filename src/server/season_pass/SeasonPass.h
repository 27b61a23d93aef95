#pragma once
#include <string>

#include "engine/data/JsonValue.h"

namespace Server {

class Call;

// Whether a real player has bought the premium of the season pass that runs now.
bool HasPremium(Call& call, const std::string& playerId);
// The key of the look in which everybody sees the names and frames of those who have it.
std::string PremiumLook();
// What the team gets when a member buys the premium.
const Engine::JsonValue& PremiumGift();

}  // namespace Server
