/*
 * Shows the endless league's ranking, either live or as the final result of a season. ArrangeUI
 * decides which from the league's state, and its flag _shouldShowPreviousLeagueLeaderboard then
 * steers the rows, the times and whether newly fetched data may redraw the popup. Showing a result
 * also resets saved progress, so ArrangeUI does more than draw. The collect, continue and close
 * buttons lead out through EndlessLeagueFinished, while the button for a new league keeps the
 * popup open and arranges it again.
 */
#include "analytics/ClickButtonNames.h"
#include "analytics/GameScreenNames.h"
#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/objects/EverySecond.h"
#include "engine/particles/ParticleGraphic.h"
#include "foundation/economy/RankRewards.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "meta/rewards/RewardClaim.h"
#include "player/GlobalSaveData.h"
#include "player/PlayerUtils.h"
#include "sdk/core/save/SaveManager.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "social/leaderboards/ui/ALeaderboardPopup.h"
#include "ui/framework/ScreenRoute.h"

namespace {

using League = EndlessLeagueManager;
using SavedLeague = EndlessLeagueSaveData;

constexpr float FireFadeSeconds = 0.5f, SecondsBetweenFires = 0.1f;

// The ranking of the endless league: of the running season or, once that is over, its result with the reward.
class EndlessLeagueLeaderboardPopup : public ALeaderboardPopup {
 public:
  Ref<GenericButton> newLeagueStartedButton;
  std::vector<Ref<Engine::Image>> fireImages;
  Ref<Engine::ParticleGraphic> artWorkUIParticle;
  Color fullAlphaColor{1, 1, 1, 1}, zeroAlpha{1, 1, 1, 0};

  // A reward that waits is not closed by accident.
  void On_BackgroundClickClose() override {
    // ShowState activates the close button only while the season runs, so its visibility tells
    // whether a background click may close the popup.
    if (parts->closeButton->GetObject().IsActive()) OnCloseButtonClicked();
  }

 protected:
  void AddListeners() override {
    ALeaderboardPopup::AddListeners();
    newLeagueStartedButton->Clicked.Add(this, &EndlessLeagueLeaderboardPopup::OnNewLeagueStartedButtonClicked);
    // A result that is on the screen stays until the player has answered it.
    Signals::Get<EndlessLeagueDataFetched>().AddListener(this, [this] {
      if (IsVisible() && !_shouldShowPreviousLeagueLeaderboard) ArrangeUI(false);
    });
  }

  void On_UIOPen() override {
    ALeaderboardPopup::On_UIOPen();
    // The base has already arranged the popup, which sets the times at once; this routine only
    // keeps them current until On_UIClose stops it.
    _clockTimer = StartRoutine(Engine::EverySecond([this] { UpdateTimes(); }));
    PlayFx();
  }

  void On_UIClose() override {
    ALeaderboardPopup::On_UIClose();
    _clockTimer.Stop();
    StopFx();
  }

  // The first matching state wins. The three results all require the previous season's data,
  // because ShowRows reads it; without it the popup shows the running state.
  void ArrangeUI(bool) override {
    _shouldShowPreviousLeagueLeaderboard = false;
    newLeagueStartedButton->GetObject().SetActive(false);
    if (IsPreviousLeaderboardFetched() && League::IsLeagueFinishedAndRewarded()) {
      Log::Info("Endless League Finished and Rewarded !");
      // The reward and its group are kept before LeaveLeague changes the saved league state, since
      // the collect button needs them later.
      _reward = League::GetMyReward();
      _rewardedGroup = League::GetEndlessLeagueData()->groupID;
      LeaveLeague(State::Collect);
    } else if (IsPreviousLeaderboardFetched() && League::IsLeagueFinishedAndNotRewarded()) {
      Log::Info("Endless League Finished and Not Rewarded !");
      LeaveLeague(State::Continue);
    } else if (IsPreviousLeaderboardFetched() && SavedLeague::IsSeasonChangedWithNoReward) {
      Log::Info("Endless League season changed with no reward !");
      ShowResult(State::Continue);
      // ShowState has just activated the continue button, so it is swapped for the new league's
      // button only afterwards.
      parts->continueButton->GetObject().SetActive(false);
      newLeagueStartedButton->GetObject().SetActive(true);
      // Cleared once shown, so that the next ArrangeUI, such as the one behind the new league's
      // button, does not stop at this result again.
      SavedLeague::IsSeasonChangedWithNoReward = false;
    } else {
      parts->ShowState(State::Running);
      if (League::ShouldForceShowEndlessLeagueLeaderboardPopup()) Log::Info("Endless League waiting for results !");
    }
    Log::Info("shouldShowPreviousLeagueLeaderboard : {}", _shouldShowPreviousLeagueLeaderboard ? "True" : "False");
    if (_shouldShowPreviousLeagueLeaderboard) {
      SaveManager::SaveClassAtFrameEnd<SavedLeague>();
      SaveManager::SaveClassAtFrameEnd<GlobalSaveData>();  // with the round, which begins anew
    }
    // Must follow ShowState, which uncovers the list; UpdateTimes covers it again if the result is
    // still missing.
    UpdateTimes();
    ShowRows();
  }

