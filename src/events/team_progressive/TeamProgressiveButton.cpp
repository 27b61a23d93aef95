/*
 * Draws the home page button of the team's progressive event and opens the popup that suits its
 * state. UpdateView sets the rank, the sign and the text from the manager's state, and the timer
 * signal then refreshes only the remaining time. A click goes through OpenEvent, or straight to
 * the information popup while the button is a teaser. An observer at the end fetches the data
 * again when the level is set for debugging.
 */
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "events/framework/AEventButton.h"
#include "events/team_progressive/TeamProgressiveEventManager.h"
#include "events/widgets/ATeamEventInfoPopup.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "player/PlayerObserver.h"
#include "sdk/core/util/TimeManager.h"
#include "ui/menu/floating/HomePageElement.h"
#include "ui/popups/InternetNeededPopup.h"

namespace {

// The event's button on the home page: the time that is left or what waits, and the player's rank in the team.
class TeamProgressiveButton : public AEventButton {
 public:
  Engine::LocalisedText teamProgressiveEventEndedText, calculatingText, joinText;
  Ref<Object> iconPinTransformAnimationStartTransform;

  IBaseEventManager* BaseEventManager() const override { return TeamProgressiveEventManager::Instance().Get(); }
  int UnlockLevelUsedByForeshadowing() const override {
    return TeamProgressiveEventRemoteConfigs::TeamProgressiveUnlockLevel;
  }
  Object* GetAnimationStartTransform() override { return iconPinTransformAnimationStartTransform.Get(); }

 protected:
  using AEventButton::UpdateView;
  using State = TeamProgressiveEventState;

  void AddListeners() override {
    Signals::Get<TeamProgressiveEventTimer>().AddListener(this, [this](int seconds) {
      // Ticks are ignored until the player knows the event; otherwise the remaining time would
      // replace the text that asks the player to join.
      if (ShowType() != EventButtonShowType::Foreshadow && IsEventKnown()) UpdateView(seconds);
    });
  }

  void OnGenericButtonClicked() override {
    const bool isTeaser = ShowType() == EventButtonShowType::Foreshadow;
    if (isTeaser)
      ShowInfo(TeamEventInfoPopupType::Foreshadow);
    else
      OpenEvent();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, isTeaser
                                                                          ? ClickButtonNames::TeamProgressiveForeshadow
                                                                          : ClickButtonNames::TeamProgressive);
  }

  void PreUpdateView() override { PlayIdleSpineAnimation(); }

  // Sets up the whole button, while the overloads from the base class, which take a time or a
  // text, change what it says. The order of the branches matters: a reward is looked at only if
  // the event is neither running nor lacking a team. In a state without a branch, the rank, sign
  // and text stay as they were.
  void UpdateView() override {
    if (ShowType() == EventButtonShowType::Foreshadow) return;
    const TeamProgressiveEventManager& manager = Manager();
    const State state = manager.EventState();
    const int rank = manager.PlayerRank();
    // Cleared first, because only two of the branches set it.
    isInClaimState = false;
    if (state == State::Started && IsEventKnown()) {
      const bool hasPins = manager.IndividualProgress() >= 1;
      isInClaimState = hasPins && manager.EventData().CurrentEventHasAnyUnclaimedChest();
      // The rank is held back as 0 until the player has a pin. With 0 pins there is no claim state
      // either, even if a chest is unclaimed.
      Arrange(hasPins ? rank : 0, isInClaimState);
      UpdateView(manager.EventData().endDate - TimeManager::GetSystemTime());
    } else if (state == State::Started || state == State::HasNoTeam) {
      // Reached by a player without a team, who gets the sign, and by one who has not been
      // introduced to the running event, who does not.
      Arrange(0, state == State::HasNoTeam);
      UpdateView(joinText.Text());
    } else if (manager.HasReward()) {
      isInClaimState = true;
      Arrange(rank, true);
      UpdateView(teamProgressiveEventEndedText.Text());
    } else if (state == State::WaitingForResults) {
      Arrange(rank, false);
      UpdateView(calculatingText.Text());
    }
  }

 private:
  static TeamProgressiveEventManager& Manager() { return *TeamProgressiveEventManager::Instance(); }
  // Compares the stored ID with that of the present event, so each new event counts as unknown
  // until its own ID has been stored.
  static bool IsEventKnown() {
    return TeamProgressiveEventSaveData::_tutorialPopupShownEventID == Manager().EventData().eventID;
  }
  static void ShowInfo(TeamEventInfoPopupType type) {
    Signals::Get<RequestShowTeamProgressiveEventInfoPopup>().Dispatch(
        std::make_shared<TeamEventInfoPopupProperties>(type));
  }

  // The first obstacle decides: connection, then team, then introduction. A player who is offline
  // and has no team is told about the connection only.
  static void OpenEvent() {
    const State state = Manager().EventState();
    if (!MarketingSDK::IsConnectedToInternet())
      ShowInternetNeededPopup();
    else if (state == State::HasNoTeam)
      ShowInfo(TeamEventInfoPopupType::NoTeam);
    else if (state == State::Started && !IsEventKnown())
      ShowInfo(TeamEventInfoPopupType::Default);
    else
      Signals::Get<RequestShowTeamProgressiveEventPopup>().Dispatch();
  }

  void Arrange(int rank, bool hasSign) {
    ShowRank(rank);
    ChangeExclamationSignState(hasSign);
  }

  BOOST_DESCRIBE_CLASS(TeamProgressiveButton, (AEventButton),
                       (teamProgressiveEventEndedText, calculatingText, joinText,
                        iconPinTransformAnimationStartTransform),
                       (), ())
};
ENGINE_COMPONENT(TeamProgressiveButton);

const HomePageElement TeamProgressiveButtonElement({HomeSlot::LeftColumn, "events/team_progressive/Button",
                                                    KnotwellEventType::TeamProgressiveEvent});

// The constant object at the end of the class exists for the whole run of the program, so no one
// has to create it.
const class TeamProgressiveObserver : PlayerObserver {
  void OnLevelSetForDebug() const override {
    TeamProgressiveEventManager::CheckUnlock();
    // Asked for only after the unlock check, and it may be null, in which case nothing is fetched.
    // The fetch is forced, since data from before the change of level may not fit any more.
    if (const Ref<TeamProgressiveEventManager> manager = TeamProgressiveEventManager::Instance())
      manager->GetDataFromBackend(true, {});
  }
} teamProgressiveObserver;

}  // namespace
