/*
 * Shows the rush race on the home page and opens it on a click. New data only redraws the button,
 * while the end of a race or an explicit request goes through CheckForShow. UpdateView derives the
 * rank, the claim state, the sign and the text from RushRace() each time, so the button keeps no
 * copy of the race.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "events/framework/AEventButton.h"
#include "events/rush/RushEventManager.h"
#include "events/rush/RushEventRemoteSettings.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "ui/menu/floating/HomePageElement.h"

namespace {

// The floating button of the rush race, with the player's rank and the time that is left.
class RushEventButton : public AEventButton {
 public:
  Engine::LocalisedText joinString, finishedString;
  Ref<Object> iconLeafTransformAnimationStartTransform;

  IBaseEventManager* BaseEventManager() const override { return RushEventManager::Instance().Get(); }
  int UnlockLevelUsedByForeshadowing() const override { return RushEventRemoteSettings::RushEventUnlockLevel; }
  Object* GetAnimationStartTransform() override { return iconLeafTransformAnimationStartTransform.Get(); }

 protected:
  using AEventButton::UpdateView;

  void AddListeners() override {
    Signals::Get<RushEventUnlocked>().AddListener(this, [this] {
      // The type must change before UpdateView, which returns at once for a teaser and would leave
      // the unlocked button without its text.
      Show(EventButtonShowType::Normal);
      UpdateView();
      ActiveStateChanged();
    });
    Signals::Get<RushEventDataUpdated>().AddListener(this, [this] { UpdateView(); });
    // The button leaves with a race that is over and has no successor yet.
    Signals::Get<RushEventFinishedObserved>().AddListener(this, &RushEventButton::CheckForShow);
    Signals::Get<RequestRushEventButtonUpdateView>().AddListener(this, &RushEventButton::CheckForShow);
  }

  void OnGenericButtonClicked() override {
    if (ShowType() == EventButtonShowType::Foreshadow) {
      RushEventManager::ShowPopup(false, RushEventInfoPopupType::Foreshadow);
      // A teaser stops here: the player is not asked for a username, and a running tutorial is
      // left alone.
      return TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, ClickButtonNames::RushEventForeshadow);
    }
    ChangeCanvasOverridingState(false);
    // The tutorial is told to hide before the username or the popup is asked for, so that it does
    // not compete with them.
    Signals::Get<RequestHideTutorial>().Dispatch();
    RushEventManager::AskForUsernameAndShowPopup();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, ClickButtonNames::RushEvent);
  }

  void PreUpdateView() override { PlayIdleSpineAnimation(); }

  void UpdateView() override {
    if (ShowType() == EventButtonShowType::Foreshadow) return;
    const RushEventInformationData& race = RushRace();
    const bool canJoin = race.rushEventState == RushEventState::AvailableForJoining;
    // Before joining there is no place to show, so 0 is passed instead of a rank computed without
    // the player.
    ShowRank(canJoin ? 0 : race.GetMyPlayerRank());
    isInClaimState = race.CanPlayerGetRewards();
    // The sign calls for either of two actions, joining or claiming. A joined race that still runs
    // shows none.
    ChangeExclamationSignState(canJoin || isInClaimState);
    // Only a joined race counts down. Any other state that cannot be joined gets the finished
    // text, whether or not there is a reward.
    if (race.rushEventState == RushEventState::Joined)
      UpdateView(race.GetRemainingTimeForRushEvent());
    else
      UpdateView(canJoin ? joinString.Text() : finishedString.Text());
  }

 private:
  BOOST_DESCRIBE_CLASS(RushEventButton, (AEventButton),
                       (joinString, finishedString, iconLeafTransformAnimationStartTransform), (), ())
};
ENGINE_COMPONENT(RushEventButton);

const HomePageElement RushButtonElement({HomeSlot::LeftColumn, "events/rush/Button", KnotwellEventType::RushEvent});

}  // namespace
