#pragma once

// Decides whether input is blocked while rewards play, because another screen takes over after them.
struct MenuRewardsUtils {
  static bool CheckIfMenuRewardShouldBeBlockedByEventManagerCases();
  static bool CheckIfMenuRewardsShouldBeBlockByOfflineCases();
};
