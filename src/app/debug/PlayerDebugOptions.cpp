// Debug options that change the player's progress and inventory.
#include "app/game/GameManager.h"
#include "board/level/LevelManager.h"
#include "engine/device/DebugOption.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "meta/rewards/PlayerHealthRemoteConfigs.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/save/SaveManager.h"

using Engine::DebugOption;

namespace {

constexpr int MostOwned = 999'999'999;

void JumpToLevel(int level) {
  const GameState state = GameManager::CurrentGameState;
  DebugOption::Require(GameManager::Instance() && (state == GameState::Menu || state == GameState::Gameplay),
                       "this works only in the menu or in a level");
  if (state == GameState::Gameplay) GameManager::Instance()->ResetAllInGameActions();
  GlobalSaveData::_isPlayingCurrentLevelFirstTime = true;
  GlobalSaveData::SetLevelForDebug(level);
  LevelManager::Instance()->CreateLevel();
  if (state == GameState::Gameplay) GameManager::Instance()->StartGameplay();
}

// Amounts are set directly: a debug change is neither a purchase nor a reward, so analytics must not count it.
void SetGold(int gold) {
  const bool isIncrease = gold > std::exchange(GlobalSaveData::_playerGold, gold);
  SaveManager::SaveClassAtFrameEnd<GlobalSaveData>();
  Signals::Get<ResetGoldHistory>().Dispatch();
  Signals::Get<PlayerGoldChanged>().Dispatch(isIncrease);
  Signals::Get<ForceUpdateGoldWidgetGoldAmount>().Dispatch();
}

void SetStars(int stars) {
  GlobalSaveData::_playerStar = stars;
  SaveManager::SaveClassAtFrameEnd<GlobalSaveData>();
  Signals::Get<ResetStarHistory>().Dispatch();
  Signals::Get<PlayerStarChanged>().Dispatch();
  Signals::Get<UpdateStarWidget>().Dispatch();
}

void RefreshLives() {
  Signals::Get<ResetHealthHistory>().Dispatch();
  Signals::Get<RequestHealthUpdate>().Dispatch();
  Signals::Get<UpdateHealthWidget>().Dispatch();
}

void SetLives(int lives) {
  const int most = PlayerHealthRemoteConfigs::GetMaxPlayerHealth();
  if (lives > most) throw std::runtime_error(Format("takes a whole number from 0 to {}", most));
  PlayerHealthSaveData::PlayerHealthLastGained =
      TimeManager::GetSystemTime();  // or the timer would refill them at once
  PlayerHealthSaveData::SetPlayerHealth(lives);
  RefreshLives();
}

void SetWinStreak(int wins) {
  GlobalSaveData::_winStreakCount = GlobalSaveData::_boosterWinStreakCount = wins;
  SaveManager::SaveClassAtFrameEnd<GlobalSaveData>();
}

const DebugOption playerOptions[] = {
    DebugOption::Number("Player", "level", 1, 100'000, GlobalSaveData::Level, JumpToLevel),
    DebugOption::Number("Player", "gold", 0, MostOwned, GlobalSaveData::PlayerGold, SetGold, 1000),
    DebugOption::Number("Player", "stars", 0, MostOwned, GlobalSaveData::PlayerStar, SetStars),
    DebugOption::Number("Player", "lives", 0, 99, PlayerHealthSaveData::PlayerHealth, SetLives),
    DebugOption::Number(
        "Player", "win-streak", 0, 9999, [] { return GlobalSaveData::_winStreakCount; }, SetWinStreak),
};

}  // namespace
