#pragma once

// The league for those who have played every level.
class EndlessLeagueManager {
 public:
  static bool IsInEndlessLeague() { return false; }
  static void SendScore() {}
  static int GetMyScore() { return 0; }
  static int GetMyRank() { return 1; }
};
