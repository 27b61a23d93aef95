/*
 * Runs the tabs that switch between a global and a regional board, and supplies the two concrete
 * kinds, players and teams. The base class owns the selected mode, the scroll positions and the
 * refresh times, while the derived classes own the boards and know how to fetch, save and report
 * them. A fetch goes from GetData through the derived Fetch, which stores the rows, and back to
 * OnFetched, which reports the rank and redraws the grid if that mode is on screen. Saved rows are
 * shown at once, and fresh ones replace them when they arrive.
 */
#include "social/leaderboards/ui/LeaderboardContainerWithRegion.h"

#include "analytics/ClickButtonNames.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "player/GlobalSaveData.h"
#include "social/leaderboards/LeaderboardManager.h"
#include "social/leaderboards/LeaderboardSaveData.h"
#include "social/leaderboards/PlayerTeam.h"
#include "social/teams/TeamSaveData.h"

void LeaderboardContainerWithRegion::OnCreated() {
  LeaderboardContainer::OnCreated();
  globalButton->Clicked.Add(this, [this] {
    OnTabButtonClicked(LeaderboardMode::Global);
    SendClick(ClickButtonNames::WorldTab);
  });
  regionButton->Clicked.Add(this, [this] {
    OnTabButtonClicked(LeaderboardMode::Regional);
    SendClick(ClickButtonNames::RegionTab);
  });
  // The result is ignored, so no rank is reported at this point.
  for (const LeaderboardMode mode : Modes) UpdatePlayerIn(mode);  // in the boards of the last run
}

void LeaderboardContainerWithRegion::OnEnabled() {
  // The rows at hand are shown before the fetch, so the tab is not empty while it waits.
  ShowMode();
  GetData(false, true);
}

void LeaderboardContainerWithRegion::OnDisabled() {
  StateOf(_leaderboardMode).ContentPosition = leaderboardGrid->ContentPosition();
}

void LeaderboardContainerWithRegion::OnTabButtonClicked(LeaderboardMode mode) {
  // The position must be stored before the mode changes, or the old board's scroll position would
  // end up under the new mode.
  StateOf(_leaderboardMode).ContentPosition = leaderboardGrid->ContentPosition();
  _leaderboardMode = mode;
  ShowMode();
  GetData(false, true);
}

void LeaderboardContainerWithRegion::ShowMode() {
  globalButtonSelected->SetActive(_leaderboardMode == LeaderboardMode::Global);
  regionButtonSelected->SetActive(_leaderboardMode == LeaderboardMode::Regional);
  leaderboardGrid->CloseOperationGO();
  leaderboardGrid->Show(Board(_leaderboardMode));
  // The position is restored after Show, so it applies to the rows of this mode and not to those
  // shown before.
  leaderboardGrid->SetContentPosition(StateOf(_leaderboardMode).ContentPosition);
}

void LeaderboardContainerWithRegion::GetData(bool forceUpdate, bool onlySelectedLeaderboardMode) {
  // On level 1 nothing is fetched outside the menu, not even with forceUpdate.
  if (GlobalSaveData::Level() == 1 && GameStatus::CurrentGameState != GameState::Menu) return;
  // The time is checked and noted for the selected mode only, and before forceUpdate is
  // considered, so a forced fetch that is due also restarts the wait.
  const bool isDue = HasEnoughTimePassed(StateOf(_leaderboardMode).LastRefreshTime);
  if (!isDue && !forceUpdate) return;
  for (const LeaderboardMode mode : Modes) {
    if (onlySelectedLeaderboardMode && mode != _leaderboardMode) continue;
    // The mode is captured by value because the player may have switched tabs by the time the
    // answer comes.
    Fetch(mode, {this, [this, mode](bool isRead) { OnFetched(mode, isRead); }});
  }
}

void LeaderboardContainerWithRegion::OnFetched(LeaderboardMode mode, bool isRead) {
  if (!isRead) {
    StateOf(mode).LastRefreshTime = {};  // the next visit tries again
    return;
  }
  ReportRank(mode, Board(mode).PlayerRank());
  // The rank of a hidden mode is still reported, but its rows need no redraw: ShowMode hands them
  // to the grid when the mode is selected.
  if (GetObject().IsActive() && mode == _leaderboardMode) leaderboardGrid->UpdateView();
}

void LeaderboardContainerWithRegion::UpdatePlayer() {
  // Only a changed place is reported, while the grid is redrawn in any case, since a name or a
  // look can change without moving the row.
  for (const LeaderboardMode mode : Modes)
    if (UpdatePlayerIn(mode)) ReportRank(mode, Board(mode).PlayerRank());
  if (GetObject().IsActive()) leaderboardGrid->UpdateView();
}

