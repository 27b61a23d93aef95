#pragma once

// Migrates data saved by older builds, once.
class OldPlayers {
 public:
  static void CheckIAPPaymentsForOldUsers();
  static void CheckMilestoneRewardsForOldUsers();  // levels won before milestone rewards existed grant none
};
