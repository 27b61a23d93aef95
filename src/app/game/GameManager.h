#pragma once
#include <string>

#include "foundation/managers/GameStatus.h"
#include "foundation/managers/Singleton.h"
#include "player/InstalledBuild.h"

// Owns the game state, starts and ends levels, and handles requests to change the player's inventory.
class GameManager : public Singleton<GameManager>, public GameStatus {
 public:
  // Subscribes first, because the other listeners of LevelFinished need the updated save data.
  static constexpr int Order = -1000;

  // Runs the start-up steps, once for each load of the game scene.
  void InitializeAfterLoading();
  void ChangeGameState(GameState newGameState);

  bool CanStartGamePlay(DateTime tapTime = Time::Utc()) const;  // false when the player has no life
  // Without an id it starts the current level. The unlimited lives and boosters that ran when the player tapped Play
  // count for the whole level.
  void StartGameplay(const std::string& levelId = {}, bool isRetry = false, DateTime tapTime = Time::Utc());
  void OnLevelFailed(bool isPlayerQuitted);
  void OnLevelFullQuit();
  static void CheckMaxHealth();  // takes the lives above the maximum
  void ResetAllInGameActions();
  static void ResetLevel_TestMethod();  // restarts the current level

  static bool IsUserGrantedAdminFromRemoteOrBackend();
  static float GetSkanPlayerValue();  // an engagement score of a new player, for attribution
  static void VibrationSettingChanged(bool enabled);

  static int InstalledBuildNumber() { return InstalledBuild::Number(); }

  void OnCreated() override;
  void OnDestroyed() override;
  void OnPaused(bool isPaused) override;

 private:
  void ListenToLevels();
  void ListenToRequests();
  void OnMenuShownAfterLevelFinished(bool isSuccess);
  void OnLevelReplaced();
  void OnUserDataUpdated(const std::vector<std::string>& changedKeys);

  bool _hasBegun = false;
  bool _isLevelOutdated = false;  // the backend knows a higher one than the level that is running

  BOOST_DESCRIBE_CLASS(GameManager, (Component), (), (), ())
};
