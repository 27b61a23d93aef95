#pragma once
#include <string>

#include "foundation/Names.h"

// Opens the store from a screen that sells something for gold.
void OpenStoreForGold(const std::string& callerScreen);

// Whether the player has `cost` gold. If not, the store opens, and `retry` runs after a purchase that covers the cost.
bool HasGoldOrOpenStore(int cost, const std::string& callerScreen, const Action<>& retry);
