/*
 * Plays the menu through taps, keys and signals and checks how stars, tasks, scenes, replays and
 * dialogues depend on one another. A test begins with a number of stars, acts, lets game time pass
 * and compares the saved progress with what is on screen. Remote values that shape the start are
 * set before the game begins or restarts. Restarting or killing the game in between shows what had
 * really been saved by then.
 */
#include "board/level/LevelManager.h"
#include "engine/assets/AddressedAssets.h"
#include "engine/assets/Templates.h"
#include "engine/input/Seen.h"
#include "engine/text/Terms.h"
#include "events/framework/RewardMiniPopupProperties.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "meta/scenes/MetaSceneLandingConfiguration.h"
#include "meta/scenes/dialogue/DialogueWindow.h"
#include "sdk/core/util/UserUtils.h"
#include "social/leaderboards/EndlessLeagueSaveData.h"
#include "support/MetaSceneTest.h"
#include "support/ShowsScreen.h"
#include "ui/framework/UIFrame.h"
#include "ui/menu/home/MainMenuPanel.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class SceneFlowTest : public MetaSceneTest {
 protected:
  static auto& Network() { return Engine::AddressedAssets::Current().Outside; }
  static std::string ShownSceneId() { return Manager().GetCurrentMetaSceneInformation()->id; }

  // Levels count from one, so 2 leads to scene A2. The switches happen one at a time until the
  // saved level is reached, and saving at the end makes a later restart begin from this scene.
  void JumpToScene(int level) {
    while (MetaSceneSaveData::GetMetaSceneLevel() < level) Manager().SwitchToNextMetaScene__Editor();
    World->Run(0.5);
    SaveManager::SaveAll();
  }
  // The available tasks are asked for anew in each round, because completing one can open others.
  void CompleteSceneSilently() {
    while (!Manager().IsSceneCompleted()) Manager().CompleteTask(Manager().GetAvailableTasks().at(0).taskId);
    Signals::Get<RequestMainMenuPanelMetaSceneProgress>().Dispatch(false, nullptr);
  }
  // Replays a scene off the screen, as the diary does.
  double ReplaySeconds(const MetaSceneInformation& scene) {
    // The replay gets a container of its own, so its items do not mix with those on the menu.
    Object& container = Engine::RectTransform::Of(Object::New("replay")).GetObject();
    bool hasEnded = false;
    Manager().DiaryPanelPlayMetaSceneFromStartToEnd(std::make_shared<MetaSceneInformation>(scene),
                                                    {this, [&hasEnded] { hasEnded = true; }}, container);
    int frames = 0;
    // At most 1200 steps of 1/60 s: a replay that never ends fails the test after 20 seconds of
    // game time instead of hanging it. The number of steps also gives the duration, so 90 frames
    // are 1.5 s.
    for (; !hasEnded && frames < 1200; ++frames) World->Step(1.0f / 60);
    EXPECT_TRUE(hasEnded);
    container.Destroy();
    World->Run(0.1);
    return frames / 60.0;
  }
  template <class Signal>
  void Count(int& count) {
    // The counter is held by reference and must live as long as the signal can still be
    // dispatched.
    Signals::Get<Signal>().AddListener(this, [&count] { ++count; });
  }
  template <class T>
  static T& ComponentOf(const std::string& screenId) {
    return *UIFrameHelper::UIFrame->FindScreen(screenId)->GetObject().GetInChildren<T>(true);
  }
};

