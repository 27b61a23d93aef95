// How a level begins, from the home screen or after a loss.
#include "app/game/GameManager.h"
#include "board/level/LevelManager.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/LevelStartSignals.h"
#include "ui/framework/UIFrame.h"
#include "ui/level/hud/LevelSkin.h"
#include "ui/manager/UIManager.h"

// Start and retry share Play and differ only in the flag that reaches StartGameplay. A plain
// request for the lives popup passes false, so a refill there does not begin a level.
void UIManager::ListenToLevelStart() {
  Signals::Get<ShowLevelStartPopup>().AddListener(this, &UIManager::ShowLevelStart);
  Signals::Get<LevelStartPlaySignal>().AddListener(this, [this] { Play(false); });
  Signals::Get<UI::Panels::Board::FailPanelRetrySignal>().AddListener(this, [this] { Play(true); });
  Signals::Get<RequestShowNoMoreLivesPopup>().AddListener(this, [this] { ShowNoMoreLives(false); });
}

void UIManager::ShowLevelStart() {
  // Must come first: the difficulty read below has to be that of the level about to start.
  LevelManager::Instance()->CreateLevel();
  using Game::Level::LevelDifficulty;
  const LevelDifficulty difficulty = CurrentDifficulty();
  // CI and B have popups of their own; every other difficulty shares the last one.
  _uiFrame->OpenWindow(difficulty == LevelDifficulty::CI  ? "LevelStartPopup_ConnectItemsMode"
                       : difficulty == LevelDifficulty::B ? "LevelStartPopup_BonusLevel"
                                                          : "LevelStartPopup_WinStreak_Variant_New");
}

// If no start is possible now, the popup is told true, meaning that the refill is wanted for a
// start.
void UIManager::Play(bool isRetry) {
  if (GameManager::Instance()->CanStartGamePlay())
    GameManager::Instance()->StartGameplay({}, isRetry);
  else
    ShowNoMoreLives(true);
}

// The popup hears the signal only once it is there.
void UIManager::ShowNoMoreLives(bool isRefillToStartGameplay) {
  _uiFrame->ShowScreen("NoMoreLivesPopup");
  Signals::Get<SetNoMoreLivesPopupRefillAction>().Dispatch(isRefillToStartGameplay);
}
