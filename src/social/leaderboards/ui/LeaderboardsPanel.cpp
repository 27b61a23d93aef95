/*
 * Runs the leaderboards page: it chooses the tabs, fetches their boards, covers them when there is
 * nothing to show, and marks the page in the menu when a rank changes. Nothing is fetched or shown
 * until OnLoadingCompleted has removed the tabs that are switched off; after that, Begin runs at
 * each opening. FetchData refreshes every container and selects a tab again, while a tap on a tab
 * goes through ChangeLeaderboardIndex. Ranks, loading states and requests for a name arrive as
 * signals, and some of them wait until the page is selected.
 */
#include <algorithm>

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/NetworkWatch.h"
#include "social/leaderboards/LeaderboardManager.h"
#include "social/leaderboards/LeaderboardRemoteConfigs.h"
#include "social/leaderboards/LeaderboardSaveData.h"
#include "social/leaderboards/ui/LeaderboardTabButton.h"
#include "social/leaderboards/ui/WeeklyLeaderboardContainer.h"
#include "social/teams/TeamInfoView.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/menu/pager/AMainMenuPanelController.h"
#include "ui/menu/pager/MainMenuPages.h"

namespace {

using Saved = LeaderboardSaveData;

// The leaderboards page of the main menu. Each tab has a container at the same position.
class LeaderboardsPanel : public AMainMenuPanelController {
 public:
  Ref<Object> leaderboard, noInternetConnection, comingSoon;  // only one of them is shown
  std::vector<Ref<LeaderboardTabButton>> tabButtons;
  // Runs parallel to tabButtons: the same index means the same tab, so the two must be changed
  // together.
  std::vector<Ref<LeaderboardContainer>> containers;
  // Also expected among the containers, as ShowInfoButton looks for it by comparison.
  Ref<WeeklyLeaderboardContainer> weeklyLeaderboardContainer;
  Ref<GenericButton> weeklyInfoButton;

  void OnCreated() override {
    AMainMenuPanelController::OnCreated();
    weeklyInfoButton->Clicked.Add(this, [] {
      Signals::Get<RequestWeeklyInfoTutorialPopup>().Dispatch();
      SendClick(ClickButtonNames::Information);
    });
    Signals::Get<RequestLeaderboardPanelUpdate>().AddListener(this, [this] { FetchData(true); });
  }

 protected:
  void AddListeners() override {
    using namespace Game::Leaderboard::LeaderboardPanel;
    AMainMenuPanelController::AddListeners();
    Signals::Get<RequestChangeLeaderboardLoadingPanelVisibleState>().AddListener(
        this, &LeaderboardsPanel::OnSwitchLeaderboardLoadingPanelVisibleState);
    Signals::Get<PlayerNewRank>().AddListener(this, [this](LeaderboardMode mode, int rank) {
      if (mode == LeaderboardMode::Global) KeepRank(Saved::_playerLastWorldRank, rank);
      if (mode == LeaderboardMode::Regional) KeepRank(Saved::_playerLastLocalRank, rank);
    });
    Signals::Get<PlayerTeamNewRank>().AddListener(this, [this](LeaderboardMode mode, int rank) {
      if (mode == LeaderboardMode::Global) KeepRank(Saved::_playerTeamLastWorldRank, rank);
      if (mode == LeaderboardMode::Regional) KeepRank(Saved::_playerTeamLastLocalRank, rank);
    });
    Signals::Get<LeaderboardViewTeamInfoRequested>().AddListener(
        this, [](const std::string& teamID, const Action<bool>& onComplete) {
          ShowTeamInfo(teamID, *UIFrameHelper::GetUIFrameTeamInfoPanelContainer(), onComplete);
        });
    Signals::Get<TeamJoined>().AddListener(this, [this] {
      // Only a player who joined while on this page is taken to the team page.
      if (IsCurrentlySelectedMenuIndex())
        Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(MainMenuPages::Team, false);
    });
    Signals::Get<LeaderboardConnectionStatusUpdated>().AddListener(this, &LeaderboardsPanel::ShowBoardOrCover);
    Signals::Get<LeaderboardUsernameRequested>().AddListener(this, &LeaderboardsPanel::OnLeaderboardUsernameRequested);
  }