TEST_F(SceneFlowTest, APurchaseSurvivesAKillInTheSameFrameAndOpensFurtherTasks) {
  ShowsScreen("MetaSceneNotEnoughStarPopup");
  ASSERT_TRUE(BeginWithStars(4));
  EXPECT_EQ(Manager().GetAvailableTasks().size(), 1u);
  MetaSceneSaveData::SetTaskIdCompleted(42);  // which an update has dropped
  // No frame runs between this call and the restart, so both the payment and the task have to be
  // saved within the call.
  Manager().PurchaseMetaSceneTask(1, nullptr, nullptr);
  ASSERT_TRUE(Restart());
  EXPECT_EQ(Stars(), 3);
  // The unknown id 42 is not reported as bought, and it does not keep the following tasks from
  // opening.
  EXPECT_THAT(BoughtTasks(), ElementsAre(1));
  EXPECT_EQ(Manager().GetAvailableTasks().size(), 2u);

  ASSERT_TRUE(TapFirstTask());
  // Input is blocked from the tap until the task has been played and the popup is back, so a
  // second tap cannot buy anything meanwhile.
  EXPECT_FALSE(UIFrameHelper::CanUserGiveInput());
  ASSERT_TRUE(WaitFor("MetaSceneTaskPopup"));
  ASSERT_TRUE(WaitForInput());
  Do("tap 760 88");  // the star counter, which the popup has raised
  EXPECT_FALSE(IsOpen("MetaSceneNotEnoughStarPopup"));
  Do("tap task0/price/buy");  // one star too few
  ASSERT_TRUE(WaitFor("MetaSceneNotEnoughStarPopup"));
  // 4 - 1 for the first task - 2 for the second leaves 1. The refused third purchase takes
  // nothing.
  EXPECT_EQ(Stars(), 1);
  EXPECT_THAT(BoughtTasks(), ElementsAre(1, 2));
}

TEST_F(SceneFlowTest, ARefusedPurchaseOrAHiddenHomePageLeavesTheMenuUsable) {
  ASSERT_TRUE(BeginWithStars(1));
  // Task 2 costs two stars and one is held. The request is refused with an error, but input must
  // come back all the same.
  Signals::Get<RequestMetaSceneTaskComplete>().Dispatch(2);
  ASSERT_TRUE(WaitForInput());
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Not enough currency")));

  Signals::Get<RequestMetaSceneTaskComplete>().Dispatch(1);
  World->Run(1);
  // The panel is switched off while the bought task is still being carried out. The popup has to
  // return anyway, so the flow must not hang on an animation of the hidden page.
  UIFrameHelper::UIFrame->FindScreen("MenuPanel")->GetObject().SetActive(false);
  EXPECT_TRUE(WaitFor("MetaSceneTaskPopup"));
  EXPECT_THAT(BoughtTasks(), ElementsAre(1));
}

TEST_F(SceneFlowTest, APurchaseThatFailsHalfwayDoesNotKeepTheInput) {
  ASSERT_TRUE(BeginWithStars(1));
  // Throws in the middle of the purchase, when input is already blocked. The exception does not
  // leave the Dispatch below; it turns up among the reported errors, and the block is lifted after
  // a while.
  Signals::Get<PlayerStarChanged>().AddListener(this, [] { throw std::runtime_error("broken"); });
  Signals::Get<RequestMetaSceneTaskComplete>().Dispatch(1);
  EXPECT_FALSE(UIFrameHelper::CanUserGiveInput());
  EXPECT_TRUE(WaitForInput());
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("broken")));
}

TEST_F(SceneFlowTest, ASceneIsPaidOnceAndASkippedReplayEndsOnce) {
  ASSERT_TRUE(BeginWithStars(3));
  const int gold = GlobalSaveData::PlayerGold();
  // Measured beforehand, so that the skip further down can be placed shortly before the natural
  // end.
  const double replaySeconds = ReplaySeconds(*Manager().GetCurrentMetaSceneInformation());
  Manager().CompleteAllTasksExceptLast__Editor();
  ASSERT_TRUE(TapFirstTask());
  // The gold is credited once the last task is bought, before the reward popup is collected. The
  // same sum is expected after the restart, so neither collecting nor completing the scene again
  // may pay a second time.
  EXPECT_EQ(GlobalSaveData::PlayerGold(), gold + 500);
  ASSERT_TRUE(CollectSceneReward());

  int endings = 0;
  Count<RequestMainMenuOpenAnimation>(endings);
  World->Run(replaySeconds - 0.6);  // within the last second of the replay
  ASSERT_EQ(endings, 0);
  Do("tap MenuPanel/skip");
  // Long enough for the natural end of the replay to pass too, which must not be announced as a
  // second ending.
  World->Run(3);
  EXPECT_EQ(endings, 1);

  Manager().CompleteCurrentScene();
  ASSERT_TRUE(UnlockNextScene());
  ASSERT_TRUE(Restart());
  EXPECT_EQ(GlobalSaveData::PlayerGold(), gold + 500);
  EXPECT_EQ(ShownSceneId(), "A2");
  EXPECT_THAT(MetaSceneSaveData::CompletedMetaSceneIds(), ElementsAre("A1"));
  EXPECT_THAT(BoughtTasks(), ElementsAre());
}

