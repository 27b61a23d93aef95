#pragma once
#include <vector>

#include "foundation/enums/RewardTypes.h"

// What the next continue costs and gives. It follows from the remote config and the two counters of Level.
struct ContinueOffer {
  using Specials = std::vector<Game::EventSystem::ProgressiveEvent::EventRewardType>;

  static int Cost();
  static int MoveCount();                                  // with the bonus for consecutive fails
  static Specials GetCurrentExtraMoveAdditionalRewards();  // at most two
  static bool IsFree();
  static void CountPaidContinue();

  // Whether a rewarded ad may pay for a continue. It refills the count when the time window has passed.
  static bool HasAdLeft();
  static void CountAdContinue();
};
