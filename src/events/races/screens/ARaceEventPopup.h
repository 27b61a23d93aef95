#pragma once
#include "events/framework/RewardMiniPopupProperties.h"
#include "events/races/ARaceEventManager.h"
#include "events/races/screens/ARacePlayerUIItem.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/widgets/controls/TimerWidget.h"

// Base of the popups in which a race is watched and its reward is claimed. A race adds its title and rewards, and puts
// the members of the group in order.
template <class Manager, class Item>
class ARaceEventPopup : public AWindowController<> {
 public:
  Ref<GenericButton> infoButton, closeButton, playButton, returnButton, collectButton;
  Ref<Object> closeButtonContainer, playButtonContainer, returnButtonContainer, collectButtonContainer;
  Ref<Object> finishedContainer;
  std::vector<Ref<Item>> playerItems;  // the first one is the player's
  std::vector<Ref<Engine::Label>> titleTexts;
  Ref<Engine::Label> descriptionText;
  Ref<TimerWidget> timerWidget;
  Engine::LocalisedText titleString, descriptionString, failedString, rewardedString;
  Vec2 badgePadding;  // from the tip of the tooltip to the badge, in the world

  // A reward that waits is not closed by accident.
  void On_BackgroundClickClose() override {
    if (closeButtonContainer->IsActive()) Leave(ClickButtonNames::ExitButtonBackground);
  }

 protected:
  using Names = typename Manager::Names;
  using Status = typename Manager::Status;
  using User = typename Manager::User;

  virtual std::string Title() const { return titleString; }
  virtual std::string Description() const = 0;  // while the race runs
  virtual int Target() const = 0;
  virtual std::vector<EventTypeAmount> RewardsOfRank(int rank) const = 0;
  virtual int RankAtFinish() const = 0;
  virtual void ArrangePlayers(const std::vector<User>& group) = 0;
  virtual void OnRewarded() {}

  static Manager& Race() { return *Manager::Instance(); }
  static bool IsPlayer(const User& user) { return user.userID == UserUtils::UserId(); }

  void AddListeners() override {
    infoButton->Clicked.Add(this, [] {
      Signals::Get<typename Names::ShowTutorial>().Dispatch(false);
      SendClick(ClickButtonNames::Information);
    });
    playButton->Clicked.Add(this, [this] {
      UI_Close();
      OpenLevelStart();
    });
    closeButton->Clicked.Add(this, &ARaceEventPopup::OnReturnButtonClicked);
    returnButton->Clicked.Add(this, [this] {
      _isContinued = true;
      OnReturnButtonClicked();
    });
    collectButton->Clicked.Add(this, &ARaceEventPopup::Collect);
    Signals::Get<typename Names::DataUpdated>().AddListener(this, &ARaceEventPopup::OnDataUpdated);
    Signals::Get<typename Names::UserScoreChanged>().AddListener(this, &ARaceEventPopup::UpdatePlayers);
    Signals::Get<typename Names::UserStateChanged>().AddListener(this, &ARaceEventPopup::UpdateUserState);
    Signals::Get<typename Names::Timer>().AddListener(this, &ARaceEventPopup::UpdateTimer);
    for (const Ref<Item>& item : playerItems)
      item->OnBadgeButtonClicked.Add(this, [this](ARacePlayerUIItem& lane) {
        ShowRewards(*lane.badgeButton, RewardsOfRank(lane.Rank), badgePadding);
      });
    ResetItems();
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    if (!Names::IsFetched(Race().CurrentEventInfo())) return UI_Close();
    UpdateUserState();
    OnDataUpdated();
  }

  // Whoever has lost is invited to the next race, while there is one.
  void On_UIClose() override {
    AWindowController::On_UIClose();
    const bool returnsToLevelStart = std::exchange(Race().ShouldOpenLevelStartPopupAfter, false);
    const bool isAskedFor = std::exchange(_isContinued, false);
    if (IsInvited()) return Invite(returnsToLevelStart, isAskedFor);
    if (!Race().IsOver()) return;
    Manager::Save::IsAutoFailPopupShownForCurrentEvent = true;  // the player has seen the end
    SaveManager::SaveClassAtFrameEnd<typename Manager::Save>();
  }

  virtual void ResetItems() {
    for (const Ref<Item>& item : playerItems) item->ResetItem();
  }

  // Shows a member in his lane, or in the next free one. Returns null when all are taken.
  Item* ShowPlayer(const User& user, int rank) {
    for (const Ref<Item>& item : playerItems) {
      if (item->UserID == user.userID)
        item->UpdateItem(user.username, user.score, rank);
      else if (item->UserID.empty() && (IsPlayer(user) || item != playerItems.front()))
        item->InitializeItem(user.userID, user.username, user.score, rank, IsPlayer(user), user.fbID);
      else
        continue;
      return item.Get();
    }
    return nullptr;
  }

  void Collect() {
    const int rank = RankAtFinish();
    ClaimReward(
        {.source = Names::ClaimSource,
         .reward = Race().CurrentEventInfo().groupID,
         .grants = {{RewardsOfRank(rank),
                     {Names::RewardReason, Names::RewardAction, "", Names::MissionId(Race().CurrentEventInfo())},
                     Names::ClaimSource}},
         .popup = {.AcquireType = Race().GetEventMenuRewardType(rank),
                   .Title = Title(),
                   .AnimateTitle = true,
                   .ShouldSkewText = true},
         .requester = Names::ClaimReason,
         .onPaid = Race().ReportOfClaim(),
         .onShown = {&Race(), [] { Race().CanJoin() ? Invite(false, false) : Race().OnAutoUIDismissed(); }}},
        {this, [this](bool isPaid) {
           UI_Close();
           if (!isPaid) Race().OnAutoUIDismissed();
         }});
    SendClick(ClickButtonNames::Claim);
  }

