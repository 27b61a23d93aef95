#pragma once
#include "engine/base/Describe.h"
#include "foundation/managers/Singleton.h"
#include "foundation/records/SerializedDictionary.h"

// The relative difficulty system: gives more moves to a player who recently needed more tries than expected, and fewer
// to one who needed fewer.
class RdsManager : public Singleton<RdsManager> {
 public:
  Game::Common::IntFloatDictionary levelExpectedTryCountDictionary;  // by level number

  // -1 stands for the player's level number, and for the current level's own move count.
  static int GetMoveCountForCurrentLevel(int levelToTest, int moveCountToTest);
  static float GetExpectedTryForLevel(int levelToCheck);
  static float GetLastGamesUserPerformance();
  static float GetLastGamesUserExpectedPerformance(int currentLevel);

  void OnCreated() override;

 private:
  void LoadExpectedTries();
  static void OnLevelFinished(bool isSuccess);

  Game::Common::IntFloatDictionary _expectedTries;  // with the remote overrides

  BOOST_DESCRIBE_CLASS(RdsManager, (Component), (levelExpectedTryCountDictionary), (), ())
};
