/*
 * Turns the signals on the way into a level into windows or into the start of play. A request for
 * the start popup collects the facts in a LevelStartGate and acts on the one outcome it gives; a
 * league fetch may then repeat the whole request. A tap on play first passes the check of lives
 * and may wait in the hint window before the game starts, while a retry goes without both gate and
 * hint. The component remembers which levels have shown their hint and whether league recovery was
 * tried.
 */
#include <optional>
#include <vector>

#include "app/game/GameManager.h"
#include "board/level/CurrentDifficulty.h"
#include "board/level/LevelManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/device/DeviceFacts.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/enums/LevelDifficulty.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/utils/Lists.h"
#include "meta/scenes/MetaSceneManager.h"
#include "player/GlobalSaveData.h"
#include "sdk/backend/BackendServiceManager.h"
#include "sdk/core/MarketingSDK.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "social/leaderboards/EndlessLeagueSaveData.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/level/hint/HintLoadingWindow.h"
#include "ui/level/start/LevelStartGate.h"
#include "ui/popups/InternetNeededPopup.h"
#include "ui/popups/NoNewLevelsYetPopup.h"

namespace {

// Handles the requests on the way into a level: the start popup, play, retry and the no-more-lives popup.
class LevelStartRequests : public Component {
 public:
  void OnCreated() override {
    Signals::Get<::ShowLevelStartPopup>().AddListener(this, &LevelStartRequests::ShowLevelStartPopup);
    Signals::Get<LevelStartPlaySignal>().AddListener(this, &LevelStartRequests::LevelStartPopup_OnPlay);
    Signals::Get<UI::Panels::Board::FailPanelRetrySignal>().AddListener(this, &GameFailPanel_OnLevelRetry);
    // No level start is pending here, so the popup is told that a refill is not meant to lead into
    // play.
    Signals::Get<RequestShowNoMoreLivesPopup>().AddListener(this, [] { ShowNoMoreLives(false); });
  }

 private:
  static UIFrame& Frame() { return *UIFrameHelper::UIFrame; }

  // The same id opens the popup and later closes it on play, so the difficulty must not change in
  // between.
  static const char* StartPopupId() {
    switch (CurrentDifficulty()) {
      case LevelDifficulty::CI: return "LevelStartPopup_ConnectItemsMode";
      case LevelDifficulty::B: return "LevelStartPopup_BonusLevel";
      default: return "LevelStartPopup_WinStreak_Variant_New";
    }
  }

  // Gathers the facts from managers and saved data into plain values, read afresh for each
  // request, so one decision works on one consistent set.
  LevelStartGate ReadGate() const {
    const LevelManager& levels = *LevelManager::Instance();
    // The manager may be absent. Then no scenes are forced on the player.
    const Ref<MetaSceneManager>& scenes = MetaSceneManager::Instance();
    // A missing league becomes an empty optional, and an existing one is copied, so the gate does
    // not depend on the manager's own data.
    const auto league = EndlessLeagueManager::GetEndlessLeagueData();
    return {.HasFinishedNormalLevels = levels.IsFinishedNormalLevels(),
            .IsOnline = MarketingSDK::IsConnectedToInternet(),
            .HasLeagueAnswered = EndlessLeagueManager::IsEndlessDataResponseEverRetrievedOrEnoughTimePassed(),
            .MustShowLeaderboard = EndlessLeagueManager::ShouldForceShowEndlessLeagueLeaderboardPopup(),
            .MustCompleteScenes = scenes && scenes->ShouldForceMetaUpgradeBeforeEndlessLeague(),
            .HasJoinedLeague = EndlessLeagueSaveData::HasJoinedEndlessLeague(),
            .HasEnteredLeagueScene = EndlessLeagueSaveData::IsEndlessLeagueMetaSceneEntered,
            .IsLeagueFinishedButOffline = EndlessLeagueManager::IsLeagueFinishedButOffline(),
            .IsInLeague = EndlessLeagueManager::IsInEndlessLeague(),
            .HasTriedRecovery = _mustBeInEndlessLeagueRequestSent,
            .League = league ? std::optional(*league) : std::nullopt,
            .AppVersion = Engine::DeviceFacts::Version,
            .LevelCount = levels.GetLevelCount(),
            .PlayerLevel = GlobalSaveData::Level()};
  }

  // Each outcome returns, so exactly one is carried out. After a successful fetch this runs again
  // from the top, with the level created and the gate read anew.
  void ShowLevelStartPopup() {
    LevelManager::Instance()->CreateLevel();
    const LevelStartGate gate = ReadGate();
    switch (gate.Decide()) {
      using enum LevelStartGate::Outcome;
      // This case opens no window of its own.
      case WaitForLeagueData:
        Log::Info("Player tried to start level before endless league data is received !");
        return EndlessLeagueManager::EnsureFirstFetch();
      case LeagueLeaderboard:
        Frame().CloseWindow("NoNewLevelsYetPopup", true);
        // The leaderboard may already be open, so it is closed too and then shown anew.
        Frame().CloseWindow("EndlessLeagueLeaderboardPopup", true);
        return Frame().ShowScreen("EndlessLeagueLeaderboardPopup");
      case CompleteScenesFirst: return Frame().ShowScreen("MetaScenesAreNeededToBeCompletedPopup");
      case EnterLeague: return Frame().ShowScreen("EndlessLeague_EnterPopUp");
      case InternetNeeded: return ShowInternetNeededPopup();
      case FetchLeague: return FetchLeagueAndTryAgain();
      // League is read here without a check, so Decide may give this outcome only when a league is
      // present.
      case UnreadableVersion:
        return Log::Error("The endless league's minimum version {} is no version number", gate.League->minGameVersion);
      case UpdateNeeded: return ShowNoNewLevels(NoNewLevelMessageTypes::AllLevelsAreCompletedShouldUpdate);
      case WaitForResults: return ShowNoNewLevels(NoNewLevelMessageTypes::CannotJoinDueToWaitingForResults);
      case LeagueError:
        ShowNoNewLevels(NoNewLevelMessageTypes::UnknownError);
        return MarketingSDK::BackendServiceManager().GetUserDataRequestWithAllKeys();
      case RecoverLeague: return StartLeagueRecovery();
      case StartPopup: return Frame().OpenWindow(StartPopupId());
    }
  }

