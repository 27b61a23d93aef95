#pragma once
#include <functional>
#include <vector>

#include "engine/base/Math.h"

// The strategies of the automatic players. A move is the cells of a link, a single cell to tap, or empty.
namespace Strategies {

using Move = std::vector<Engine::Vec2Int>;
using Strategy = std::function<Move()>;

// The link that the running tutorial asks for, if any.
Move TutorialMove();

// On a connect-items level: a trail that leaves room for all the others. Finished trails stay as they are.
Move NextTrail();

// The best move that the hint manager finds.
Move FirstHint();

// The longest link found, even if it is too short to be accepted.
Move FindLongestLink();
// Ignores the missions, and fires a special piece only when nothing can be linked.
Move LongestLink();

// Chooses the move that advances the missions most, without looking ahead. It considers links of up to `sight` pieces:
// 4 models a beginner and 8 a player with some practice.
Strategy ForTheMissions(int sight);

// Also plays for the missions, but sees only the groups of equal pieces and draws one unplanned way through each.
// Models a casual player.
Strategy Casual();

}  // namespace Strategies
