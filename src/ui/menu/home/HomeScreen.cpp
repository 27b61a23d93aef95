/*
 * Connects the screen's buttons to signals that ask for popups, and writes the player's amounts
 * into the labels. The buttons open nothing themselves; they only dispatch a request. The labels
 * are refreshed as a whole by Update, which runs when the screen opens and whenever gold, stars or
 * timed health are signalled as changed.
 */
#include "ui/menu/home/HomeScreen.h"

#include "engine/data/RegisterComponent.h"
#include "engine/text/Terms.h"
#include "foundation/extensions/DisplayTexts.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"

ENGINE_COMPONENT(HomeScreen);

void HomeScreen::AddListeners() {
  playButton->Clicked.Add(this, [] { Signals::Get<ShowLevelStartPopup>().Dispatch(); });
  optionsButton->Clicked.Add(this, [] { Signals::Get<RequestMenuOptionsPopup>().Dispatch(); });
  goldButton->Clicked.Add(this, [] { Signals::Get<RequestShowStorePopup>().Dispatch(nullptr); });
  starButton->Clicked.Add(this, [] { Signals::Get<ShowMetaSceneTaskPopupRequested>().Dispatch(nullptr); });
  lifeButton->Clicked.Add(this, [] { Signals::Get<RequestShowNoMoreLivesPopup>().Dispatch(); });
  // These three share one handler, since rewriting four labels is cheap and keeps them consistent.
  // No signal here reports a new level, so that label follows at the next Update for another
  // reason.
  Signals::Get<PlayerGoldChanged>().AddListener(this, &HomeScreen::Update);
  Signals::Get<PlayerStarChanged>().AddListener(this, &HomeScreen::Update);
  Signals::Get<PlayerHealthChangedByTimer>().AddListener(this, &HomeScreen::Update);
}

void HomeScreen::On_UIOPen() {
  APanelController::On_UIOPen();
  Update();
}

void HomeScreen::Update() {
  using Game::Common::ToDisplayString;
  // Nothing was given to a player who has just come.
  const auto owned = [](int amount) { return ToDisplayString(std::max(amount, 0), DisplayStringType::Comma); };
  // A negative amount is shown as 0, so a stored -1 never reaches the label.
  goldText->text = owned(GlobalSaveData::PlayerGold());
  starText->text = owned(GlobalSaveData::PlayerStar());
  lifeText->text = owned(PlayerHealthSaveData::PlayerHealth());
  levelText->text = Format("{} {}", Engine::Terms::Current().Text("Common/Level"), GlobalSaveData::Level());
}