  void OnInfoButtonClicked() override {
    UI_Close();
    Signals::Get<RequestShowEndlessLeagueUnlockPopup>().Dispatch();
    SendClick(ClickButtonNames::Information);
  }

  void OnCloseButtonClicked() override {
    Signals::Get<EndlessLeagueFinished>().Dispatch();
    UI_Close();
    SendClick(ClickButtonNames::ExitButton);
  }

  void OnContinueButtonClicked() override { OnCloseButtonClicked(); }

  void OnCollectButtonClicked() override {
    // The popup stays open until the claim is answered, and only then reports the league as
    // finished and closes. The click is sent without waiting for that.
    ClaimReward({.source = League::ClaimId,
                 .reward = _rewardedGroup,
                 .grants = {{{_reward}, {DiffReason::endless_league, DiffReasonAction::endless_league_earn}}},
                 .popup = {.Title = rewardsLocalizedString, .AnimateTitle = true, .ShouldSkewText = true},
                 .requester = "EndlessLeagueCollectButton"},
                {this, [this](bool) {
                   Signals::Get<EndlessLeagueFinished>().Dispatch();
                   UI_Close();
                 }});
    SendClick(ClickButtonNames::Claim);
  }

 private:
  static void SendClick(const char* button) {
    TallymetricEventHelper::SendClickEvent(GameScreenNames::MastersArenaLeaderboard, button);
  }

  // Stays in the same popup: the second ArrangeUI replaces the old result with the present state,
  // and the list starts from its top.
  void OnNewLeagueStartedButtonClicked() {
    Signals::Get<EndlessLeagueFinished>().Dispatch();
    ArrangeUI(true);
    parts->rankingList->ScrollToTop();
    SendClick(ClickButtonNames::NewMastersArena);
  }

  static bool IsPreviousLeaderboardFetched() { return League::GetPreviousEndlessLeagueData() != nullptr; }

  void ShowResult(State state) {
    parts->ShowState(state);
    _shouldShowPreviousLeagueLeaderboard = true;
    ResetEndlessLeagueParamsOnFinishState();
  }

  // Clears what belongs to the finished season: the round index, the waiting estimate and the
  // waiting score. It also records that the finish panel has been shown.
  static void ResetEndlessLeagueParamsOnFinishState() {
    GlobalSaveData::ResetEndlessLevelIndex();
    SavedLeague::UpdateHasShownEndlessLeagueFinishPanelValue(true);
    SavedLeague::ResetWfrEtaRemainingSeconds();
    SavedLeague::WaitingScore = 0;
  }

  // The player joins the next season with the fetch that follows the result.
  void LeaveLeague(State state) {
    // The signal goes out last, when the saved state already says that the player has left the
    // league.
    ShowResult(state);
    SavedLeague::UpdateHasJoinedEndlessLeague(false);
    SavedLeague::IsEndlessLeagueMetaSceneEntered = false;
    Signals::Get<RequestSwitchToNormalMetaScenesFromEndlessMetaScene>().Dispatch();
  }

  static std::vector<Game::MenuRewards::EventTypeAmount> GetRewardTypeAndAmountForRank(
      int rank, const std::vector<EndlessLeagueRewardData>& rewards) {
    // Takes just the first matching row, so a rank shows at most one reward here; a rank outside
    // the table shows none.
    const auto found = RewardsOfRank(rewards, rank);
    if (found.empty()) return {};
    return {found.front().GetTypeAndAmount()};
  }

