#pragma once

// The fixed numbers of the seven streak event.
struct SevenStreakEventConstants {
  static constexpr int TotalStageCount = 7;
  static constexpr int TotalStartPlayerCount = 100;  // the player included
};
