#pragma once

// How many avatars stand for the players of a step. `total` players are on it and `lost` of them drop out there. Large
// crowds are shown by about a dozen avatars, of which three fall; small ones are shown exactly.
namespace SevenStreakAvatarCounts {

int GetTotalVisualUserCountToDisplayOnStep(int step, int total, int lost);
int GetTotalVisualUserCountToPassGivenStep(int step, int total, int lost);  // includes the player after a win

}  // namespace SevenStreakAvatarCounts
