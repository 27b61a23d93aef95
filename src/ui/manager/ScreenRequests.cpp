// Which screen answers which signal. What a signal carries are the properties of its screen: include their header here
// when there is one.
#include "board/play/BoardManager.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/signals/OfferSignals.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "foundation/signals/StoreSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "meta/scenes/MetaSceneSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/services/HelpDeskManager.h"
#include "ui/framework/UIFrame.h"
#include "ui/manager/UIManager.h"
#include "ui/popups/ExplanationMiniPopup.h"
#include "ui/popups/WarningProps.h"

namespace {

// The log is added before the FAQ opens, so that it is already attached when the player gets
// there.
void OpenHelpDesk() {
  MarketingSDK::HelpDesk().AddBackendEventsLog();
  MarketingSDK::HelpDesk().ShowFAQs();
}

}  // namespace

// The general case: the listener takes no arguments, so whatever the signal carries is dropped and
// the screen opens without properties.
template <class... Payload>
void UIManager::OpenOn(ASignal<Payload...>& signal, const char* screenId) {
  // Only the pointer is captured, not the text. Pass a string literal, or something else that
  // outlives the listener.
  signal.AddListener(this, [this, screenId] { OpenWindow(screenId); });
}

// Overload resolution prefers this more specialised form when the signal carries exactly one
// shared pointer, and the pointer then goes on to the window as its properties.
template <class Properties>
void UIManager::OpenOn(ASignal<std::shared_ptr<Properties>>& signal, const char* screenId) {
  signal.AddListener(this, [this, screenId](const std::shared_ptr<Properties>& properties) {
    // True only if Properties is a complete type here, that is, if its header is included above.
    // For a type that is merely declared, sizeof is invalid, the requirement yields false instead
    // of an error, and the window opens without properties. Adding or removing an include can
    // therefore change what a screen receives, with no message from the compiler.
    if constexpr (requires { sizeof(Properties); })
      OpenWindow(screenId, properties);
    else
      OpenWindow(screenId);  // nobody can have made any
  });
}

