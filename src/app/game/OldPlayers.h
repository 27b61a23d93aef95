#pragma once

// Brings what an older build has kept into today's records, once.
class OldPlayers {
 public:
  static void CheckIAPPaymentsForOldUsers();
  static void CheckMilestoneRewardsForOldUsers();  // levels that were passed before there were gifts give none
};
