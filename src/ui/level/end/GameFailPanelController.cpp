/*
 * Runs the panel after a lost level: opening it fills in title, boosters, lives and difficulty,
 * then shows either the lost win streak or the offer banners. The banners are a separate UI,
 * requested and hidden through signals, so the panel has to ask for them again after another popup
 * and dismiss them when it closes. Retry and quit are sent out as signals too; this code does not
 * reload or leave the level itself.
 */
#include "ui/level/end/GameFailPanelController.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/Canvas.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "guidance/audio/AudioManager.h"
#include "meta/rewards/PlayerHealthManager.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "store/offers/OfferBanners.h"

ENGINE_COMPONENT(GameFailPanelController);

namespace {
// Showing and hiding must use the same name, or the banners would outlive the panel.
constexpr const char* Offers = "OfferBanners";
}  // namespace

void GameFailPanelController::AddListeners() {
  basePopupController->ConfirmButtonClicked.Add(this, &GameFailPanelController::RetryButtonClicked);
  basePopupController->DeclineButtonClicked.Add(this, [this] { Quit(ClickButtonNames::ExitButton); });
  // The transition passes the screen along, which the handler does not need.
  InTransitionFinished.Add(this, [this](UIScreen&) { OnInTransitionFinished(); });
  Signals::Get<ActivePopupCountChanged>().AddListener(this, &GameFailPanelController::OnPopupCountChanged);
  Signals::Get<PlayerHealthChangedByTimer>().AddListener(this, &GameFailPanelController::ShowLives);
}

void GameFailPanelController::On_UIOPen() {
  AWindowController::On_UIOPen();
  Log::Info("On_UIOPen is called !");
  basePopupController->Show(false, {}, false);
  heartBreakSpineGraphic->Play(heartBreakSpineAnimation);
  heartBreakSpineGraphic->Advance(0);
  basePopupController->UpdateTitleText(LevelTitle(levelString));
  boostersTitle->text = BoosterUIItem::TitleOfRow();
  rocketBoosterUIItem->Initialize(GlobalSaveData::RocketBooster);
  bombBoosterUIItem->Initialize(GlobalSaveData::BombBooster);
  colorBlasterBoosterUIItem->Initialize(GlobalSaveData::ColorBlasterBooster);
  AudioManager::Play(Game::Audio::AudioEnum::SoftFail);
  ArrangeHardness();
  ShowLives();
  // Runs after the rest is filled in, and leaves the streak content either on or off for
  // OnInTransitionFinished to read.
  ShowLossOrOffers();
}

void GameFailPanelController::ShowLives() {
  // The icon is hidden while at least 1 is left of the unlimited time. The number of lives is
  // written in both cases.
  livesIcon->SetActive(PlayerHealthManager::UnlimitedRemainingTime() < 1);
  livesText->text = Engine::ToText(PlayerHealthSaveData::PlayerHealth());
}

void GameFailPanelController::ArrangeHardness() {
  switch (CurrentDifficulty()) {
    case LevelDifficulty::N:
    // N and M share the normal look; the null label hides the hardness badge. B and CI leave the
    // look as it is.
    case LevelDifficulty::M: return ShowHardness(levelFailedBGNormal, normalLevelHeaderPosY, nullptr);
    case LevelDifficulty::H:
      return ShowHardness(levelFailedBGHard, hardLevelHeaderPosY, &hardLevelHardnessLocalizedString);
    case LevelDifficulty::VH:
      return ShowHardness(levelFailedBGVeryHard, veryHardLevelHeaderPosY, &veryHardLevelHardnessLocalizedString);
    case LevelDifficulty::B:
    case LevelDifficulty::CI: return;
  }
}

void GameFailPanelController::ShowHardness(const Engine::Sprite& background, float headerPosY,
                                           const Engine::LocalisedText* label) {
  ApplySprite(levelFailedTextBG, background);
  basePopupHeaderRT->GetRect().SetAnchoredY(headerPosY);
  // The badge uses the same background as the title, and gets it even when it is hidden.
  ApplySprite(levelHardnessBG, background);
  levelHardnessBG->GetObject().SetActive(label != nullptr);
  if (label) levelHardnessLabelSkewText->text = label->Text();
}

