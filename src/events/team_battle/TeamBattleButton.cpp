/*
 * Keeps the home screen's team battle button in line with the event: its text, the team's rank and
 * the exclamation sign. A full refresh reads the event's state from the manager, and timer signals
 * in between update just the remaining time. Whether the time is shown depends on a saved event
 * id, which tells if the tutorial popup was shown for the current battle. Clicks lead to a
 * preview, to the event's popup or to a notice about the missing connection.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "events/framework/AEventButton.h"
#include "events/team_battle/TeamBattleEventManager.h"
#include "events/team_battle/TeamBattleEventRemoteConfigs.h"
#include "events/widgets/ATeamEventInfoPopup.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "sdk/core/util/TimeManager.h"
#include "ui/menu/floating/HomePageElement.h"
#include "ui/popups/InternetNeededPopup.h"

namespace {

// The floating button of the team battle, with the place of the player's team and the time that is left.
class TeamBattleButton : public AEventButton {
 public:
  Engine::LocalisedText TeamBattleEventRewardedText, TeamBattleEventEndedText, joinText;
  Ref<Object> iconPinTransformAnimationStartTransform, rankContainer;

  IBaseEventManager* BaseEventManager() const override { return TeamBattleEventManager::Instance().Get(); }
  int UnlockLevelUsedByForeshadowing() const override { return TeamBattleEventRemoteConfigs::TeamBattleUnlockLevel; }
  Object* GetAnimationStartTransform() override { return iconPinTransformAnimationStartTransform.Get(); }

 protected:
  using AEventButton::UpdateView;

  void AddListeners() override {
    Signals::Get<TeamBattleEventTimer>().AddListener(this, [this](int seconds) {
      // Without this check a tick would replace the invitation to join with the remaining time.
      if (IsJoinKnown()) UpdateView(seconds);
    });
  }

  void OnGenericButtonClicked() override {
    // The preview needs no connection check and reports its click under a name of its own, so it
    // returns before the rest.
    if (ShowType() == EventButtonShowType::Foreshadow) {
      Signals::Get<RequestShowTeamBattleInfoPopup>().Dispatch(
          std::make_shared<TeamEventInfoPopupProperties>(TeamEventInfoPopupType::Foreshadow));
      return TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, ClickButtonNames::TeamBattleForeshadow);
    }
    if (MarketingSDK::IsConnectedToInternet()) {
      // Sent before the popup opens, and only while the manager still offers the play button.
      if (Battle().CanShowPlayButton()) Signals::Get<RequestSendTeamBattleEventFirstClick>().Dispatch();
      Battle().ShowPopup();
    } else {
      ShowInternetNeededPopup();
    }
    // Reached with and without a connection, so clicks made offline are reported too.
    TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, ClickButtonNames::TeamBattle);
  }

  // Works out the whole view from the current state, then hands either seconds or a text to the
  // inherited overloads, which the using declaration above keeps visible.
  void UpdateView() override {
    using enum TeamBattleEventState;
    const TeamBattleEventState state = Battle().EventState();
    isInClaimState = Battle().HasReward();
    const bool hasStarted = state == Started, isJoinKnown = hasStarted && IsJoinKnown();
    // A rank is asked for once there is a reward or the event has ended; while it runs, the player
    // must have joined in and made progress of at least 1.
    const bool hasRank = isInClaimState || state == Ended || (isJoinKnown && Battle().IndividualProgress() >= 1);
    const int rank = hasRank ? Battle().TeamRank() : 0;
    rankText->text = Engine::ToText(rank);
    // Rank 20 is shown and 21 is not. The 0 that stands for no rank also hides the container.
    rankContainer->SetActive(rank >= 1 && rank <= LowestShownRank);
    ChangeExclamationSignState(!hasStarted && state != Ended);
    // The remaining time comes before the texts, even with a reward waiting. Among the texts the
    // reward wins over the end, and the invitation to join is what remains.
    if (isJoinKnown)
      UpdateView(Battle().EventData().endDate - TimeManager::GetSystemTime());
    else
      UpdateView(isInClaimState   ? TeamBattleEventRewardedText.Text()
                 : state == Ended ? TeamBattleEventEndedText.Text()
                                  : joinText.Text());
  }

 private:
  static constexpr int LowestShownRank = 20;

  static TeamBattleEventManager& Battle() { return *TeamBattleEventManager::Instance(); }
  // Compares ids instead of keeping a flag, so a new battle with another id counts as not joined
  // without any reset.
  static bool IsJoinKnown() { return TeamBattleEventSaveData::_tutorialPopupShownEventID == Battle().EventID(); }

  BOOST_DESCRIBE_CLASS(TeamBattleButton, (AEventButton),
                       (TeamBattleEventRewardedText, TeamBattleEventEndedText, joinText,
                        iconPinTransformAnimationStartTransform, rankContainer),
                       (), ())
};
ENGINE_COMPONENT(TeamBattleButton);

const HomePageElement TeamBattleButtonElement({HomeSlot::LeftColumn, "events/team_battle/Button",
                                               KnotwellEventType::TeamBattleEvent});

}  // namespace