TEST_F(SceneFlowTest, AReplayOverlapsTasksUnlessALaterOneTouchesTheirItems) {
  ASSERT_TRUE(BeginWithStars(0));
  MetaSceneInformation scene = *Manager().GetCurrentMetaSceneInformation();
  scene.replayTaskIdOrder.clear();
  scene.metaSceneTaskInformations.resize(2);
  const Ref<AMetaSceneItem> firstItem = scene.metaSceneTaskInformations[0].metaSceneObjects[0].metaSceneItem;
  // Half the time the first item needs at replay speed. With a duration of 2 s and a multiplier of
  // 2, for example, this is 0.5 s.
  const double halfOfFirst = firstItem->GetAnimationDurationForGivenStep(0) / 2 /
                             ConstantsManager::UIAnimationConstants().metaSceneReplaySpeedMultiplier;
  // The difference has to be well above the tolerance of 0.1 used below, or the comparison would
  // also pass without any waiting.
  ASSERT_GT(halfOfFirst, 0.2);
  const double overlapped = ReplaySeconds(scene);

  MetaSceneTaskInformation& second = scene.metaSceneTaskInformations[1];
  // Both lists name the first item in both rounds. The flags decide which list counts, so each
  // flag is shown to hold back the second task by itself.
  second.metaSceneItemsToHide = {firstItem};
  second.mustTriggerMetaSceneItemStepIndexContainers = {{firstItem, 0}};
  for (const bool hides : {true, false}) {
    second.mustHideAnotherMetaSceneItem = hides;
    second.mustTriggerAnotherMetaScenesAnimations = !hides;
    // Normally the second task starts when the first is halfway through. If it touches the first
    // one's item it waits for the end, which makes the replay longer by the other half.
    EXPECT_NEAR(ReplaySeconds(scene) - overlapped, halfOfFirst, 0.1) << hides;
  }
}

TEST_F(SceneFlowTest, AFailedChapterLoadChangesNothingAndASecondCallDuringALoadIsIgnored) {
  ASSERT_TRUE(BeginWithStars(0));
  JumpToScene(2);
  // Sizes lists what still has to be downloaded. A2 is not in it and is there at once, while A3_v1
  // cannot be fetched without a connection.
  Network() = {.Delay = 1, .IsReachable = false, .Sizes = {{"MetaScenes/A3_v1", 1000}}};
  CompleteSceneSilently();
  Do("tap MenuPanel/build");
  ASSERT_TRUE(WaitFor("InternetNeededPopup"));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("Loading Next MetaScene is failed")));

  Manager().SwitchToNextMetaScene();
  World->Run(2);
  EXPECT_EQ(ShownSceneId(), "A2");
  // The finished scene stays finished after the failure, so the switch can be tried again.
  EXPECT_TRUE(Manager().IsSceneCompleted());

  Network().IsReachable = true;
  Manager().SwitchToNextMetaScene();
  // Comes while the load of one second is still running. If it counted, A3_v1 would be completed
  // as well or passed over, and the list below would be longer.
  Manager().SwitchToNextMetaScene();
  World->Run(2);
  EXPECT_EQ(ShownSceneId(), "A3_v1");
  EXPECT_THAT(MetaSceneSaveData::CompletedMetaSceneIds(), ElementsAre("A1", "A2"));
}