  void On_UIOPen() override {
    AMainMenuPanelController::On_UIOPen();
    // At an opening before the setup, OnLoadingCompleted calls Begin instead.
    if (_isConfigured) Begin();
  }

  // Every load of the game scene completes once more.
  void OnLoadingCompleted() override {
    AMainMenuPanelController::OnLoadingCompleted();
    // The setup must run only once, or each tab would get a second click handler and the network
    // listeners would be added again.
    if (std::exchange(_isConfigured, true)) return;
    // Runs backwards because erasing shifts the later elements. If index 1 of three is erased, the
    // old index 2 moves to 1, and it has already been checked.
    for (int i = static_cast<int>(containers.size()) - 1; i >= 0; --i) {
      if (containers[i]->ExistsRemotely()) continue;
      tabButtons[i]->GetObject().SetActive(false);
      containers[i]->GetObject().SetActive(false);
      tabButtons.erase(tabButtons.begin() + i);
      containers.erase(containers.begin() + i);
    }
    // The handlers capture an index, so they are added after the removal; the vectors must keep
    // their order from here on.
    for (int i = 0; i < std::ssize(tabButtons); ++i)
      tabButtons[i]->button->Clicked.Add(this, [this, i] { ChangeLeaderboardIndex(i); });
    comingSoon->SetActive(false);
    MarketingSDK::OnNetworkReachabilityChanged.Add(this, &LeaderboardsPanel::OnNetworkReachabilityChanged);
    Engine::Loop::Of<NetworkWatch>().OnValidated.Add(this, [this] {
      // The cover can be up although the network state does not change, so a validated connection
      // also triggers a new fetch.
      if (IsCurrentlySelectedMenuIndex() && noInternetConnection->IsSetActive()) FetchData(true);
    });
    Begin();
  }

  void OnMainMenuSelectedIndexChanged(bool withNavigationButton) override {
    if (!IsCurrentlySelectedMenuIndex()) return;
    SendSelectionEvent(ClickButtonNames::Leaderboard, withNavigationButton);
    if (!MarketingSDK::IsConnectedToInternet() || !_isConfigured) return;
    for (const auto& container : containers) container->CloseOperationGO();
    // The mark stays as long as the weekly board has a claim or continue button waiting.
    if (!weeklyLeaderboardContainer->IsClaimOrContinueButtonActive()) MarkPage(false);
    // One board that could not be fetched covers them all.
    noInternetConnection->IsSetActive() ? FetchData(true) : containers[_selectedLeaderboardIndex]->GetData(false, true);
    // Catches up on a name request that came while another page was open.
    if (LeaderboardManager::Instance()->UsernameRequested()) AskForUsername();
    // Likewise, a load that began elsewhere gets its popup only now.
    if (_loadingCount > 0) Signals::Get<RequestLoadingPopup>().Dispatch(LoadingReason);
  }

 private:
  static constexpr const char* LoadingReason = "LeaderboardsPanel";

  static void SendClick(const std::string& buttonName) {
    TallymetricEventHelper::SendClickEvent(GameScreenNames::Leaderboard, buttonName);
  }
  static void AskForUsername() { Signals::Get<RequestUsernamePopup>().Dispatch({}, false, true, false); }
  void MarkPage(bool isMarked) const {
    Signals::Get<RequestChangeNavigationMenuItemExclamationVisibility>().Dispatch(menuIndex, isMarked);
  }

  void Begin() {
    ShowBoardOrCover(MarketingSDK::IsConnectedToInternet());
    FetchData(false);
  }

  // The selection returns to the default tab, or to the next one with a board.
  void FetchData(bool forceUpdate) {
    if (!_isConfigured) return;
    for (const auto& container : containers) {
      container->UnselectLeaderboard();
      // The false asks for both modes of a board, where a tap on a tab asks only for the selected
      // one.
      container->GetData(forceUpdate, false);
    }
    for (const auto& tab : tabButtons) tab->SetActive(false);
    // The configured index may not fit the tabs that remain: with three containers, 5 becomes 2
    // and -1 becomes 0. At least one container must be left for the range to be valid.
    const auto usual = containers.begin() + std::clamp(LeaderboardRemoteConfigs::DefaultLeaderboardIndex, 0,
                                                       static_cast<int>(containers.size()) - 1);
    const auto first =
        std::find_if(usual, containers.end(), [](const auto& container) { return container->HasBoard(); });
    // With a default of 1 and no board there, tab 2 is taken if it has one. Tabs before the
    // default are not tried, and if none is found the default is selected anyway.
    Select(static_cast<int>((first == containers.end() ? usual : first) - containers.begin()));
  }

