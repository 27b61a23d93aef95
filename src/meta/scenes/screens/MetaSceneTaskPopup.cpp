/*
 * Runs the task popup of the current scene, which opens in one of two ways. An ordinary opening
 * lists the available tasks, and a tapped star leads either to the popup for missing stars or to
 * an animation followed by the completion request. An opening for a bought task first ticks it off
 * in the old rows, then refreshes the list or closes and starts the finish sequence. Scene state
 * is read anew from the manager and the save data, while the row objects are reused.
 */
#include "meta/scenes/screens/MetaSceneTaskPopup.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "events/framework/RewardMiniPopupProperties.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "foundation/utils/RewardKinds.h"
#include "meta/scenes/MetaSceneLandingConfiguration.h"
#include "meta/scenes/MetaSceneManager.h"
#include "player/GlobalSaveData.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "ui/framework/ScreenRoute.h"

ENGINE_COMPONENT(MetaSceneTaskPopup);

namespace {

const ScreenRoute TaskPopupRoute = ScreenRoute::Open<ShowMetaSceneTaskPopupRequested>("MetaSceneTaskPopup");

void SendTaskPopupClick(const char* button) { TallymetricEventHelper::SendClickEvent(GameScreenNames::Meta, button); }

}  // namespace

void MetaSceneTaskPopup::AddListeners() {
  basePopupController->DeclineButtonClicked.Add(this, &MetaSceneTaskPopup::OnCloseButtonClicked);
  chestButton->Clicked.Add(this, &MetaSceneTaskPopup::OnChestButtonClicked);
  completeAllTasksButton->Clicked.Add(this, &MetaSceneTaskPopup::OnCompleteAllTasksButtonClicked);
}

void MetaSceneTaskPopup::On_UIOPen() {
  // Moved out of the properties so that they stop holding the block. From here it lives in this
  // local and in the copies that the callbacks capture.
  const auto menuBlock = std::exchange(Properties().menuBlock, nullptr);
  AWindowController::On_UIOPen();
  // This request and the next one are undone in On_UIClose, so a change to one side needs the same
  // change on the other.
  Signals::Get<CurrencyHudStarChangeOverridingStateRequested>().Dispatch(true);
  Signals::Get<MainMenuChangeScrollableStateRequest>().Dispatch(ScreenId(), false);
  arrowGo->SetActive(Properties().forceBuy);
  basePopupController->ChangeCloseButtonActiveState(!Properties().forceBuy);

  const int starsForAll = MetaSceneManager::Instance()->GetStarCountToCompleteCurrentMetaScene();
  // Needs the endless league, a scene with stars still to pay, and enough stars for all of it. If
  // 12 are needed, a player with 12 sees the button and one with 11 does not.
  completeAllTasksButtonContainer->SetActive(EndlessLeagueManager::IsInEndlessLeague() && starsForAll > 0 &&
                                             GlobalSaveData::PlayerStar() >= starsForAll);
  completeAllTasksStarCountText->text = Engine::ToText(starsForAll);

  if (Properties().isOpeningForCompletedTask == MetaSceneTaskPopupProperties::NoTask)
    UpdateView(false);
  else
    TickOffTask(Properties().isOpeningForCompletedTask, menuBlock);
}

void MetaSceneTaskPopup::On_UIClose() {
  AWindowController::On_UIClose();
  Signals::Get<CurrencyHudStarChangeOverridingStateRequested>().Dispatch(false);
  Signals::Get<MainMenuChangeScrollableStateRequest>().Dispatch(ScreenId(), true);
}