TEST_F(SceneFlowTest, TheFallbackSceneIsOnlyDisplayedUntilTheRealOneArrives) {
  ASSERT_TRUE(BeginWithStars(50));
  JumpToScene(3);
  Manager().PurchaseMetaSceneTask(1, nullptr, nullptr);
  Kill();
  // Twelve seconds is more than the loading panel waits. It gives up after five, and the game
  // opens with A2 in place of A3_v1.
  Network() = {.Delay = 12, .Sizes = {{"MetaScenes/A3_v1", 1000}}};
  ASSERT_TRUE(Begin());
  EXPECT_TRUE(IsOpen("MetaSceneLoadingPanel"));
  ASSERT_TRUE(World->RunUntil([] { return !IsOpen("MetaSceneLoadingPanel"); }, 6));
  EXPECT_EQ(ShownSceneId(), "A2");
  EXPECT_TRUE(Manager().GetAvailableTasks().empty());
  // Progress belongs to A3_v1 while A2 is on screen, so neither a purchase nor a completion may
  // take effect now.
  Manager().PurchaseMetaSceneTask(2, nullptr, nullptr);
  Manager().CompleteCurrentScene();
  // The 50 stars less the price of the one task bought before the game was killed.
  EXPECT_EQ(Stars(), 47);
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("after 5 seconds"), HasSubstr("is null")));

  // More than five of the twelve seconds are over, so the rest of the download fits into this
  // limit. The task bought earlier is still there once the real scene is shown.
  ASSERT_TRUE(World->RunUntil([] { return Manager().IsInitialSceneFetchSuccess(); }, 10));
  EXPECT_EQ(ShownSceneId(), "A3_v1");
  EXPECT_THAT(BoughtTasks(), ElementsAre(1));
}

TEST_F(SceneFlowTest, OnlyTheNextTwoScenesAreDownloadedAhead) {
  ASSERT_TRUE(BeginWithStars(0));
  GlobalSaveData::_level = RemoteConfigs::HintLoadingScreenActiveLevel + 1;
  Network() = {.Delay = 0.5, .Sizes = {{"MetaScenes/A3_v1", 9}, {"MetaScenes/A4_v1", 9}}};
  Manager().TryLoadingNextMetaScenes();
  EXPECT_TRUE(World->RunUntil([] { return Manager().IsAnyMetaSceneDownloadContinues(); }, 2));
  // Enough time for both downloads at half a second each, so A4_v1 is not left over for lack of
  // time.
  World->Run(3);
  EXPECT_FALSE(Manager().IsAnyMetaSceneDownloadContinues());
  // A finished download disappears from Sizes. From A1 the next two scenes are A2, which needs
  // none, and A3_v1; A4_v1 is the third and stays.
  EXPECT_THAT(Network().Sizes, ElementsAre(testing::Key("MetaScenes/A4_v1")));
}

TEST_F(SceneFlowTest, RemoteValuesChangeOrderCostsAndRewards) {
  // B9 is no known scene. It is reported and left out, and the others keep their order.
  SetRemote("MetaSceneOrder", "A1,B9,A2");
  SetRemote("MetaScenesConfig", R"({"datas": [{"id": "A1", "rewards": [{"rewardType": 14, "amount": 60}],
      "taskInfoDatas": [{"taskId": 5, "cost": 7}, {"taskId": 42, "cost": 1}]}]})");
  ASSERT_TRUE(BeginWithStars(0));
  EXPECT_THAT(TakeErrors(), testing::Each(HasSubstr("MetaScene Id : B9")));
  EXPECT_THAT(Manager().MetaSceneIds(), ElementsAre("A1", "A2"));
  // Without remote values a single task is open at the start. The remote entry for task 5 names no
  // prerequisites, so that task is open as well.
  EXPECT_EQ(Manager().GetAvailableTasks().size(), 2u);
  EXPECT_EQ(Manager().GetStarCountToCompleteCurrentMetaScene(), 14);

  int seconds = 0;
  Signals::Get<RequestShowRewardMiniPopup>().AddListener(
      this, [&seconds](const auto& preview) { seconds = preview->eventTypeAmounts.at(0).Amount; });
  Do("tap MenuPanel/build");
  Do("tap MetaSceneTaskPopup/chest");
  // The remote amount of 60 reaches the preview multiplied by 60.
  EXPECT_EQ(seconds, 3600);

  // An order without any known id is not adopted. The list falls back to one with more scenes than
  // the two from before, and two errors are reported.
  MetaSceneRemoteSettings::MetaSceneOrder = "nothing";
  Manager().UpdateMetaSceneIdsFromRemote();
  EXPECT_GT(Manager().MetaSceneIds().size(), 2u);
  EXPECT_EQ(TakeErrors().size(), 2u);
}

