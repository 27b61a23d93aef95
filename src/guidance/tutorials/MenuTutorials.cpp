// The part of TutorialManager that leads a new player through the main menu and announces unlocks.
#include <limits>

#include "analytics/TallymetricEventHelper.h"
#include "board/level/LevelManager.h"
#include "events/framework/EventSystemController.h"
#include "events/framework/EventSystemRemoteConfigs.h"
#include "events/progressive/ProgressiveEventBar.h"
#include "events/progressive/ProgressiveEventRemoteSettings.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/managers/StaticReset.h"
#include "foundation/signals/EventSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/signals/ResourceSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "foundation/utils/Lists.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialPopupProperties.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "meta/rewards/MenuRewardsHook.h"
#include "meta/scenes/MetaSceneLandingConfiguration.h"
#include "meta/scenes/MetaSceneRemoteSettings.h"
#include "meta/scenes/MetaSceneSaveData.h"
#include "meta/scenes/screens/MetaSceneTaskPopupProperties.h"
#include "player/GlobalSaveData.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/remote_config/RemoteConfigManager.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "social/teams/TeamRemoteSettings.h"
#include "social/teams/TeamSaveData.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/manager/UIInputBlockController.h"
#include "ui/menu/home/MainMenuPanel.h"
#include "ui/menu/rate_us/RateUsController.h"

namespace {

using LandingStep = MetaSceneLandingStepType;

// The super powers whose unlock is still to be announced. It loses its turn when another announcement comes first, or
// when the game is closed before.
struct SuperPowerAnnouncementSave {
  // The oldest unlock stands first, and AnnounceSuperPower takes from that end.
  static inline std::vector<SuperPowerType> Waiting;
  BOOST_DESCRIBE_CLASS(SuperPowerAnnouncementSave, (), (Waiting), (), ())
};
const SaveDefinitionClass<SuperPowerAnnouncementSave> superPowerAnnouncementSaved;

// The list is static and outlives the manager object, so it is emptied on a static reset.
const StaticReset tutorialLevelsReset([] { TutorialManager::TutorialLevels.clear(); });
const MenuRewardsHook TutorialRewardsHook(
    {.WillShowUIAfterRewards = &TutorialManager::WillShowAnyUIAfterRewardsAnimationFinished});

// Advances the landing sequence when it stands at this step.
bool TakeLandingStep(LandingStep step) {
  // A step that doesn't match leaves the sequence where it is, so callers can test several steps
  // in a row. They must stop at the first success, since the index has then moved on and the next
  // test would compare against the following step.
  if (MetaSceneLandingConfiguration::CurrentMetaSceneLandingStepType() != step) return false;
  MetaSceneLandingConfiguration::IncrementIndex();
  return true;
}

// Announces the oldest waiting power and takes it off the saved list. Only one leaves per call, so
// with two waiting the second stays for another occasion. When none is waiting, the power of the
// current level is used.
void AnnounceSuperPower() {
  std::vector<SuperPowerType>& waiting = SuperPowerAnnouncementSave::Waiting;
  SuperPowerType type = TutorialManager::GetSuperPowerTypeInThisLevel();
  if (!waiting.empty()) {
    type = waiting.front();
    waiting.erase(waiting.begin());
    SaveManager::SaveClassAtFrameEnd<SuperPowerAnnouncementSave>();
  }
  Signals::Get<RequestShowSuperPowerUnlockedPopup>().Dispatch(type);
}

bool WillAskForRating() { return RateUsController::CanShow() && EventSystemController::HasRoomForPopup(); }

bool IsMetaGameFull() { return MetaSceneRemoteSettings::GetMetaOption() == MetaOptions::Full; }

}  // namespace

void TutorialManager::OnStarted() {
  MarketingSDK::RemoteConfig().ListenToLoadingCompleted({this, &TutorialManager::RemoteConfig_OnLoadingCompleted});
}

void TutorialManager::ListenToMenu() {
  Signals::Get<LevelChanged>().AddListener(this, [this] {
    KeepUnlocksOfLevel();
    // The listener is removed before it is added, so two level changes before one rewards
    // animation still lead to a single call.
    auto& finished = Signals::Get<MenuRewardsDataAnimationFinished>();
    finished.RemoveListener(this, &TutorialManager::OnMenuRewardsDataAnimationFinished);
    finished.AddListener(this, &TutorialManager::OnMenuRewardsDataAnimationFinished);
  });
  Signals::Get<RequestPlayButtonTutorial>().AddListener(this, &TutorialManager::ShowPlayButtonTutorial);
  Signals::Get<CutSceneClosed>().AddListener(this, &TutorialManager::OnCutSceneClosed);
  Signals::Get<RequestProgressiveRewardsTutorial>().AddListener(this, &TutorialManager::ShowProgressiveRewardsTutorial);
  Signals::Get<RequestBoosterTutorialSignal>().AddListener(this, &TutorialManager::OnBoosterTutorialRequested);
}

