#pragma once
#include <functional>
#include <vector>

#include "engine/base/Math.h"

// How an automatic player chooses its move: the cells of a link, a single one to be tapped, or none.
namespace Strategies {

using Move = std::vector<Engine::Vec2Int>;
using Strategy = std::function<Move()>;

// The link that the running tutorial asks for, if any.
Move TutorialMove();

// The best move that the hint manager finds.
Move FirstHint();

// The longest link that it finds, also one too short to count.
Move FindLongestLink();
// Whatever the missions say; it fires a special piece only when nothing can be linked.
Move LongestLink();

// Does what brings the missions furthest and never thinks of the move after. It sees no link of more than `sight`
// pieces: a beginner finds four, and someone who has played a few levels eight.
Strategy ForTheMissions(int sight);

}  // namespace Strategies
