#pragma once
#include "foundation/enums/GameTypes.h"
#include "foundation/enums/RewardTypes.h"

// A pack of boosters or super powers that is sold for gold, as the remote config defines it now.
struct GoldPack {
  int Amount = 0, Cost = 0;
  const char* CallerScreen = "";  // the analytics name of its purchase
  Game::EventSystem::ProgressiveEvent::EventRewardType Reward = {};

  static GoldPack Of(PurchasePopupType type);
};
