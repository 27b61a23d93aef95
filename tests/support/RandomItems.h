#pragma once
#include "engine/base/Random.h"

class Level;

// Replaces some basic pieces of a level with random blockers and obstacles of every kind, with their records, and lets
// some blockers fall in from above.
void AddRandomItems(Level& level, Engine::RandomSource& dice);

// Adds teleports, large items and shields to a level that has only one-cell items so far. What does not fit is skipped.
void AddRandomFeatures(Level& level, Engine::RandomSource& dice);
