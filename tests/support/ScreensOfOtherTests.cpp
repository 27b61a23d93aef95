/*
 * Holds a constant table that pairs each screen with a test that opens it, grouped by the reason
 * why the month's player may miss it. There is no lookup here: callers walk the span and match the
 * ids themselves. The names are plain strings that the compiler cannot check, so renaming a
 * screen, suite or test means changing its row too.
 */
#include "support/ScreensOfOtherTests.h"

// The array is static because the returned span only points at it; a local array would be gone
// when the caller reads it. The length follows from the rows, so a new row needs no other change.
std::span<const ScreenOfOtherTest> ScreensOfOtherTests() {
  // A screen has one row, but a test may serve several: both boost popups name the same
  // BoostDayTest.
  static constexpr ScreenOfOtherTest screens[] = {
      // These wait for the network.
      {"ConfirmationPopup", "GeneralPopupsTest", "AConfirmationCallsOnlyTheChosenCallback"},
      {"ConnectionStatusInformationPopup", "GeneralPopupsTest", "TheLoginResultNamesTheNetwork"},
      {"News_Popup", "NewsTest", "OpeningAMessageMarksItReadAndOnlyWebLinksOpen"},
      {"StandInPopup", "ScreenRouteTest", "OnlyADeclaredStandInOpensTheStandInPopup"},

      // These come after level 150.
      {"DoubleWindmill_Popup", "BoostDayTest", "BothBoostsAreAnnouncedInTurnSurviveAKillAndEndWithALoss"},
      {"TriplePlane_Popup", "BoostDayTest", "BothBoostsAreAnnouncedInTurnSurviveAKillAndEndWithALoss"},
      {"InternetNeededPopup", "LevelEntryTest", "AfterTheLastLevelTheLeagueNeedsAConnection"},
      {"MetaScenesAreNeededToBeCompletedPopup", "SceneFlowTest", "TheLeagueArenaReplacesTheSceneUntilStarsAreSpent"},
      {"NoNewLevelsYetPopup", "GeneralPopupsTest", "AForcedUpdateCannotBeClosed"},

      // The shipped configuration does not open these.
      {"ConnectItemsGameModeTutorialPopup", "TutorialsTest", "BonusAndConnectLevelsAreExplainedOnce"},
      {"LevelStartPopup_ConnectItemsMode", "LevelEntryTest", "AConnectLevelHasItsOwnPopupAndIsLeftWithoutAQuestion"},
      {"CutSceneWindow", "SceneFlowTest", "TheCutScenePlaysOnce"},
      {"DialoguePopup", "SceneFlowTest", "ADialogueFollowsTheReplayWhenRemoteConfigAsksForIt"},
      {"HapticTestPanel", "DebugToolsTest", "ThePanelOpensOnlyWhenAllowedAndPausesTheGame"},
      {"MainMenuOptionsPanel", "OptionsTest", "TheOptionsPageHidesItselfAndLeavesTheHomePageUsable"},
      {"NewPiggyBankPopup", "PiggyBankTest", "AutomaticPopupRules"},

      // These depend on luck, or on something that the month's player does not do.
      {"DoubleBoosterTooltip", "GeneralPopupsTest", "TheDoubleBoosterTooltipStaysOnTheScreenUntilTheNextTouch"},
      {"MetaSceneNotEnoughStarPopup", "SceneFlowTest", "APurchaseSurvivesAKillInTheSameFrameAndOpensFurtherTasks"},
      {"PrematureBoosterInfoPopup", "StoreScreenTest", "ABundleFromThePageIsGrantedAtOnceAndShownOnTheHomePage"},
      {"RewardMiniPopup", "RushEventTest", "FromTheInvitationToAPrizeThatIsPaidOnce"}};
  return screens;
}