namespace {

using Saved = LeaderboardSaveData;

// The boards of players.
class LeaderboardPlayersContainer : public LeaderboardContainerWithRegion {
 protected:
  // Returns the concrete board type, so that Fetch can replace its rows with player entries.
  PlayersBoard& Board(LeaderboardMode mode) override { return mode == LeaderboardMode::Global ? _world : _region; }
  bool UpdatePlayerIn(LeaderboardMode mode) override { return Board(mode).UpdatePlayer(); }

  void Fetch(LeaderboardMode mode, const Action<bool>& onComplete) override {
    LeaderboardManager::Instance()->GetLeaderboardPlayerData(
        mode, {this, [this, mode, onComplete](bool isRead, const LeaderboardPlayerData& data) {
                 if (isRead) {
                   Board(mode).Replace(data.players);
                   SaveApart<Saved>(
                       mode == LeaderboardMode::Global ? "globalLeaderboardPlayers" : "regionalLeaderboardPlayers",
                       data.players);
                 }
                 // Comes after Replace, because OnFetched reads the player's rank from the board.
                 // It is also called on failure, so that the refresh time can be cleared.
                 onComplete(isRead);
               }});
  }

  // The save has the new rank before the page hears of it, so the player's climbing does not mark the page.
  void ReportRank(LeaderboardMode mode, int rank) override {
    (mode == LeaderboardMode::Global ? Saved::_playerLastWorldRank : Saved::_playerLastLocalRank) = rank;
    Signals::Get<PlayerNewRank>().Dispatch(mode, rank);
    // A rank of 0 or less means no place on the board, and then no name is asked for.
    if (rank > 0) Signals::Get<Game::Leaderboard::LeaderboardPanel::LeaderboardUsernameRequested>().Dispatch();
  }

 private:
  PlayersBoard _world{Saved::globalLeaderboardPlayers}, _region{Saved::regionalLeaderboardPlayers};
  BOOST_DESCRIBE_CLASS(LeaderboardPlayersContainer, (LeaderboardContainerWithRegion), (), (), ())
};
ENGINE_COMPONENT(LeaderboardPlayersContainer);

// The boards of teams.
class LeaderboardTeamsContainer : public LeaderboardContainerWithRegion {
 public:
  // The score of the player's own team is read again when the board is first seen.
  void OnEnabled() override {
    LeaderboardContainerWithRegion::OnEnabled();
    // The exchange runs first, so only the first enabling can send the request, and only if teams
    // are unlocked by then.
    if (std::exchange(_isFirstOpen, false) && TeamSaveData::IsTeamUnlocked())
      Signals::Get<RequestUpdateTeamInformation>().Dispatch(false, false, {}, true);
  }

 protected:
  // A team that was just founded is on no board yet.
  void UpdatePlayer() override {
    // The base brings the boards up to date first, so the rank tested below belongs to the current
    // team.
    LeaderboardContainerWithRegion::UpdatePlayer();
    const std::string id = GetPlayerTeam().id;
    // The id is remembered whatever the other conditions say. Going from no team to team "a" with
    // rank 0 clears the refresh times; a further call with "a" does not, and neither does leaving
    // the team.
    if (std::exchange(_teamId, id) != id && !id.empty() && _world.PlayerRank() <= 0) FetchAtNextVisit();
  }

  TeamsBoard& Board(LeaderboardMode mode) override { return mode == LeaderboardMode::Global ? _world : _region; }
  bool UpdatePlayerIn(LeaderboardMode mode) override { return Board(mode).UpdatePlayer(); }

  void Fetch(LeaderboardMode mode, const Action<bool>& onComplete) override {
    LeaderboardManager::Instance()->GetLeaderboardTeamData(
        mode, {this, [this, mode, onComplete](bool isRead, const LeaderboardTeamData& data) {
                 if (isRead) {
                   Board(mode).Replace(data.teams);
                   SaveApart<Saved>(
                       mode == LeaderboardMode::Global ? "globalLeaderboardTeams" : "regionalLeaderboardTeams",
                       data.teams);
                 }
                 onComplete(isRead);
               }});
  }

  void ReportRank(LeaderboardMode mode, int rank) override {
    // Leaving a team must not mark the page, so the save has the lost rank before the page hears of it.
    if (GetPlayerTeam().id.empty())
      (mode == LeaderboardMode::Global ? Saved::_playerTeamLastWorldRank : Saved::_playerTeamLastLocalRank) = rank;
    // For a player in a team the save still holds the previous rank here. If it was 12 and the new
    // one is 9, the page's listener sees the difference, stores 9 and marks the page unless it is
    // open.
    Signals::Get<PlayerTeamNewRank>().Dispatch(mode, rank);
  }

 private:
  TeamsBoard _world{Saved::globalLeaderboardTeams}, _region{Saved::regionalLeaderboardTeams};
  std::string _teamId;
  bool _isFirstOpen = true;
  BOOST_DESCRIBE_CLASS(LeaderboardTeamsContainer, (LeaderboardContainerWithRegion), (), (), ())
};
ENGINE_COMPONENT(LeaderboardTeamsContainer);

}  // namespace