TEST_F(SceneFlowTest, RemotePrerequisitesThatCannotBeMetLeaveNoTaskOut) {
  // Task 1 waits for an id that no task has, and tasks 2 and 3 wait for each other. Followed to
  // the letter, none of the three could ever be bought.
  SetRemote("MetaScenesConfig", R"({"datas": [{"id": "A1", "taskInfoDatas": [{"taskId": 1, "prerequisiteIds": [42]},
      {"taskId": 2, "prerequisiteIds": [1, 3]}, {"taskId": 3, "prerequisiteIds": [2]}]}]})");
  ASSERT_TRUE(BeginWithStars(0));
  EXPECT_THAT(TakeErrors(), testing::IsSupersetOf({HasSubstr("Task 1 of scene A1"), HasSubstr("Task 2 of scene A1")}));
  EXPECT_EQ(Manager().GetAvailableTasks().size(), 2u);
  // Finishes only if each task opens at some point. With tasks left and none available, at(0)
  // would throw and fail the test.
  CompleteSceneSilently();
}

TEST_F(SceneFlowTest, WithoutTheMetaGameTheHomePageShowsAPlainPicture) {
  SetRemote("MetaSystemType", "0");
  ASSERT_TRUE(BeginWithStars(5));
  EXPECT_EQ(MainMenuPanel::MetaSceneBgImage()->sprite.Name(), "scenes/plain/home");
  // No scene items are built behind the picture.
  EXPECT_EQ(MainMenuPanel::MetaSceneSpineControllersParentTransform()->ChildCount(), 0);
  EXPECT_FALSE(IsOpen("MetaSceneLoadingPanel"));
}

TEST_F(SceneFlowTest, StarsThatNoLevelCanProvideAreGrantedOnceInTheLastScene) {
  ASSERT_TRUE(BeginWithStars(12));
  const int levelCount = LevelManager::Instance()->GetLevelCount();
  GlobalSaveData::_level = levelCount - 9;
  const int last = static_cast<int>(Manager().MetaSceneIds().size());
  JumpToScene(last - 1);
  // Nothing is granted before the last scene, although the level is already close to the end.
  EXPECT_EQ(Stars(), 12);
  JumpToScene(last);
  // The ten levels from levelCount - 9 to levelCount can still bring ten stars. The player is
  // raised from 12 to 20, so that both together make 30.
  EXPECT_EQ(Stars(), 30 - 10);
  // A second check finds nothing missing and must not add to the 20.
  Manager().CheckForMissingStar();
  EXPECT_EQ(Stars(), 30 - 10);
}