// Notes unlocks at the moment the level changes, so that they are still known when the menu gets
// to announce them. The duplicate check matters because the level can be reported more than once.
void TutorialManager::KeepUnlocksOfLevel() {
  if (AreTutorialsDisabled) return;
  if (LevelManager::Instance()->IsCurrentLevelSuperPowerUnlockLevel()) {
    Game::Common::AddIfNotExists(SuperPowerAnnouncementSave::Waiting, GetSuperPowerTypeInThisLevel());
    SaveManager::SaveClassAtFrameEnd<SuperPowerAnnouncementSave>();
  }
  if (GlobalSaveData::Level() == TeamRemoteSettings::TeamUnlockLevel) TeamTutorialLevel = GlobalSaveData::Level();
}

// Works out everything that depends on the configured unlock levels. TutorialLevels has to be
// filled before the team level is searched, because the search avoids the levels in that list.
void TutorialManager::RemoteConfig_OnLoadingCompleted() {
  if (AreTutorialsDisabled) return;
  const int level = GlobalSaveData::Level();
  // Due as long as the player has not gone past the unlock level; the unlock level itself still
  // counts.
  _isBoosterPopupDue = RemoteConfigs::BoosterRocketUnlockLevel >= level;
  const int progressiveLevel = ProgressiveEventRemoteSettings::ProgressiveEventStartLevel;
  TutorialLevels = {1,
                    2,
                    RemoteConfigs::TileBreakerUnlockLevel,
                    RemoteConfigs::RowBreakerUnlockLevel,
                    RemoteConfigs::ColumnBreakerUnlockLevel,
                    TeamRemoteSettings::TeamUnlockLevel,
                    progressiveLevel,
                    progressiveLevel + 1};
  // Carries over the mark from the team save, and a mark that is already set stays set.
  TutorialSaveData::_isTeamTutorialShown |= TeamSaveData::_isTutorialShown;
  if (TutorialSaveData::IsTeamTutorialShown() || level < TeamRemoteSettings::TeamUnlockLevel) return;
  // Gives players who reached the unlock level without seeing the team tutorial a later level for
  // it. With an unlock level of 20 and a player at level 25 the search starts at 26, and moves to
  // 27 if 26 already has a tutorial.
  TeamTutorialLevel = level + 1;
  while (Game::Common::Contains(TutorialLevels, TeamTutorialLevel)) ++TeamTutorialLevel;
  TutorialLevels.push_back(TeamTutorialLevel);
}

// Only a player at level 1 without a completed task goes through the landing sequence. Others get
// at most the cutscene, and only if it has not been shown, one is configured and the full meta
// game is on.
void TutorialManager::CheckForMetaLandingTutorial() {
  if (AreTutorialsDisabled) return;
  if (GlobalSaveData::Level() != 1 || !MetaSceneSaveData::CompletedTaskIds().empty()) {
    if (!MetaSceneSaveData::IsCutsceneShown() && MetaSceneLandingConfiguration::HasCutScene() && IsMetaGameFull())
      Signals::Get<ShowCutSceneRequested>().Dispatch();
    return;
  }
  Signals::Get<RequestIncreasePlayerHealth>().Dispatch(
      1, DiffInfo{DiffReason::first_level_force_entry, DiffReasonAction::out_of_health}, true);
  // Exactly one step is taken per call. If the cutscene comes first, OnCutSceneClosed carries on
  // with the step after it.
  if (TakeLandingStep(LandingStep::LandIntoLevel1))
    Signals::Get<LevelStartPlaySignal>().Dispatch(Time::Utc());
  else if (TakeLandingStep(LandingStep::CutScene))
    Signals::Get<ShowCutSceneRequested>().Dispatch();
  else
    Log::Error("Unhandled MetaSceneLanding Step : {}",
               Engine::EnumName(MetaSceneLandingConfiguration::CurrentMetaSceneLandingStepType()));
}

// Continues the landing sequence after the cutscene. At other steps nothing happens, which is the
// case when the cutscene was shown outside the sequence.
void TutorialManager::OnCutSceneClosed() {
  if (AreTutorialsDisabled) return;
  if (TakeLandingStep(LandingStep::MetaTutorialForceEnter))
    ShowMetaButtonTutorial(0.1f);
  else if (TakeLandingStep(LandingStep::LandIntoLevel1))
    Signals::Get<LevelStartPlaySignal>().Dispatch(Time::Utc());
}