  // Does not clear the previous selection; the caller must have deselected the old tab and
  // container.
  void Select(int index) {
    _selectedLeaderboardIndex = index;
    tabButtons[index]->SetActive(true);
    containers[index]->SelectLeaderboard();
    ShowInfoButton();
  }

  void ShowInfoButton() {
    // Depends on both the selected tab and the visible panel, so it is worked out again whenever
    // either changes.
    const bool isWeekly = containers[_selectedLeaderboardIndex] == weeklyLeaderboardContainer;
    weeklyInfoButton->GetObject().SetActive(isWeekly && leaderboard->IsSetActive());
  }

  void ChangeLeaderboardIndex(int index) {
    // A tap on the tab that is already open scrolls its list up and sends no click event.
    if (index == _selectedLeaderboardIndex) return containers[index]->ScrollToTop();
    tabButtons[_selectedLeaderboardIndex]->SetActive(false);
    containers[_selectedLeaderboardIndex]->UnselectLeaderboard();
    Select(index);
    containers[index]->GetData(false, true);
    SendClick(tabButtons[index]->clickButtonName);
  }

  void ShowBoardOrCover(bool isConnected) {
    if (!_isConfigured) return;
    // Without a connection the saved boards are still shown, but only if all of them are there.
    const bool hasBoards = isConnected || Saved::HasAllBoards();
    leaderboard->SetActive(hasBoards);
    noInternetConnection->SetActive(!hasBoards);
    ShowInfoButton();
  }

  void OnNetworkReachabilityChanged(Engine::Reachability previous, Engine::Reachability current) {
    using Engine::Reachability;
    if (GameStatus::CurrentGameState == GameState::None) return;
    // Only going online or offline matters; a change from one kind of connection to another passes
    // both tests as equal and is ignored.
    if ((previous == Reachability::None) == (current == Reachability::None)) return;
    ShowBoardOrCover(current != Reachability::None);
    if (current != Reachability::None) FetchData(true);
  }

  void KeepRank(int& saved, int rank) const {
    // The rank is stored even when the page is open, so it cannot cause a mark later. With 12
    // saved, a 9 marks the page from elsewhere, and a second 9 does nothing.
    if (std::exchange(saved, rank) != rank && !IsCurrentlySelectedMenuIndex()) MarkPage(true);
  }

  void OnLeaderboardUsernameRequested() const {
    LeaderboardManager& manager = *LeaderboardManager::Instance();
    // Both boards of players can ask, so a repeated request is dropped.
    if (manager.UsernameRequested()) return;
    manager.RequestUsernamePopup();
    if (IsCurrentlySelectedMenuIndex()) AskForUsername();
  }

  void OnSwitchLeaderboardLoadingPanelVisibleState(bool isVisible) {
    // Counts overlapping loads: after two starts and one end the count is 1 and the popup stays,
    // and the second end closes it. The lower bound keeps a surplus end from swallowing the next
    // start.
    _loadingCount = std::max(_loadingCount + (isVisible ? 1 : -1), 0);
    if (_loadingCount == 0)
      Signals::Get<RequestCloseLoadingPopup>().Dispatch(LoadingReason);
    else if (IsCurrentlySelectedMenuIndex())
      Signals::Get<RequestLoadingPopup>().Dispatch(LoadingReason);
  }

  int _selectedLeaderboardIndex = 0, _loadingCount = 0;
  bool _isConfigured = false;  // the remote config has decided which tabs there are
  BOOST_DESCRIBE_CLASS(LeaderboardsPanel, (AMainMenuPanelController),
                       (leaderboard, noInternetConnection, comingSoon, tabButtons, containers,
                        weeklyLeaderboardContainer, weeklyInfoButton),
                       (), ())
};
ENGINE_COMPONENT(LeaderboardsPanel);

}  // namespace