TEST_F(SceneFlowTest, AForcedPurchaseCannotBeClosedAndLeadsOnToThePlayButton) {
  using Landing = MetaSceneLandingConfiguration;
  ASSERT_TRUE(BeginWithStars(1));
  // The steps are worked off in this order: the forced purchase first, then the hint at the play
  // button.
  Landing::metaSceneLandingStepTypes = {MetaSceneLandingStepType::ForceBuyMetaStep1,
                                        MetaSceneLandingStepType::ForcePressLevel2};
  int playButtonTutorials = 0;
  Count<RequestPlayButtonTutorial>(playButtonTutorials);
  Do("tap tab4");
  Do("tap progress/go");
  ASSERT_TRUE(WaitFor("MetaSceneTaskPopup"));
  // Neither this tap nor the back key may close the popup as long as the purchase is forced.
  Do("tap 540 250");
  Do("key back");
  ASSERT_TRUE(IsOpen("MetaSceneTaskPopup"));

  ASSERT_TRUE(TapFirstTask());
  ASSERT_TRUE(WaitFor("MetaSceneTaskPopup"));
  // Closing works again after the purchase, and it starts the second step. With that the list is
  // used up and the current step is None.
  Do("tap MetaSceneTaskPopup/close");
  EXPECT_EQ(playButtonTutorials, 1);
  EXPECT_EQ(Landing::CurrentMetaSceneLandingStepType(), MetaSceneLandingStepType::None);
}

TEST_F(SceneFlowTest, TheDiaryReplaysAFinishedSceneWithoutChangingProgress) {
  ASSERT_TRUE(BeginWithStars(0));
  JumpToScene(2);
  Do("tap tab4");
  Do("tap completed/view");
  ASSERT_TRUE(WaitFor("MetaScenePopup"));
  // The reference is used again after the popup is closed. The window object stays, and just its
  // items are removed.
  const Object& items = *UIFrameHelper::UIFrame->FindScreen("MetaScenePopup")->GetObject().Find("scene/items");
  EXPECT_TRUE(items.Find("Well"));
  World->Run(5);
  Do("tap MetaScenePopup/close");
  World->Run(1);
  EXPECT_EQ(items.ChildCount(), 0);
  // The replay carries out the tasks of A1 once more, but none of them may be recorded for A2, the
  // current scene.
  EXPECT_THAT(BoughtTasks(), ElementsAre());
}

TEST_F(SceneFlowTest, ADialogueFollowsTheReplayWhenRemoteConfigAsksForIt) {
  ShowsScreen("DialoguePopup");
  using namespace Game::MetaScene::DialogueSystem;
  SetRemote("MetaSystemType", "1");
  ASSERT_TRUE(BeginWithStars(0));
  int endings = 0;
  Count<RequestMainMenuOpenAnimation>(endings);
  Manager().OnMetaSceneReplayFinishedForCurrentMetaScene();
  ASSERT_TRUE(WaitFor("DialoguePopup"));
  const DialogueSentence& bubble = ComponentOf<DialogueSentence>("DialoguePopup");
  ASSERT_TRUE(World->RunUntil([&] { return bubble.IsSentencing(); }, 2));

  // The line is still being written out. This tap completes its text and does not move on to the
  // next line.
  Do("tap 540 900");
  EXPECT_EQ(bubble.sentenceText->text, Engine::Terms::Current().Text("Places/Town/Line1"));
  // A drag is no tap: the first speaker's line stays, and the tap after it brings the second
  // speaker.
  Do("drag 100 900 900 1500");
  EXPECT_EQ(bubble.nameTagText->text, "Posy");
  Do("tap 540 900");
  EXPECT_EQ(bubble.nameTagText->text, "Dewey");
  // The menu animation has to wait for the dialogue, not just for the replay.
  EXPECT_EQ(endings, 0);
  Do("tap DialoguePopup/skip");
  World->Run(2);
  EXPECT_FALSE(IsOpen("DialoguePopup"));
  EXPECT_EQ(endings, 1);

  // A single speaker stands alone; a restored dialogue opens no window.
  Dialogue& monologue = *Engine::Templates::Find("scenes/town/Dialogue")->Copy().Get<Dialogue>();
  monologue.dialogue.resize(1);
  const Action<> count(this, [&endings] { ++endings; });
  // Jumping to the last frame calls back without a window, which makes the second ending.
  monologue.Play({.forceLastFrame = true, .OnComplete = count});
  EXPECT_FALSE(IsOpen("DialoguePopup"));
  monologue.Play({.OnComplete = count});
  World->Run(4);
  Do("tap 540 900");
  World->Run(2);
  // One ending each from the skipped dialogue, the restored monologue and the monologue that was
  // tapped to its end.
  EXPECT_EQ(endings, 3);
}