// The power is taught in the next level, so its announcement must not wait until that one is won.
void TutorialManager::AnnounceMissedSuperPower() {
  if (!AreTutorialsDisabled && !SuperPowerAnnouncementSave::Waiting.empty() && !GameStatus::IsInLevel())
    AnnounceSuperPower();
}

// Tells the rewards code in advance whether something will follow its animation. It repeats the
// conditions of ShowFirstAnnouncement, so an announcement added there needs its condition here as
// well. It is static and can be called without an instance, hence the check.
bool TutorialManager::WillShowAnyUIAfterRewardsAnimationFinished() {
  if (AreTutorialsDisabled || !Instance()) return false;
  return WillShowSuperPowerUnlockTutorial() || WillShowProgressEventTutorial() ||
         Instance()->WillShowTeamUnlockTutorial() || WillAskForRating() ||
         Game::Common::Contains(TutorialLevels, GlobalSaveData::Level());
}

bool TutorialManager::WillShowSuperPowerUnlockTutorial() {
  // A waiting power keeps this true on later levels, until AnnounceSuperPower has taken it off the
  // list.
  return LevelManager::Instance()->IsCurrentLevelSuperPowerUnlockLevel() ||
         !SuperPowerAnnouncementSave::Waiting.empty();
}

bool TutorialManager::WillShowTeamUnlockTutorial() const {
  const int level = GlobalSaveData::Level();
  // The level stays the same in the league.
  return level == TeamRemoteSettings::TeamUnlockLevel ||
         (TeamTutorialLevel > 0 && level >= TeamTutorialLevel && !TutorialSaveData::IsTeamTutorialShown());
}

bool TutorialManager::WillShowProgressEventTutorial() {
  const int levelsSinceStart = GlobalSaveData::Level() - ProgressiveEventRemoteSettings::ProgressiveEventStartLevel;
  // With a start level of 30 the tutorial is due at levels 30 and 31, so a player who missed it at
  // the first gets a second chance.
  return (levelsSinceStart == 0 || levelsSinceStart == 1) && !TutorialSaveData::IsProgressiveRewardsTutorialShown();
}

// On a level that unlocks no power the result is TileBreaker, so callers have to check first that
// this is an unlock level.
SuperPowerType TutorialManager::GetSuperPowerTypeInThisLevel() {
  const int level = GlobalSaveData::Level();
  if (level == RemoteConfigs::TileBreakerUnlockLevel) return SuperPowerType::TileBreaker;
  if (level == RemoteConfigs::RowBreakerUnlockLevel) return SuperPowerType::RowBreaker;
  return level == RemoteConfigs::ColumnBreakerUnlockLevel ? SuperPowerType::ColumnBreaker : SuperPowerType::TileBreaker;
}

// Picks the one thing to show once the rewards have landed: a forced landing step at level 2, then
// the task popup of the first scene, then an announcement. Each branch returns, so two of them
// don't open on top of each other.
void TutorialManager::OnMenuRewardsDataAnimationFinished() {
  // The listener serves one animation; the next level change adds it again.
  Signals::Get<MenuRewardsDataAnimationFinished>().RemoveListener(this,
                                                                  &TutorialManager::OnMenuRewardsDataAnimationFinished);
  if (AreTutorialsDisabled) return;
  const bool isSecondLevel = GlobalSaveData::Level() == 2;
  // The level is tested first, because TakeLandingStep moves the sequence on when it succeeds.
  if (isSecondLevel && TakeLandingStep(LandingStep::MetaTutorialForceEnter)) return ShowMetaButtonTutorial(0.5f);
  if (isSecondLevel && TakeLandingStep(LandingStep::ForcePressLevel2)) {
    Signals::Get<RequestPlayButtonTutorial>().Dispatch();
    return TallymetricEventHelper::SendTutorialEvent(TutorialStep::play_button, 1, "PlayButton");
  }
  // Opens the tasks without a tap only in the first scene and after the landing sequence has
  // ended. The count is raised before the popup is requested.
  if (MetaSceneSaveData::GetMetaSceneLevel() == 1 &&
      MetaSceneLandingConfiguration::CurrentMetaSceneLandingStepType() == LandingStep::None &&
      MetaSceneSaveData::ShouldForceOpenMetaActiveStep() && IsMetaGameFull()) {
    MetaSceneSaveData::IncrementMetaActiveStepsForceOpenShownCount();
    return Signals::Get<ShowMetaSceneTaskPopupRequested>().Dispatch(std::make_shared<MetaSceneTaskPopupProperties>());
  }
  ShowFirstAnnouncement();
}

