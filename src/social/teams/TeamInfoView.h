#pragma once
#include <string>

#include "foundation/Names.h"

// Fetches a team and opens its information panel in `parent`. `onComplete` receives whether it was opened.
void ShowTeamInfo(const std::string& teamId, Object& parent, const Action<bool>& onComplete);