TEST_F(SceneFlowTest, TheBackKeySkipsTheReplayAndAMissedDialogueIsPlayedAtTheNextStart) {
  SetRemote("MetaSystemType", "1");
  ASSERT_TRUE(BeginWithStars(0));
  Manager().CompleteCurrentScene();
  ASSERT_TRUE(CollectSceneReward());
  for (const double seconds : {0.5, 2.0}) {  // the replay cannot be skipped at once
    EXPECT_FALSE(IsOpen("DialoguePopup"));
    World->Run(seconds);
    Do("key back");
    // The key is used up in both rounds, even at 0.5 s when it skips nothing. Otherwise the menu
    // would take it as a wish to quit.
    EXPECT_FALSE(IsOpen("GameQuitPopup"));
  }
  ASSERT_TRUE(WaitFor("DialoguePopup"));

  GlobalSaveData::_level = 60;
  SaveManager::SaveAll();
  SetRemote("MilestoneRewardsActive", "true");
  // The dialogue is open but not finished at this moment, so it counts as missed.
  ASSERT_TRUE(Restart());
  World->Run(3);
  // Dialogue and milestone reward are both due at this start. The dialogue goes first, and the
  // reward appears after it has been closed.
  ASSERT_TRUE(IsOpen("DialoguePopup"));
  EXPECT_FALSE(IsOpen("BaseRewardEarnPopup"));
  Do("key back");
  EXPECT_TRUE(CollectRewardPopup());
  ASSERT_TRUE(Restart());
  EXPECT_FALSE(IsOpen("DialoguePopup"));
}

TEST_F(SceneFlowTest, AThirdSpeakerReplacesTheOneOnTheSameSide) {
  using namespace Game::MetaScene::DialogueSystem;
  ASSERT_TRUE(BeginWithStars(0));
  Dialogue& dialogue = *Engine::Templates::Find("scenes/town/Dialogue")->Copy().Get<Dialogue>();
  auto& third = dialogue.dialogue.at(2).characterData;
  // Character data is held by pointer. Renaming a copy keeps the change to this one line;
  // otherwise it would show wherever the same data is used.
  third = std::make_shared<DialogueCharacterData>(*third);
  third->ID = "Baker";
  dialogue.Play({});
  std::vector<std::string> onScreen;
  for (int line = 0; line < 4; ++line) {
    // Four seconds let the line be written out in full, so the single tap below moves on instead
    // of completing the text.
    World->Run(4, 0.1f);
    onScreen.emplace_back();
    const Object& window = UIFrameHelper::UIFrame->FindScreen("DialoguePopup")->GetObject();
    for (const DialogueCharacter* speaker : window.GetAllInChildren<DialogueCharacter>())
      if (speaker->IsVisible()) onScreen.back() += speaker->ID() + " ";
    Do("tap 540 900");
  }
  // Both sides are filled from the first line on. The third line belongs to Posy's side, so Baker
  // takes that place and Dewey stays.
  EXPECT_THAT(onScreen, ElementsAre("Posy Dewey ", "Posy Dewey ", "Baker Dewey ", "Baker Dewey "));
}

TEST_F(SceneFlowTest, TheCutScenePlaysOnce) {
  ShowsScreen("CutSceneWindow");
  ASSERT_TRUE(BeginWithStars(0));
  int closings = 0;
  Count<CutSceneClosed>(closings);
  Signals::Get<ShowCutSceneRequested>().Dispatch();
  ASSERT_TRUE(WaitFor("CutSceneWindow"));
  World->Run(3);
  EXPECT_EQ(closings, 0);
  Do("tap CutSceneWindow/skip");
  World->Run(1);
  EXPECT_EQ(closings, 1);

  ASSERT_TRUE(Restart());
  // The count rises by just one after this, so the listener from before the restart is no longer
  // called.
  Count<CutSceneClosed>(closings);
  Signals::Get<ShowCutSceneRequested>().Dispatch();
  EXPECT_FALSE(IsOpen("CutSceneWindow"));
  // The second request opens no window but still reports the closing, so whoever waits for it can
  // go on.
  EXPECT_EQ(closings, 2);
}

