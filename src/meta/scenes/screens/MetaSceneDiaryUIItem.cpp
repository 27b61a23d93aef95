/*
 * Fills a row of the diary with a scene and handles its two buttons. OnItemChanged receives the
 * row's data, sets the sizes and leads through Initialize to UpdateView, which picks the
 * completed, current or locked look. The view button loads the scene and passes the result to
 * ShowLoadedScene; the go button changes the menu page and then opens the tasks. Input is blocked
 * while the art loads or the page moves.
 */
#include "meta/scenes/screens/MetaSceneDiaryUIItem.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/draw/Atlas.h"
#include "foundation/constants/Constants.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "foundation/utils/StaticOwner.h"
#include "meta/scenes/MetaSceneLandingConfiguration.h"
#include "meta/scenes/MetaSceneManager.h"
#include "meta/scenes/screens/MetaScenePopupProperties.h"
#include "meta/scenes/screens/MetaSceneTaskPopupProperties.h"
#include "ui/manager/UIInputBlockController.h"
#include "ui/menu/diary/MainMenuMetaPanel.h"
#include "ui/popups/InternetNeededPopup.h"

namespace UI::Panels::MetaScene {

ENGINE_COMPONENT(MetaSceneDiaryUIItem);

namespace {

// A missing record leads to the connection popup. Outside the menu nothing opens, and the record
// is only given back if it was loaded for this view.
void ShowLoadedScene(const MetaSceneManager::Record& record, bool mustBeUnloaded) {
  if (!record) {
    ShowInternetNeededPopup();
  } else if (GameStatus::CurrentGameState == GameState::Menu) {
    // The block begins when the lambda is created, not when it runs, so input is held from now
    // until the art is there.
    const auto open = [record, mustBeUnloaded, block = InputBlock::Begin("SceneArtIsLoading")] {
      block->Set(false);
      Signals::Get<RequestMetaScenePopup>().Dispatch(
          std::make_shared<MetaScenePopupProperties>(record, mustBeUnloaded));
    };
    // The callback belongs to StaticOwner and not to a row, so releasing the block does not depend
    // on what happens to the row.
    Engine::Atlas::Get().LoadAhead(record->ArtFolder(), {StaticOwner(), open});
  } else if (mustBeUnloaded) {
    Log::Warning("MetaScene requested to replay but Player was not at Menu when loaded !");
    // The popup that would have been told to unload the record never opens on this path.
    MetaSceneManager::Instance()->UnLoadMetaScene(record);
  }
}

}  // namespace

void MetaSceneDiaryUIItem::OnCreated() {
  viewButton->Clicked.Add(this, &MetaSceneDiaryUIItem::OnViewButtonClicked);
  goButton->Clicked.Add(this, &MetaSceneDiaryUIItem::OnGoButtonClicked);
}

void MetaSceneDiaryUIItem::OnItemChanged(OptimizedScrollViewItemData& data) {
  // The cast is unchecked, so the list must supply rows of this type only.
  const auto& row = static_cast<MainMenuMetaPanel::MainMenuMetaPanelOptimizedScrollViewItemData&>(data);
  const float size = row.isForComingSoon ? comingSoonSceneImageHeight : sceneImageHeight;
  for (const auto& image : {sceneImage, lockedSceneImage}) image->GetRect().SetSize({size, size});
  Initialize(row.metaSceneMinifiedInformation, ItemIndex());
  for (const auto& decoration : {lockedStageBg, lockedText, lockedIcon}) decoration->SetActive(!row.isForComingSoon);
  comingSoonInfoText->SetActive(row.isForComingSoon);
}

void MetaSceneDiaryUIItem::Initialize(const MetaSceneMinifiedInformation& information, int index) {
  _information = information;
  _index = index;
  UpdateView();
}

void MetaSceneDiaryUIItem::UpdateView() {
  const MetaSceneManager& manager = *MetaSceneManager::Instance();
  // Without a current scene the row is left as it was.
  if (!manager.GetCurrentMetaSceneInformation()) return;
  // Indices count from 0 and labels from 1, so index 0 shows as 1.
  for (const auto& label : {indexText, completedIndexText, lockedIndexText})
    if (label) label->text = Engine::ToText(_index + 1);
  for (const auto& label : {titleInnerSkewText, titleMidSkewText, titleOuterSkewText, lockedTitleInnerSkewText,
                            lockedTitleMidSkewText, lockedTitleOuterSkewText})
    if (label) label->text = _information.metaSceneName.Text();
  for (const auto& image : {sceneImage, lockedSceneImage}) {
    image->sprite = _information.minifiedSprite;
    image->GetRect().SetAnchoredPosition({0, _information.metaDiaryYOffset});
  }

  // Completion is tested first, so a finished scene that is still the current one counts as
  // completed. Exactly one of the three states below is shown.
  const bool isCompleted = manager.GetIsCompleted(_information.id);
  // While the fallback scene is displayed there are no tasks to go to.
  const bool isInProgress = !isCompleted && _information.id == MetaSceneSaveData::CurrentMetaSceneId() &&
                            manager.IsInitialSceneFetchSuccess();
  sceneImageContainerForUnlocked->SetActive(isCompleted || isInProgress);
  progressGo->SetActive(isInProgress);
  completedGo->SetActive(isCompleted);
  lockedGo->SetActive(!isCompleted && !isInProgress);
  if (!isInProgress) return;
  const int done = static_cast<int>(MetaSceneSaveData::CompletedTaskIds().size());
  const int total = manager.GetCurrentMetaSceneTaskCount();
  // The cast prevents integer division: 3 of 4 tasks fill 0.75 of the bar, where 3 / 4 would give
  // 0.
  progressImage->SetFillAmount(static_cast<float>(done) / total);
  progressText->text = Format("{0}/{1}", done, total);
}

void MetaSceneDiaryUIItem::OnViewButtonClicked() {
  MetaSceneManager::Instance()->TryLoadingMetaScene(_information.id, true, &ShowLoadedScene);
  TallymetricEventHelper::SendClickEvent(GameScreenNames::Diary, ClickButtonNames::ViewButton);
}

void MetaSceneDiaryUIItem::OnGoButtonClicked() {
  using namespace Game::Common;
  // Half the count is the middle page, for example index 2 of 5.
  Signals::Get<NavigationMenuItemClickedSignal>().Dispatch(Constants::GetNavigationMenuItemCount() / 2, false);
  const auto openTasks = [block = InputBlock::Begin("StoreSuccessPopupConfirmClicked")] {
    // Read when the delayed call runs, so it reflects the landing step after the transition and
    // not at the click.
    const bool forceBuy =
        MetaSceneLandingConfiguration::CurrentMetaSceneLandingStepType() == MetaSceneLandingStepType::ForceBuyMetaStep1;
    Signals::Get<ShowMetaSceneTaskPopupRequested>().Dispatch(std::make_shared<MetaSceneTaskPopupProperties>(forceBuy));
    block->Set(false);
  };
  // The tasks open only once the page has finished moving. StaticOwner keeps the call independent
  // of this row, which belongs to the page being left.
  Utils::DelayedCall(Constants::NavigationMenuTransitionDuration, {StaticOwner(), openTasks});
  TallymetricEventHelper::SendClickEvent(GameScreenNames::Diary, ClickButtonNames::GoButton);
}

}  // namespace UI::Panels::MetaScene
