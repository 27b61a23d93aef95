/*
 * Shows the seven streak event as a floating button on the home page and turns a click into the
 * popup that fits the saved state. Both the view and the click read SevenStreakSave directly,
 * while the manager is what moves that state forward. The view passes either a text or a number of
 * seconds to the inherited UpdateView overloads.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/text/LocalisedText.h"
#include "events/framework/AEventButton.h"
#include "events/seven_streak/SevenStreakEventManager.h"
#include "events/seven_streak/SevenStreakEventRemoteConfigs.h"
#include "foundation/managers/GameStatus.h"
#include "sdk/core/util/TimeManager.h"
#include "ui/menu/floating/HomePageElement.h"
#include "ui/popups/InternetNeededPopup.h"

namespace {

// The floating button of the seven streak event.
class SevenStreakEventButton : public AEventButton {
 public:
  Engine::LocalisedText joinLocalizedString, finishedLocalizedString;

  IBaseEventManager* BaseEventManager() const override { return SevenStreakEventManager::Instance().Get(); }
  int UnlockLevelUsedByForeshadowing() const override { return SevenStreakSettings::SevenStreakEventUnlockLevel; }

 protected:
  using AEventButton::UpdateView;

  void OnGenericButtonClicked() override {
    using enum SevenStreakEventState;
    // A foreshadow button leads to the preview popup whatever the saved state is, and returns
    // before the state and the connection are looked at.
    if (ShowType() == EventButtonShowType::Foreshadow) {
      SevenStreakEventManager::ShowJoinPopup(SevenStreakEventInfoPopupType::Foreshadow);
      return TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, ClickButtonNames::SevenStreakForeshadow);
    }
    TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, ClickButtonNames::SevenStreak);
    const SevenStreakEventState state = SevenStreakSave::state;
    // Only a new join asks for a connection. A player who waits after a lost climb gets the join
    // popup offline too, and the remaining states open the climb popup.
    if (state == AvailableForJoining && !MarketingSDK::IsConnectedToInternet())
      ShowInternetNeededPopup();
    else if (state == AvailableForJoining || state == FinishedFail)
      SevenStreakEventManager::ShowJoinPopup(SevenStreakEventInfoPopupType::Default);
    else
      SevenStreakEventManager::ShowPopup(SevenStreakEventPopupAnimationState::None);
  }

  void UpdateView() override {
    using enum SevenStreakEventState;
    if (GameStatus::CurrentGameState != GameState::Menu || SevenStreakSave::state == Locked) return;
    rankText->text = "";
    switch (SevenStreakSave::state) {
      case AvailableForJoining: return UpdateView(joinLocalizedString.Text());
      case Joined: return UpdateView(WholeSecondsUntil(SevenStreakSave::endDateUTCTime));
      case FinishedFail:
        // Seconds are cut, not rounded: with 0.4 s left the wait is 0, so the label falls through
        // to the finished text instead of showing a zero or negative countdown.
        if (const int wait = WholeSecondsUntil(SevenStreakSave::nextEventStartDateUTCTime); wait > 0)
          return UpdateView(wait);
        [[fallthrough]];
      case FinishedSuccess: return UpdateView(finishedLocalizedString.Text());
      default: Log::Error("Unhandled case at UpdateView for SevenStreakEventButton !");
    }
  }

 private:
  static int WholeSecondsUntil(DateTime utc) {
    return static_cast<int>(std::chrono::duration_cast<std::chrono::seconds>(utc - TimeManager::GetUtcTime()).count());
  }

  BOOST_DESCRIBE_CLASS(SevenStreakEventButton, (AEventButton), (joinLocalizedString, finishedLocalizedString), (), ())
};
ENGINE_COMPONENT(SevenStreakEventButton);

const HomePageElement SevenStreakButtonElement({HomeSlot::LeftColumn, "events/seven_streak/Button"});

}  // namespace