  static void ShowRewards(GenericButton& button, std::vector<EventTypeAmount> rewards, Vec2 padding) {
    const Vec2 position = Vec2(button.GetTransform().Position()) - padding;
    Signals::Get<RequestShowRewardMiniPopup>().Dispatch(std::make_shared<RewardMiniPopupProperties>(
        button, position.x, position.y, std::move(rewards), true, "", 0.8f));
  }

 private:
  static bool IsInvited() { return Race().UserStatus() == Status::lose && !Race().IsOver(); }

  // Invites to the next race. Unless the player has tapped "Continue" for it, this may be one popup too many in a row.
  static void Invite(bool returnsToLevelStart, bool isAskedFor) {
    if (!isAskedFor && Race().IsAutoUIActive && !EventSystemController::TakeRoomForPopup())
      return Race().OnAutoUIDismissed();
    Signals::Get<typename Names::ShowInfoPopup>().Dispatch(returnsToLevelStart, {});
  }

  static void SendClick(const char* button) { TallymetricEventHelper::SendClickEvent(Names::PopupScreen, button); }

  static void OpenLevelStart() {
    Race().DisableCurrentAutoUISequence();
    Signals::Get<ShowLevelStartPopup>().Dispatch();
  }

  // The popup still shows the last race then, which is over.
  static bool HasNextRaceBegun() { return Race().UserStatus() == Status::notjoined; }

  // A popup that fades out keeps its form, although the next stage or race may be known by then.
  void UpdateUserState() {
    FollowGroup();
    const Status status = Race().UserStatus();
    if (std::exchange(_lastEventUserStatus, status) != Status::joined && status == Status::joined) ResetItems();
    if (!IsVisible()) return;
    const bool isRewarded = status == Status::rewarded, isLost = status == Status::lose || HasNextRaceBegun();
    closeButtonContainer->SetActive(!isRewarded);
    returnButtonContainer->SetActive(isLost);
    collectButtonContainer->SetActive(isRewarded);
    playButtonContainer->SetActive(!isRewarded && !isLost);
    UpdateDescription();
    if (isRewarded) OnRewarded();
  }

  void UpdateDescription() {
    const Status status = Race().UserStatus();
    descriptionText->text = status == Status::joined     ? Description()
                            : status == Status::rewarded ? rewardedString.Text()
                                                         : failedString.Text();
  }

  // Each second anew, because the widget follows the device's clock, which may be changed meanwhile.
  void UpdateTimer() {
    timerWidget->GetObject().SetActive(Race().GetRemainingTimeInSeconds() > 0 && !HasNextRaceBegun());
    timerWidget->SetWaitUntil(TimeManager::GetSystemTime() + std::chrono::seconds(Race().GetRemainingTimeInSeconds()));
  }

  void OnDataUpdated() {
    UpdatePlayers();
    if (!IsVisible()) return;
    UpdateDescription();
    UpdateTimer();
    finishedContainer->SetActive(Race().IsOver() || HasNextRaceBegun());
    if (HasNextRaceBegun()) return;
    for (const Ref<Engine::Label>& title : titleTexts) title->text = Title();
    if (Race().IsFetchingLeaderboard()) return;
    for (const Ref<Item>& item : playerItems) item->AnimateTo(Target());
  }

  // Another device of the player may have joined the next group.
  void FollowGroup() {
    const std::string& group = Race().CurrentEventInfo().groupID;
    if (!group.empty() && std::exchange(_group, group) != group) ResetItems();
  }

  void UpdatePlayers() {
    FollowGroup();
    const Status status = Race().UserStatus();
    if (status != Status::joined && status != Status::rewarded && status != Status::lose) return;
    const std::vector<User>& group = Race().CurrentEventInfo().leaderboardUsers;
    if (group.empty() || group.size() > playerItems.size())
      return Log::Error("{}{}", Names::GroupSizeError, Format("Player count: {0}", group.size()));
    ArrangePlayers(group);
  }

  void OnReturnButtonClicked() {
    if (!Race().ShouldOpenLevelStartPopupAfter || Race().UserStatus() == Status::lose)
      return Leave(ClickButtonNames::ExitButton);
    UI_Close();
    OpenLevelStart();
    SendClick(ClickButtonNames::Play);
  }

  // After a lost race the invitation to the next one keeps the turn among the automatic popups.
  void Leave(const char* button) {
    UI_Close();
    if (!IsInvited()) Race().OnAutoUIDismissed();
    SendClick(button);
  }

  Status _lastEventUserStatus = Status::notjoined;
  std::string _group;  // in the lanes
  bool _isContinued = false;

  using Base = AWindowController<>;
  BOOST_DESCRIBE_CLASS(ARaceEventPopup, (Base),
                       (infoButton, closeButton, playButton, returnButton, collectButton, closeButtonContainer,
                        playButtonContainer, returnButtonContainer, collectButtonContainer, finishedContainer,
                        playerItems, titleTexts, descriptionText, timerWidget, titleString, descriptionString,
                        failedString, rewardedString, badgePadding),
                       (), ())
};

// Makes the properties for the route of a popup, which needs none. The manager remembers whether closing the popup
// leads back to the level start popup.
template <class Manager>
std::shared_ptr<WindowProperties> MakeRaceProperties(bool shouldOpenLevelStartPopup) {
  Manager::Instance()->ShouldOpenLevelStartPopupAfter |= shouldOpenLevelStartPopup;
  return {};
}