  void ShowRows() {
    std::vector<EndlessLeaguePlayerData> players;
    if (_shouldShowPreviousLeagueLeaderboard) {
      Log::Info("shouldShowPreviousLeagueLeaderboard Displaying Previous Endless League Data ");
      // Not null here, as each branch of ArrangeUI that sets the flag has tested for this data.
      players = League::GetPreviousEndlessLeagueData()->leagueScoreList;
    }
    // Also serves a result whose own list is empty, which then shows the latest players.
    if (players.empty()) players = League::GetLatestEndlessLeaguePlayerDatas();
    if (players.empty()) return parts->rankingList->Show(std::vector<RankingEntry>());

    const std::vector<EndlessLeagueRewardData> rewards = League::GetLatestRewardDatas();
    std::vector<RankingEntry> entries;
    for (const EndlessLeaguePlayerData& player : players) {
      const int place = static_cast<int>(entries.size()) + 1, score = player.GetScore();
      // Equal scores share a rank only when they stand next to each other, and scores of 0 never
      // do. Scores of 50, 50, 30, 0, 0 give the ranks 1, 1, 3, 4, 5. The reward follows the place
      // instead, so the second player with 50 gets that of place 2.
      const bool isTied = place > 1 && score != 0 && entries.back().score == score;
      entries.push_back({.userID = player.userid,
                         .username = player.IsPlayer() ? Game::Common::Utils::ShownUsername() : player.userName,
                         .rank = isTied ? entries.back().rank : place,
                         .score = score,
                         .endlessScore = score,
                         .isPlayer = player.IsPlayer(),
                         .teamID = player.team.teamID,
                         .teamName = player.team.teamName,
                         .teamLogo = player.team.teamLogo,
                         .lFID = player.logoFrameID,
                         .uEID = player.usernameEffectID,
                         .rewards = GetRewardTypeAndAmountForRank(place, rewards)});
    }
    parts->rankingList->Show(entries);
  }

  void UpdateTimes() {
    // A result has no time left to show, and the cover must not hide its rows.
    if (_shouldShowPreviousLeagueLeaderboard) return;
    parts->ShowRemainingTime(League::GetRemainingTime());
    if (League::IsResultMissing()) parts->ShowWaitingForResults(SavedLeague::WfrEtaRemainingSeconds());
  }

  void PlayFx() {
    // Each fire starts 0.1 seconds after the one before and fades in for 0.5; the third starts at
    // 0.2 and is fully visible at 0.7.
    float delay = 0;
    for (const Ref<Engine::Image>& fire : fireImages) {
      fire->GetObject().SetActive(true);
      // Set back to transparent first, because the last showing left the image tinted.
      fire->color = zeroAlpha;
      Engine::Tweens::Tint(*fire, fullAlphaColor, FireFadeSeconds).SetDelay(delay);
      delay += SecondsBetweenFires;
    }
    artWorkUIParticle->Play();
  }

  void StopFx() {
    artWorkUIParticle->Stop();
    for (const Ref<Engine::Image>& fire : fireImages) fire->GetObject().SetActive(false);
  }

  // Set anew by each ArrangeUI. While true, fetched data does not redraw the popup and the clock
  // leaves it alone.
  bool _shouldShowPreviousLeagueLeaderboard = false;
  Game::MenuRewards::EventTypeAmount _reward;  // of the result that is shown
  std::string _rewardedGroup;
  Engine::Routine _clockTimer;

  BOOST_DESCRIBE_CLASS(EndlessLeagueLeaderboardPopup, (ALeaderboardPopup),
                       (newLeagueStartedButton, fireImages, artWorkUIParticle, fullAlphaColor, zeroAlpha), (), ())
};
ENGINE_COMPONENT(EndlessLeagueLeaderboardPopup);

const ScreenRoute EndlessLeagueLeaderboardRoute =
    ScreenRoute::Handle<RequestShowEndlessLeagueLeaderboardPopup>([](UIFrame& frame) {
      // The popup's own window is closed too, so a request while it is open shows it afresh.
      for (const char* popup : {"NoNewLevelsYetPopup", "EndlessLeagueLeaderboardPopup"}) frame.CloseWindow(popup, true);
      frame.ShowScreen("EndlessLeagueLeaderboardPopup");
    });

}  // namespace
