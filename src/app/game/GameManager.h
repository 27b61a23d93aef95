#pragma once
#include <optional>
#include <string>

#include "engine/data/Preferences.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/enums/GameState.h"
#include "foundation/managers/Singleton.h"
#include "player/InstalledBuild.h"

// Leads the game from one state to the next, and changes what the player owns when somebody asks for it.
class GameManager : public Singleton<GameManager> {
 public:
  // Listens before everyone else: they want to find the record of a level that has ended up to date.
  static constexpr int Order = -1000;

  static inline GameState CurrentGameState = GameState::None;
  static inline bool IsReloadDestroy = false;  // the scene goes and will come back
  static inline bool IsKeyboardShortcutAllowed = true;
  static void SetIsKeyboardShortcutAllowed(bool status) { IsKeyboardShortcutAllowed = status; }

  // Everything that has to happen between the loading screen and the menu; once for each scene.
  void InitializeAfterLoading();
  void ChangeGameState(GameState newGameState);

  // Refuses a player without lives. Remembers whether the level will cost one.
  bool CanStartGamePlay() const;
  void StartGameplay(const std::string& levelId = {}, bool isRetry = false);  // without an id: the level that is there
  void OnLevelFailed(bool isPlayerQuitted);
  void OnLevelFullQuit();
  void ResetAllInGameActions();
  static void ResetLevel_TestMethod();  // plays the current level from its beginning

  static bool IsUserGrantedAdminFromRemoteOrBackend();
  static float GetSkanPlayerValue();  // how much a new player has taken to the game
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
  void OnUserDataUpdated();

  bool _hasBegun = false;

  BOOST_DESCRIBE_CLASS(GameManager, (Component), (), (), ())
};