// The rows still show the tasks as they were before the purchase.
void MetaSceneTaskPopup::TickOffTask(int taskId, const std::shared_ptr<MenuBlock>& menuBlock) {
  // Captures the block by value, so it stays held for as long as the animation keeps this
  // callback.
  const auto finish = [this, menuBlock] { OnTaskTickedOff(menuBlock); };
  // Keeps stars from being tapped during the animation. OnTaskTickedOff brings the buttons back.
  for (const auto& row : _metaSceneTaskUIItems) row->HideButton(false);
  for (const auto& row : _metaSceneTaskUIItems) {
    // Switched-off rows still hold a task from an earlier, longer list, so their ids must not be
    // matched.
    if (!row->GetObject().IsSetActive() || row->MetaSceneTaskInformation().taskId != taskId) continue;
    // The bar already moves to the new count while the rows still show the old list.
    UpdateProgressBar(true);
    return row->PlayCompletedAnimation({this, finish});
  }
  // Reached when no active row shows the task, for example when no rows have been made yet.
  UpdateView(false);
  // After the last task the menu stays blocked until the finish sequence runs, also without a row to tick off.
  if (MetaSceneManager::Instance()->IsSceneCompleted()) Engine::Tweens::Call(0, this, finish);
}

void MetaSceneTaskPopup::OnTaskTickedOff(const std::shared_ptr<MenuBlock>& menuBlock) {
  MetaSceneManager& manager = *MetaSceneManager::Instance();
  if (manager.IsSceneCompleted()) {
    // A finished scene returns before the list is refreshed. The block is passed on to the
    // manager, so the menu is not released between this popup and the finish sequence.
    UI_Close();
    return manager.StartMetaSceneFinishSequence(menuBlock);
  }
  UpdateView(false);
  // UpdateView has just put the buttons at full size; this restarts them from zero so that they
  // pop in.
  for (const auto& row : _metaSceneTaskUIItems) row->ShowButton(true);
}

void MetaSceneTaskPopup::UpdateView(bool animateProgressBar) {
  const MetaSceneManager& manager = *MetaSceneManager::Instance();
  // Without a current scene the title, bar and rows stay as they are.
  if (!manager.GetCurrentMetaSceneInformation()) return;
  UpdateProgressBar(animateProgressBar);
  basePopupController->UpdateTitleText(manager.GetCurrentMetaSceneInformation()->metaSceneName);

  const std::vector<MetaSceneTaskInformation> tasks = manager.GetAvailableTasks();
  // Rows are added but never destroyed. With 3 rows and 5 tasks, two copies named task3 and task4
  // are made; if 2 tasks follow, the last three rows are only switched off.
  while (_metaSceneTaskUIItems.size() < tasks.size()) {
    Object& copy = metaSceneTaskUIItemTemplate->GetObject().Copy(metaSceneTaskUIItemParent.Get());
    copy.SetName(Format("task{}", _metaSceneTaskUIItems.size()));
    MetaSceneTaskUIItem& row = *copy.Get<MetaSceneTaskUIItem>();
    // Callbacks are wired once per copy and survive reuse. The row passes itself along, so one
    // handler serves them all.
    row.OnStarClicked = {this, &MetaSceneTaskPopup::OnMetaSceneTaskUIItemStarClicked};
    row.requestUIScreenBlockStateChange = {this, &MetaSceneTaskPopup::OnRequestUIScreenBlockStateChange};
    _metaSceneTaskUIItems.emplace_back(row);
  }
  for (std::size_t i = 0; i < _metaSceneTaskUIItems.size(); ++i) {
    MetaSceneTaskUIItem& row = *_metaSceneTaskUIItems[i];
    row.GetObject().SetActive(i < tasks.size());
    if (i >= tasks.size()) continue;
    row.UpdateView(tasks[i]);
    row.ShowButton(false);
  }
  FitRows(static_cast<int>(tasks.size()));
}

void MetaSceneTaskPopup::FitRows(int count) {
  const int shown = std::min(count, mostRowsAtFullSize);
  // Beyond the limit the parent shrinks so that all rows fit the height of the full-size ones.
  // With 8 tasks and a limit of 5 the scale is 0.625, so 8 rows of 200 take up 1000 and the
  // container becomes 1400 high. With 3 tasks the scale is 1 and the height 1000.
  metaSceneTaskUIItemParent->GetTransform().SetLocalScale(count > shown ? static_cast<float>(shown) / count : 1);
  basePopupController->UpdateContainerHeight(heightWithoutRows + shown * rowHeight);
}

