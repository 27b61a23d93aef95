#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "app/debug/autoplay/Strategies.h"

namespace Engine {
class Loop;
}

// Plays whole levels on a board without screens, as fast as the rules allow. The level tool tunes the move counts with
// it, and tests check them.
namespace LevelTrials {

// The longest link that the player sees by whom the levels are tuned.
constexpr int PractisedSight = 8;
// Most of the work is per frame, so trials take longer ones than the game does.
constexpr float LongFrame = 1.0f / 12;

enum class End { Won, OutOfMoves, Stalled };

struct Result {
  LevelTrials::End End;
  int Moves = 0;
  int Shuffles = 0;  // the board had no link left
  std::vector<std::vector<int>> MissionCounts;  // before each move and at the end, what each mission still asked for
};

// Creates the board and its managers. Returns false when they do not finish loading.
bool LoadBoard(Engine::Loop& world);

// Plays without boosters until the missions are done or `moveLimit` moves are spent, whatever the level's own count.
// Links are handed to the board whole, and the celebration at the end is left out.
Result Play(Engine::Loop& world, const std::string& levelId, std::uint64_t seed, int moveLimit,
            const Strategies::Strategy& strategy = Strategies::ForTheMissions(PractisedSight), float frame = LongFrame);

}  // namespace LevelTrials
