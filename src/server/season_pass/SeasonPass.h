#pragma once
#include <string>

namespace Server {

class Call;

// Whether a real player has bought the premium of the season pass that runs now.
bool HasPremium(Call& call, const std::string& playerId);
// The key of the look in which everybody sees the names and frames of those who have it.
std::string PremiumLook();

}  // namespace Server