// Shows the due announcement with the lowest priority number and leaves the others for a later
// visit. If none is due, nothing opens.
void TutorialManager::ShowFirstAnnouncement() {
  struct Announcement {
    bool IsDue;
    ManagerIdentifierName Name;
    void (*Show)();
  };
  // The conditions are evaluated here, once, before anything is shown. The order of the rows
  // matters only for equal priorities, where the earlier row wins.
  const Announcement announcements[] = {
      {WillShowSuperPowerUnlockTutorial(), ManagerIdentifierName::SuperPower, &AnnounceSuperPower},
      {WillShowTeamUnlockTutorial(), ManagerIdentifierName::Team,
       [] { Signals::Get<RequestShowTeamUnlockedPopup>().Dispatch(); }},
      {WillShowProgressEventTutorial(), ManagerIdentifierName::ProgressiveRewards,
       [] { Signals::Get<RequestProgressiveRewardsTutorial>().Dispatch(); }},
      {WillAskForRating(), ManagerIdentifierName::RateUsPop, &RateUsController::Show}};
  // A question that was put off to this level waits for all others.
  const auto priority = [](const Announcement& of) {
    const bool canWait = of.Name == ManagerIdentifierName::RateUsPop && !RateUsController::IsListedLevel();
    // The largest int puts the rating question behind the configured priorities. On a listed level
    // it competes with its own configured number instead.
    return canWait ? std::numeric_limits<int>::max() : EventSystemRemoteConfigs::GetManagerPriority(of.Name);
  };
  const Announcement* first = nullptr;
  // The comparison is strict: with the priorities 3, 1 and 1 all due, the second row is shown.
  for (const Announcement& announcement : announcements)
    if (announcement.IsDue && (!first || priority(announcement) < priority(*first))) first = &announcement;
  if (first) first->Show();
}

void TutorialManager::ShowMetaButtonTutorial(float buttonPadding) {
  std::vector<TutorialPopupTransformData> targets{
      {MainMenuPanel::MetaSceneButtonRectTransform(), 0.99f, 0, buttonPadding}};
  // The exclamation mark becomes a second target only when the player has a star.
  if (GlobalSaveData::PlayerStar() > 0)
    targets.emplace_back(MainMenuPanel::MetaSceneExclamationRectTransform(), 0.98f, 0, 0);
  Signals::Get<RequestShowTutorial>().Dispatch(std::make_shared<TutorialPopupProperties>(
      targets, false, metaButtonTutorialDescriptionLocalizedString.Text(), Action<>()));
}

void TutorialManager::ShowPlayButtonTutorial() {
  if (AreTutorialsDisabled) return;
  // The menu has a separate play button for when there is no meta game, and the pointer has to aim
  // at the one that matches the option.
  Object* button = MetaSceneRemoteSettings::GetMetaOption() != MetaOptions::None
                       ? MainMenuPanel::PlayButtonContainerRectTransform()
                       : MainMenuPanel::SinglePlayButtonContainerRectTransform();
  const Engine::LocalisedText& description =
      GlobalSaveData::Level() == 2 ? playButtonSecondLevelTextLocalization : playButtonFirstLevelTextLocalization;
  Signals::Get<RequestShowTutorial>().Dispatch(std::make_shared<TutorialPopupProperties>(
      std::vector<TutorialPopupTransformData>{{button, 1, 0, 0.5f}}, false, description.Text(),
      Action<>(&TutorialSaveData::SetPlayButtonTutorialShown)));
}

void TutorialManager::ShowProgressiveRewardsTutorial() {
  // The block begins when the lambda is created, not when it runs, so input is held during the
  // whole delay.
  const auto show = [block = InputBlock::Begin("ProgressiveTutorial")] {
    // Released before the bar is checked, because the early return below would otherwise leave the
    // input blocked.
    block->Set(false);
    // Only a tap on the event's bar closes this pointer.
    const ProgressiveEventBar* bar = MainMenuPanel::GetProgressiveEventBar();
    if (!bar || !bar->GetObject().IsActive()) return;
    // The list of targets is empty, so the placement comes from the custom values set next.
    const auto properties =
        std::make_shared<TutorialPopupProperties>(std::vector<TutorialPopupTransformData>(), false, "", Action<>());
    properties->SetCustomValues(false, 205, 205, 300, 393, 180, -1, -1, nullptr);
    Signals::Get<OnProgressiveEventTutorialShown>().Dispatch();
    Signals::Get<RequestShowTutorial>().Dispatch(properties);
  };
  Game::Common::Utils::DelayedCall(0.1f, {this, show});
}

void TutorialManager::OnBoosterTutorialRequested() {
  // The event is sent for each request, even when the popup is not due or tutorials are disabled.
  TallymetricEventHelper::SendTutorialEvent(TutorialStep::booster, 1, "Booster");
  if (_isBoosterPopupDue && !AreTutorialsDisabled) UIFrameHelper::UIFrame->OpenWindow("BoosterUnlockTutorialPopup");
}
