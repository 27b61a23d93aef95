/*
 * Ties the debug panel to the game's state. On creation it fills the panel and listens for the
 * panel opening, for signals after which the user may count as an administrator, and for finished
 * levels. Opening the panel stops time and closing it brings the former speed back. The static
 * functions serve the callbacks of debug options.
 */
#include "app/debug/DebugOptions.h"

#include "app/game/GameManager.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/device/DebugOption.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/GameFlowSignals.h"
#include "player/GlobalSaveData.h"

ENGINE_COMPONENT(DebugOptions);

using Engine::DebugOption;
using Engine::DebugPanel;

void DebugOptions::OnCreated() {
  DebugPanel& panel = DebugPanel::Current();
  DebugOption::AddAllTo(panel);
  panel.OpenChanged.Add(this, &DebugOptions::OnPanelOpenChanged);
  Signals::Get<GameStateChanged>().AddListener(this, [] { AllowForAdministrators(); });
  Signals::Get<UserDataUpdatedByBackend>().AddListener(this, [] { AllowForAdministrators(); });
  Signals::Get<LevelFinished>().AddListener(this, &DebugOptions::OnLevelFinished);
}

void DebugOptions::OnDestroyed() {
  // Without this, a panel open at this moment would leave the time scale at 0.
  if (IsOpen) OnPanelOpenChanged(false);
}

void DebugOptions::OnPanelOpenChanged(bool isOpen) {
  IsOpen = isOpen;
  // Taken before the scale is set to 0, so a game running at speed 3 goes to 0 and back to 3, not
  // to 1.
  if (isOpen) _timeScaleBeforeOpening = Time::Scale();
  Time::SetScale(isOpen ? 0 : _timeScaleBeforeOpening);
}

void DebugOptions::AllowForAdministrators() {
  // Only switches the permission on. A later call that finds no administrator does not take it
  // back.
  if (GameManager::Instance() && GameManager::IsUserGrantedAdminFromRemoteOrBackend())
    DebugPanel::Current().IsAllowed = true;
}

// The game manager has already raised the level number.
void DebugOptions::OnLevelFinished(bool isSuccess) {
  // Puts the raised number back to the level just shown. After a loss there is nothing to undo.
  if (isSuccess && replaySameLevel && GameManager::Instance())
    GlobalSaveData::SetLevelForDebug(GlobalSaveData::LastShownLevel);
}

void DebugOptions::RequireMenuOrLevel() {
  const GameState state = GameStatus::CurrentGameState;
  DebugOption::Require(GameManager::Instance() && (state == GameState::Menu || state == GameState::Gameplay),
                       "this works only in the menu or in a level of the whole game");
}

void DebugOptions::RequirePlayersTurn() {
  // Comes first because the next check reads the board, which belongs to a running level.
  DebugOption::Require(GameStatus::CurrentGameState == GameState::Gameplay, "no level is running");
  DebugOption::Require(BoardManager::Instance()->BoardState == BoardState::UserControl, "it is not the player's turn");
}

// Needs a GameManager, which RequireMenuOrLevel checks; callers such as the robot's command ask
// for that first. A running level is reset before the new one is created.
void DebugOptions::StartLevel(const std::string& levelId) {
  GameManager& game = *GameManager::Instance();
  if (GameStatus::CurrentGameState == GameState::Gameplay) game.ResetAllInGameActions();
  LevelManager::Instance()->CreateLevel(levelId);
  game.StartGameplay();
}