// Most entries tie one signal to one fixed screen id. Those written out as lambdas have a
// condition, close something, or must answer even when no screen appears.
void UIManager::ListenToScreenRequests() {
  // With these two signals the sender names the screen itself, as the payload goes straight to the
  // method.
  Signals::Get<UIManagerRequestOpenScreen>().AddListener(this, &UIManager::ShowScreen);
  Signals::Get<RequestShowPopup>().AddListener(this, &UIManager::OpenWindow);

  // In a level
  Signals::Get<BoardManagerRequestTapToSkipPanel>().AddListener(this, [this] { ShowPanel("TapToSkipPanel"); });
  // The signal's object is not needed. The instance is tested before its state, because there may
  // be no board, and the options stay shut while the board cannot switch state.
  Signals::Get<SuperPowerPanelSettingClickSignal>().AddListener(this, [this](const Ref<Object>&) {
    if (BoardManager::Instance() && BoardManager::Instance()->CanSwitchBoardState()) OpenWindow("BoardOptionsPopup");
  });
  // The counterpart of SuperPowerSelected, which GoldPurchases calls. It belongs to a running
  // board and is to be sent only while there is one.
  Signals::Get<SuperPowerExitSignal>().AddListener(
      this, [] { BoardManager::Instance()->SuperPowers.SuperPowerDeSelected(); });
  // Leaving through the board options leads to a question first and not straight out of the level.
  Shows<UI::Panels::Board::BoardOptionsExitSignal>("QuitConfirmPopup");
  Opens<SuperPowerPanelButtonClickSignal>("PurchasePopup");
  Opens<UI::Popups::Booster::BoosterUIItemPurchasePopSignal>("PurchasePopup");
  // One signal serves both directions: true shows the panel and false hides it.
  Signals::Get<ToggleHighlighterSignal>().AddListener(this,
                                                      [this](bool shows, const std::shared_ptr<HighlighterProps>&) {
                                                        if (shows)
                                                          ShowPanel("HighlighterPanel");
                                                        else
                                                          _uiFrame->HidePanel("HighlighterPanel");
                                                      });

  // Explanations
  Opens<RequestShowTutorial>("TutorialPopup");
  // Closes by id, so the string must stay equal to the one opened for RequestShowTutorial just
  // above. The same holds for the other pairs of show and hide requests below.
  Signals::Get<RequestHideTutorial>().AddListener(this, [this] { _uiFrame->CloseWindow("TutorialPopup"); });
  Opens<RequestShowConnectItemGameModeTutorialPopup>("ConnectItemsGameModeTutorialPopup");
  Shows<WinStreakTutorialRequested>("WinStreakUnlockTutorialPopup_New");
  Shows<RequestShowTeamUnlockedPopup>("TeamUnlockedTutorialPopup");
  Opens<RequestShowSuperPowerUnlockedPopup>("SuperPowerUnlockedPopup");
  Opens<RequestShowExplanationMiniPopup>("ExplanationMiniPopup");
  // This hide request acts on the window id alone, whoever asked for the popup.
  Signals::Get<RequestHideExplanationMiniPopup>().AddListener(
      this, [this] { _uiFrame->CloseWindow("ExplanationMiniPopup"); });
  Opens<RequestShowDoubleBoosterTooltip>("DoubleBoosterTooltip");
  Opens<RequestShowHintLoadingWindow>("HintLoadingWindow");
  // Whoever opens the loading window must also send this when the hint has come or failed, as
  // nothing here closes it after a time.
  Signals::Get<RequestHideHintLoadingWindow>().AddListener(this,
                                                           [this] { _uiFrame->CloseWindow("HintLoadingWindow"); });

  // The menu
  Shows<RequestTestHapticPopup>("HapticTestPanel");
  Opens<RequestMenuOptionsPopup>("MainMenuOptionsPopup");
  Shows<RequestShowNewsPopup>("News_Popup");
  Shows<RequestShowRateUsPopup>("RateUs_PopUp");
  // Feedback has no screen of its own in the game; the help desk takes it.
  Signals::Get<RequestShowFeedbackPopup>().AddListener(this, &OpenHelpDesk);
  Opens<RequestShowConfirmationPopup>("ConfirmationPopup");
  Opens<RequestShowInternetNeededPopup>("InternetNeededPopup");
  Opens<RequestFacebookLoginStatusPopup>("ConnectionStatusInformationPopup");
  Opens<RequestShowForceUpdateNeeded>("NoNewLevelsYetPopup");

  // Other players
  Signals::Get<RequestShowEndlessLeagueLeaderboardPopup>().AddListener(this, [this] {
    // Both windows are closed before the leaderboard is shown: the one for a player without new
    // levels, which would otherwise stay open, and a leaderboard that is already up, so that a
    // repeated request starts from a closed one.
    _uiFrame->CloseWindow("NoNewLevelsYetPopup", true);
    _uiFrame->CloseWindow("EndlessLeagueLeaderboardPopup", true);
    ShowScreen("EndlessLeagueLeaderboardPopup");
  });
  Shows<RequestShowEndlessLeagueUnlockPopup>("EndlessLeague_EnterPopUp");
  Opens<RequestShowTeamEditPopup>("TeamEdit_Popup");
  Opens<RequestShowTeamLogoSelectionPopup>("TeamLogoSelection_Popup");
  Shows<RequestShowTeamFreeLivesPopup>("TeamFreeLivesPopup");
  Opens<RequestWeeklyInfoTutorialPopup>("WeeklyInfoTutorialPopup");

  // The places
  Opens<RequestMetaScenePopup>("MetaScenePopup");
  Opens<DialogueSceneRequested>("DialoguePopup");
  Opens<ShowMetaSceneTaskPopupRequested>("MetaSceneTaskPopup");
  Shows<ShowMetaSceneNotEnoughStarPopupRequested>("MetaSceneNotEnoughStarPopup");
  // Whoever requests the cutscene waits for CutSceneClosed, so each request has to lead to that
  // signal in the end.
  Signals::Get<ShowCutSceneRequested>().AddListener(this, [this] {
    Log::Info("OnShowCutSceneRequested called !");
    // Needs both a cutscene not yet shown and a screen to show it on. If the flag is already true,
    // for example, HasScreen is not even asked and the closing signal goes out at once. The flag
    // is only read here; setting it is left to others.
    if (!MetaSceneSaveData::_isCutsceneShown && HasScreen("CutSceneWindow"))
      ShowScreen("CutSceneWindow");
    else
      Signals::Get<CutSceneClosed>().Dispatch();  // the way of a new player goes on behind it
  });
  Signals::Get<RequestMetaSceneCompletedPopup>().AddListener(this, [this](const Action<>& onComplete) {
    OpenWindow("MetaSceneCompletedPopup");
    // Without such a screen there is nothing that could report its end, so the callback runs at
    // once and the sequence waiting for it does not stall.
    if (!HasScreen("MetaSceneCompletedPopup")) onComplete();
  });
  // The payload picks the window: true offers the next chapter, false says that a connection is
  // needed.
  Signals::Get<RequestMetaSceneUnlockNextChapterPopup>().AddListener(this, [this](bool isNextMetaSceneReady) {
    OpenWindow(isNextMetaSceneReady ? "MetaSceneUnlockNextChapterPopup" : "InternetNeededPopup");
  });
  // A panel and not a window, so its counterpart below must use HidePanel and not CloseWindow.
  Signals::Get<RequestShowMetaSceneLoadingPanel>().AddListener(this, [this] { ShowPanel("MetaSceneLoadingPanel"); });
  Signals::Get<RequestHideMetaSceneLoadingPanel>().AddListener(
      this, [this] { _uiFrame->HidePanel("MetaSceneLoadingPanel"); });
}

