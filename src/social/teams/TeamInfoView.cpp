#include "social/teams/TeamInfoView.h"

// STAND-IN: no team can be fetched yet.
void ShowTeamInfo(const std::string& /*teamId*/, Object& /*parent*/, const Action<bool>& onComplete) {
  onComplete(false);
}
