/*
 * Shows the two races as floating buttons on the home page. The template turns the manager's
 * status into a look: an invitation, a countdown with the rank, or a reward to claim, with the
 * offline text coming before them all. The concrete buttons only say where the rank comes from.
 * The constants at the end place the buttons in the left column and name the check that allows
 * each race's earn animation.
 */
#include "engine/assets/RegisterComponent.h"
#include "events/framework/AEventButton.h"
#include "events/races/LevelRaceEventManager.h"
#include "events/races/WinstreakEventManager.h"
#include "meta/rewards/floating/FloatingRewardSource.h"
#include "ui/menu/floating/HomePageElement.h"

namespace {

// The floating button of a race, with the player's rank and the time that is left.
template <class Manager>
class ARaceButton : public AEventButton {
 public:
  Engine::LocalisedText offlineString, joinString, claimString;

  IBaseEventManager* BaseEventManager() const override { return Manager::Instance().Get(); }
  int UnlockLevelUsedByForeshadowing() const override { return Names::UnlockLevel(); }

 protected:
  using Names = typename Manager::Names;
  using Status = typename Manager::Status;
  using AEventButton::UpdateView;

  virtual int Rank() const = 0;  // 0: none

  void AddListeners() override {
    Signals::Get<typename Names::Timer>().AddListener(this, [this](int seconds) {
      // A tick redraws the time alone, and only in a joined race. In the other states it would
      // write a countdown over the join or claim text.
      if (IsIn(Status::joined)) UpdateView(seconds);
    });
  }

  void OnGenericButtonClicked() override {
    // Read once before anything is dispatched, so the click is reported for the kind of button
    // that was pressed, even if a listener changes it.
    const bool isTeaser = ShowType() == EventButtonShowType::Foreshadow;
    if (isTeaser)
      Signals::Get<typename Names::ShowInfoPopup>().Dispatch(false, Names::InfoPopupType::Foreshadow);
    else if (MarketingSDK::IsConnectedToInternet())
      Manager::Instance()->OnEventButtonOnMenuClicked();
    else
      ShowInternetNeededPopup();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu,
                                           isTeaser ? Names::ForeshadowClick : Names::MenuClick);
  }

  void PreUpdateView() override { PlayIdleSpineAnimation(); }

  void UpdateView() override {
    // A teaser has no race status to show, so its look is left alone.
    if (ShowType() == EventButtonShowType::Foreshadow) return;
    // Cleared first, because only the rewarded case sets it again. Otherwise a button that was
    // claimable would stay so when offline or in the next race.
    isInClaimState = false;
    if (!MarketingSDK::IsConnectedToInternet()) {
      ShowRank(0);
      return UpdateView(offlineString.Text());
    }
    switch (Manager::Instance()->UserStatus()) {
      case Status::notjoined:
      // A lost race looks like one not yet joined: no rank, and the sign that calls the player to
      // act.
      case Status::lose:
        ShowRank(0);
        ChangeExclamationSignState(true);
        return UpdateView(joinString.Text());
      case Status::joined:
        ShowRank(Rank());
        ChangeExclamationSignState(false);
        return UpdateView(Manager::Instance()->GetRemainingTimeInSeconds());
      case Status::rewarded:
        ShowRank(Rank());
        isInClaimState = true;
        ChangeExclamationSignState(true);
        return UpdateView(claimString.Text());
      // Other statuses leave the rank, the text and the sign as they were.
      default: return;
    }
  }

  // Tests the instance before its status, so without a manager the answer is false for whatever
  // status is asked.
  bool IsIn(Status status) const { return Manager::Instance() && Manager::Instance()->UserStatus() == status; }

  // Keeps the rank besides showing it, because WinstreakEventButton reads it back once the race is
  // no longer joined.
  void ShowRank(int rank) {
    _shownRank = rank;
    AEventButton::ShowRank(rank);
  }
  int ShownRank() const { return _shownRank; }

 private:
  int _shownRank = 0;

  BOOST_DESCRIBE_CLASS(ARaceButton, (AEventButton), (offlineString, joinString, claimString), (), ())
};

class LevelRaceEventFloatingButton : public ARaceButton<LevelRaceEventManager> {
  int Rank() const override { return LevelRaceEventManager::GetUserRank(UserUtils::UserId()); }

  using Base = ARaceButton<LevelRaceEventManager>;
  BOOST_DESCRIBE_CLASS(LevelRaceEventFloatingButton, (Base), (), (), ())
};
ENGINE_COMPONENT(LevelRaceEventFloatingButton);

// The popup of the voyage decides who leads among equals, so it tells the button the rank.
class WinstreakEventButton : public ARaceButton<WinstreakEventManager> {
  void AddListeners() override {
    ARaceButton::AddListeners();
    Signals::Get<RequestWinstreakEventFloatingButtonRankUpdate>().AddListener(this, [this](int rank) {
      // Outside a joined race the message is ignored, so a late one cannot replace the rank that
      // Rank() hands back from ShownRank().
      if (IsIn(Status::joined)) ShowRank(rank);
    });
  }
  int Rank() const override {
    // The manager's value is raised by one, so 0 is shown as 1. After the race the last shown rank
    // is repeated.
    return IsIn(Status::joined) ? WinstreakEventManager::Instance()->GetUserRank() + 1 : ShownRank();
  }

  using Base = ARaceButton<WinstreakEventManager>;
  BOOST_DESCRIBE_CLASS(WinstreakEventButton, (Base), (), (), ())
};
ENGINE_COMPONENT(WinstreakEventButton);

const HomePageElement LevelRaceButtonElement({HomeSlot::LeftColumn, "events/races/LevelRaceButton"});
const HomePageElement StreakVoyageButtonElement({HomeSlot::LeftColumn, "events/races/StreakVoyageButton",
                                                 KnotwellEventType::WinStreakEvent});

const FloatingRewardSource LevelRaceRewardSource(
    MenuRewardsType::LevelRace, {.CanPlayEarnAnimationAfterLevelFinished = &LevelRaceEventManager::HasEarnAnimation});
const FloatingRewardSource StreakVoyageRewardSource(
    MenuRewardsType::WinStreakEvent,
    {.CanPlayEarnAnimationAfterLevelFinished = &WinstreakEventManager::HasEarnAnimation});

}  // namespace