// The loss of a full streak is always shown; a shorter one is replaced by an offer if there is one.
void GameFailPanelController::ShowLossOrOffers() {
  // -1 means that no streak is pretended, and the saved count stands.
  if (tempPreviousWinStreakCount != -1) GlobalSaveData::PreviousBoosterWinStreakCount = tempPreviousWinStreakCount;
  winStreakLostContent->GetObject().SetActive(false);
  // Reading the count also clears it, so a streak is mourned once and the next failure starts from
  // 0.
  const int lost = std::exchange(GlobalSaveData::PreviousBoosterWinStreakCount, 0);
  const bool hasOffer = OfferBanners::CanShowRescueOrLtoBanner(OfferPlacementType::LevelFailPopup);
  // A lost streak of 2, if shorter than the full one, gives way to an offer, but is shown when
  // there is none. With 0 lost, ShowOffers runs whether or not there is an offer.
  if (lost == WinStreakLostContent::FullStreak || (lost >= 1 && !hasOffer))
    winStreakLostContent->PlayEnterAnimation(lost);
  else
    ShowOffers();
}

void GameFailPanelController::ShowOffers() {
  const auto properties = std::make_shared<OfferBannersProperties>(
      Action<>(this, &GameFailPanelController::OnOfferPurchaseCompleted), offerBannersParentTransform,
      offerBannersAnchoredPosition, OfferPlacementType::LevelFailPopup, -1);
  Signals::Get<RequestIndependentUIShow>().Dispatch(Offers, properties);
}

void GameFailPanelController::OnInTransitionFinished() {
  Log::Info("OnInTransitionFinished is called !");
  // While the lost streak is on show, the banners stay away.
  if (!winStreakLostContent->GetObject().IsActive()) ShowOffers();
}

// A popup of nearly the same shape opens over the card, and may have taken the banners.
void GameFailPanelController::OnPopupCountChanged(int count) {
  Object& card = *basePopupHeaderRT->Parent();
  auto* canvas = card.Get<Engine::Canvas>();
  // With no other popup and no canvas yet, the card was never hidden, so there is nothing to
  // restore.
  if (!canvas && count == 0) return;
  (canvas ? *canvas : card.Add<Engine::Canvas>()).SetOn(count == 0);
  // During the opening transition nothing is requested here, because the end of that transition
  // calls the same method.
  if (count == 0 && IsFullyOpen()) OnInTransitionFinished();
}

void GameFailPanelController::RetryButtonClicked() {
  Signals::Get<UI::Panels::Board::FailPanelRetrySignal>().Dispatch();
  TallymetricEventHelper::SendClickEvent(GameScreenNames::LevelFail, ClickButtonNames::Retry);
}

// `how` names the way out for the analytics, such as the exit button or the background.
void GameFailPanelController::Quit(const char* how) {
  Signals::Get<UI::Panels::Board::FailPanelQuitSignal>().Dispatch();
  TallymetricEventHelper::SendClickEvent(GameScreenNames::LevelFail, how);
}

// The change to the menu closes the panel.
void GameFailPanelController::On_BackgroundClickClose() { Quit(ClickButtonNames::ExitButtonBackground); }

// Leaves the level as Quit does, but sends no click event, as no exit button was pressed.
void GameFailPanelController::OnOfferPurchaseCompleted() {
  Signals::Get<UI::Panels::Board::FailPanelQuitSignal>().Dispatch();
}

void GameFailPanelController::PlayLostWinStreakAnimation() {
  GlobalSaveData::PreviousBoosterWinStreakCount = tempPreviousWinStreakCount;
  if (tempPreviousWinStreakCount <= 0) return;
  // The banners go first, because the panel shows either them or the lost streak.
  Signals::Get<RequestIndependentUIHide>().Dispatch(Offers);
  winStreakLostContent->PlayEnterAnimation(tempPreviousWinStreakCount);
}

void GameFailPanelController::On_UIClose() {
  // Without this reset the next opening could begin with the heart as the last animation left it.
  heartBreakSpineGraphic->ClearTrack();
  heartBreakSpineGraphic->SetupPose();
  Signals::Get<RequestIndependentUIHide>().Dispatch(Offers);
}