TEST_F(SceneFlowTest, OnlyAdministratorsFindTheDebugButtonsBelowTheStarPopup) {
  ASSERT_TRUE(BeginWithStars(0));
  Do("tap counters/stars");
  World->Run(1.5);
  ASSERT_TRUE(IsOpen("MetaSceneNotEnoughStarPopup"));
  EXPECT_THAT(Engine::FindActive("debug/freeStars"), testing::IsEmpty());
  Do("tap MetaSceneNotEnoughStarPopup/close");

  // Set between two openings of the popup: the first had no debug buttons, the second has them.
  RemoteConfigs::AdminUserIds = UserUtils::UserId();
  Do("tap counters/stars");
  Do("tap debug/freeStars");
  EXPECT_EQ(Stars(), 10);
  EXPECT_THAT(TakeErrors(), ElementsAre("DiffInfo can not be null!")) << "analytics does not count gifts to oneself";
  Do("tap debug/allButLast");
  World->Run(1);
  // The scene has five tasks, and the last one is left.
  EXPECT_EQ(BoughtTasks().size(), 4u);
}

TEST_F(SceneFlowTest, TheLeagueArenaReplacesTheSceneUntilStarsAreSpent) {
  ShowsScreen("MetaScenesAreNeededToBeCompletedPopup");
  ASSERT_TRUE(BeginWithStars(10));
  // The parent of the scene's items stays the same object, so its active state tells whether scene
  // or arena is shown.
  const Object& scene = *MainMenuPanel::MetaSceneSpineControllersParentTransform();
  Signals::Get<RequestEndlessLeagueEnterMetaScene>().Dispatch();
  EXPECT_FALSE(UIFrameHelper::CanUserGiveInput());
  ASSERT_TRUE(WaitForInput());
  Do("key back");  // closes the welcome, which leads to the ranking
  Do("tap EndlessLeagueLeaderboardPopup/close");
  EXPECT_FALSE(scene.IsActive());
  EXPECT_EQ(Manager().GetCurrentMetaSceneInGameBackgroundSprite().Name(), "scenes/arena/backdrop");

  EndlessLeagueSaveData::_hasJoinedEndlessLeague = true;
  Signals::Get<UIManagerRequestOpenScreen>().Dispatch("MetaScenesAreNeededToBeCompletedPopup");
  Do("tap MetaScenesAreNeededToBeCompletedPopup/confirm");
  Do("tap MetaSceneTaskPopup/buyAll");
  EndlessLeagueSaveData::_hasJoinedEndlessLeague = false;
  EXPECT_TRUE(scene.IsActive());
  EXPECT_TRUE(Manager().IsSceneCompleted());
  // The ten stars pay for all tasks of the first scene exactly.
  EXPECT_EQ(Stars(), 0);
  EXPECT_TRUE(CollectSceneReward());
}

TEST_F(SceneFlowTest, AChapterThatIsUnlockedInTheLeagueArenaIsShown) {
  ASSERT_TRUE(BeginWithStars(0));
  CompleteSceneSilently();
  Signals::Get<RequestEndlessLeagueEnterMetaScene>().Dispatch();
  ASSERT_TRUE(WaitForInput());
  Manager().SwitchToNextMetaScene();
  // Checked without running a frame: the switch itself has to leave the arena.
  EXPECT_TRUE(MainMenuPanel::MetaSceneSpineControllersParentTransform()->IsActive());
  ASSERT_TRUE(Restart());
  EXPECT_EQ(ShownSceneId(), "A2");
  // Leaving the arena must be saved too, or the restart would lead back into it.
  EXPECT_FALSE(EndlessLeagueSaveData::IsEndlessLeagueMetaSceneEntered);
}

}  // namespace