  static void ShowNoNewLevels(NoNewLevelMessageTypes type) {
    Frame().OpenWindow("NoNewLevelsYetPopup", std::make_shared<NoNewLevelsYetPopupProperties>(type));
  }

  // The loading popup is opened and closed under the same reason, so both signals must carry the
  // same text.
  void FetchLeagueAndTryAgain() {
    static constexpr const char* Reason = "EndlessLeagueFetchRequest";
    Signals::Get<RequestLoadingPopup>().Dispatch(Reason);
    // Runs after the fetch whether it brought data or not. The loading popup goes first, so that
    // it does not cover what comes next.
    const auto onFetched = [this] {
      Signals::Get<RequestCloseLoadingPopup>().Dispatch(Reason);
      // Success is judged by the data being there. The request is repeated only in that case, and
      // a failed fetch ends at the internet popup instead of trying again by itself.
      if (EndlessLeagueManager::GetEndlessLeagueData())
        ShowLevelStartPopup();
      else
        ShowInternetNeededPopup(InternetNeededPopupButtonEnumType::EndlessLeagueInternetNeeded);
    };
    EndlessLeagueManager::FetchLeaderboardData(5, {this, onFetched});
  }

  // Unlike FetchLeagueAndTryAgain, this does not ask for the start popup again when the answer
  // arrives; the player has to make a new request.
  void StartLeagueRecovery() {
    static constexpr const char* Reason = "EndlessLeaguePossibleProblem";
    // Never reset in this class, so from now on each gate reads recovery as tried, even if the
    // fetches fail.
    _mustBeInEndlessLeagueRequestSent = true;
    Signals::Get<RequestLoadingPopup>().Dispatch(Reason);
    Log::Warning("Player should be in endless league but IT IS NOT !");
    // A second, delayed fetch follows the first. Only the first closes the loading popup.
    Game::Common::Utils::DelayedCall(2, {this, [] { EndlessLeagueManager::FetchLeaderboardData(8); }});
    EndlessLeagueManager::FetchLeaderboardData(
        5, {this, [] { Signals::Get<RequestCloseLoadingPopup>().Dispatch(Reason); }});
  }

  // True once per level and session: a hint level that is already in the list no longer counts.
  bool CanShowHintTutorials() const {
    return IsHintLevel(GlobalSaveData::Level()) &&
           !Game::Common::Contains(_shownHintTutorialsForCurrentSession, GlobalSaveData::Level());
  }

  void LevelStartPopup_OnPlay(DateTime tapTime) {
    // Out of lives, the player gets the popup with the mark that a refill is meant to lead into
    // play.
    if (!GameManager::Instance()->CanStartGamePlay(tapTime)) return ShowNoMoreLives(true);
    const Ref<MetaSceneManager>& scenes = MetaSceneManager::Instance();
    const bool isDownloading = scenes && scenes->IsAnyMetaSceneDownloadContinues();
    // The start keeps the time of the tap, so time spent in the hint window does not change the
    // moment it is given.
    const Action<> start(this, [tapTime] { GameManager::Instance()->StartGameplay({}, false, tapTime); });
    // Without a download or a due hint, play starts at once. On hint level 12, the first tap goes
    // through the window and the next one in the same session goes straight to play, unless a
    // scene is downloading.
    if (!isDownloading && !CanShowHintTutorials()) return start();
    // During a download the window serves as a wait and is not counted, so the level's hint stays
    // due for a later tap.
    if (!isDownloading) _shownHintTutorialsForCurrentSession.push_back(GlobalSaveData::Level());
    Signals::Get<RequestShowHintLoadingWindow>().Dispatch(
        std::make_shared<HintLoadingWindowProperties>(HintLoadingReason::MetaLoadingWait, 2, start));
    Frame().CloseWindow(StartPopupId(), true);  // or it would show again for a moment when the hint closes
  }

  // A retry carries no tap time and uses the check of lives as it stands now.
  static void GameFailPanel_OnLevelRetry() {
    if (GameManager::Instance()->CanStartGamePlay())
      GameManager::Instance()->StartGameplay({}, true);
    else
      ShowNoMoreLives(true);
  }

  // The popup subscribes to the signal when it is created, so it is shown first.
  static void ShowNoMoreLives(bool isRefillToStartGameplay) {
    Frame().ShowScreen("NoMoreLivesPopup");
    Signals::Get<SetNoMoreLivesPopupRefillAction>().Dispatch(isRefillToStartGameplay);
  }

  // Held in memory only, so hints can show again after the game is restarted.
  std::vector<int> _shownHintTutorialsForCurrentSession;
  bool _mustBeInEndlessLeagueRequestSent = false;

  BOOST_DESCRIBE_CLASS(LevelStartRequests, (Component), (), (), ())
};
ENGINE_COMPONENT(LevelStartRequests);

}  // namespace