// Continues ListenToScreenRequests for the store, offers and events, with the same helpers and the
// same rules for properties.
void UIManager::ListenToEventRequests() {
  // The store and its offers
  Opens<RequestShowStorePopup>("StorePopup");
  Opens<RequestStoreSuccessPopup>("StoreSuccessPopup");
  Opens<StoreWarningRequested>("StoreWarningPopup");
  Opens<RequestPrematurePurchasePopup>("PrematureBoosterInfoPopup");
  Shows<PiggyBankPopupRequested>("PiggyBankPopup");
  // One request clears both. Neither is tested for being open, so the sender need not know which
  // of them is up.
  Signals::Get<RequestHideStoreAndOutOfMovePanels>().AddListener(this, [this] {
    _uiFrame->CloseWindow("OutOfMovePanel");
    _uiFrame->CloseWindow("StorePopup");
  });
  Opens<RequestShowLimitedTimeOffersEventPopup>("LimitedTimeOffersEventPopup");
  Opens<RequestShowMultiBundleOfferEventPopup>("MultiBundleOfferEventPopup");
  Opens<RequestShowChainRewardsEventPopup>("ChainRewardsEventPopup");
  Opens<RequestShowJourneyPassEventPopup>("JourneyPassEventPopup");
  // The words of the id stand in another order than those of the signal. Ids are plain strings
  // that the compiler cannot check, so copy them from the screen and do not derive them from the
  // signal.
  Opens<RequestShowJourneyPassEventActivatePremiumPopup>("JourneyPassEventPremiumActivatePopup");
  Opens<RequestShowJourneyPassEventStartPopup>("JourneyPassEventStartPopup");
  Opens<RequestShowJourneyPassEventCollectPreviousRewardsPopup>("JourneyPassEventCollectPreviousRewardsPopup");
  Opens<RequestShowJourneyPassEventPremiumRewardsPopup>("JourneyPassEventPremiumRewardsPopup");

  // Events
  Opens<RequestShowRushEventPopup>("RushEventPopup");
  // The signal's name is general, but it leads to this one event only.
  Opens<OnEventPopupRequested>("ProgressiveEvent_PopUp");
  Opens<RequestShowTriplePlaneEventPopup>("TriplePlane_Popup");
  // Here too the id differs from the signal's name and has to stay as the screen is called.
  Opens<RequestShowDoubleColorBlasterEventPopup>("DoubleWindmill_Popup");
  Opens<RequestShowRewardMiniPopup>("RewardMiniPopup");
  Opens<RequestShowRewardEarnPopup>("BaseRewardEarnPopup");
  Opens<RequestShowWinstreakEventPopup>("WinstreakEvent_Popup");
  Opens<RequestShowWinstreakEventInfoPopup>("WinStreakEvent_InfoPopup");
  // Opened like a window although the id ends in Panel. The helper, not the name, decides how a
  // screen is treated.
  Opens<RequestShowWinstreakEventTutorialPopup>("WinStreakEvent_TutorialPanel");
  Opens<RequestShowLevelRaceEventPopup>("LevelRaceEvent_Popup");
  Opens<RequestShowLevelRaceEventInfoPopup>("LevelRaceEvent_InfoPopup");
  Opens<RequestShowLevelRaceEventTutorialPopup>("LevelRaceEvent_TutorialPanel");
  // For this event and the two team events below, the main popup goes through Shows and its info
  // popup through Opens, whereas the win streak and level race events above use Opens throughout.
  // Keep the helper of each screen when moving or copying a line.
  Shows<RequestShowBadgeRaceEventPopup>("BadgeRaceEventPopup");
  Opens<RequestShowBadgeRaceEventInfoPopup>("BadgeRaceEventInfoPopup");
  Shows<RequestShowTeamBattlePopup>("TeamBattleEventPopup");
  Opens<RequestShowTeamBattleInfoPopup>("TeamBattleEventInfoPopup");
  Shows<RequestShowTeamProgressiveEventPopup>("TeamProgressiveEventPopup");
  Opens<RequestShowTeamProgressiveEventInfoPopup>("TeamProgressiveEventInfoPopup");
}