void MetaSceneTaskPopup::UpdateProgressBar(bool withAnim) {
  const int done = static_cast<int>(MetaSceneSaveData::CompletedTaskIds().size());
  const int total = MetaSceneManager::Instance()->GetCurrentMetaSceneTaskCount();
  // The cast forces a fractional result, so 3 of 8 gives 0.375 instead of 0. A scene without tasks
  // gets an empty bar and no division by zero.
  const float fill = total > 0 ? static_cast<float>(done) / total : 0;
  if (withAnim)
    Engine::Tweens::Fill(*stageProgressBarImage, fill, 0.5f);
  else
    stageProgressBarImage->SetFillAmount(fill);
  stageProgressText->text = Format("{}/{}", done, total);
}

void MetaSceneTaskPopup::OnMetaSceneTaskUIItemStarClicked(MetaSceneTaskUIItem& row) {
  if (MetaSceneLandingConfiguration::CurrentMetaSceneLandingStepType() == MetaSceneLandingStepType::ForceBuyMetaStep1)
    MetaSceneLandingConfiguration::IncrementIndex();
  const MetaSceneTaskInformation& task = row.MetaSceneTaskInformation();
  // Having exactly the cost is enough; only fewer stars lead to the other popup.
  if (GlobalSaveData::PlayerStar() < task.cost) {
    UI_Close();
    Signals::Get<ShowMetaSceneNotEnoughStarPopupRequested>().Dispatch();
    return SendTaskPopupClick(ClickButtonNames::MetaUpgradeFail);
  }
  // The tapped row keeps its button, because the stars fly into it.
  for (const auto& other : _metaSceneTaskUIItems)
    if (other != &row) other->HideButton(true);
  // The id is copied because the callback runs after the animation, when the reference to the
  // row's task should no longer be relied on. The stars are not deducted here; the purchase is
  // left to whoever handles the signal.
  row.TriggerPlayingUseAnimation({this, [this, taskId = task.taskId] {
                                    UI_Close();
                                    Signals::Get<RequestMetaSceneTaskComplete>().Dispatch(taskId);
                                  }});
  SendTaskPopupClick(ClickButtonNames::MetaUpgrade);
}

void MetaSceneTaskPopup::OnCloseButtonClicked() {
  // Hiding the close button is not enough, since background clicks arrive here as well.
  if (Properties().forceBuy) return;
  UI_Close();
  if (MetaSceneLandingConfiguration::AdvancePlayButtonStep()) Signals::Get<RequestPlayButtonTutorial>().Dispatch();
  SendTaskPopupClick(ClickButtonNames::ExitButton);
}

// Goes through the button's handler so that the forced purchase and the tutorial step are
// respected here too.
void MetaSceneTaskPopup::On_BackgroundClickClose() {
  OnCloseButtonClicked();
  SendTaskPopupClick(ClickButtonNames::ExitButtonBackground);
}

void MetaSceneTaskPopup::OnChestButtonClicked() {
  if (const auto& scene = MetaSceneManager::Instance()->GetCurrentMetaSceneInformation()) {
    // A copy, so multiplying the timed rewards leaves the scene's record untouched and a second
    // tap does not multiply again. An amount of 30 becomes 1800.
    auto rewards = scene->metaSceneRewardInformation.ToAmounts();
    for (auto& reward : rewards)
      if (Game::Common::IsTimedReward(reward.EventRewardType)) reward.Amount *= 60;  // the preview takes seconds
    const Vec3 pointer = chestButton->GetTransform().Position();
    Signals::Get<RequestShowRewardMiniPopup>().Dispatch(
        std::make_shared<RewardMiniPopupProperties>(chestButton, pointer.x, pointer.y, rewards, false, "", 0.8f));
  }
  SendTaskPopupClick(ClickButtonNames::OpenMetaChest);
}

void MetaSceneTaskPopup::OnCompleteAllTasksButtonClicked() {
  UI_Close();
  MetaSceneManager::Instance()->CompleteCurrentScene();
}
