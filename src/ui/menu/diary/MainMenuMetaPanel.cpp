/*
 * Fills the diary page with one row for each scene of the scene manager and a coming-soon row at
 * the end, then centres the list on the player's scene. The end of loading and the signals about
 * scenes and the endless league all lead to UpdateView, which builds every row anew instead of
 * changing single ones.
 */
#include "ui/menu/diary/MainMenuMetaPanel.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "meta/scenes/MetaSceneManager.h"
#include "meta/scenes/MetaSceneRemoteSettings.h"
#include "meta/scenes/MetaSceneSaveData.h"

ENGINE_COMPONENT(MainMenuMetaPanel);

void MainMenuMetaPanel::AddListeners() {
  AMainMenuPanelController::AddListeners();
  Signals::Get<MetaSceneInitialLoadingCompleted>().AddListener(this, &MainMenuMetaPanel::UpdateView);
  Signals::Get<MetaSceneTaskCompleted>().AddListener(this, &MainMenuMetaPanel::UpdateView);
  Signals::Get<MetaSceneIndexChanged>().AddListener(this, &MainMenuMetaPanel::UpdateView);
  Signals::Get<EndlessLeagueDataFetched>().AddListener(this, &MainMenuMetaPanel::UpdateView);
  Signals::Get<RequestSwitchToNormalMetaScenesFromEndlessMetaScene>().AddListener(this, &MainMenuMetaPanel::UpdateView);
}

void MainMenuMetaPanel::OnLoadingCompleted() {
  AMainMenuPanelController::OnLoadingCompleted();
  // UpdateView dereferences the instance, so without a manager the list is not built at this
  // point.
  if (MetaSceneManager::Instance()) UpdateView();
}

void MainMenuMetaPanel::On_UIOPen() {
  AMainMenuPanelController::On_UIOPen();
  // Read again each time the page opens, so a changed option shows at the next opening.
  comingSoonGo->SetActive(MetaSceneRemoteSettings::GetMetaOption() != MetaOptions::Full);
}

void MainMenuMetaPanel::OnMainMenuSelectedIndexChanged(bool withNavigationButton) {
  SendSelectionEvent(ClickButtonNames::Diary, withNavigationButton);
}

void MainMenuMetaPanel::UpdateView() {
  OptimizedScrollRect::Items rows;
  const auto addRow = [&rows](bool isForComingSoon, const MetaSceneMinifiedInformation& information) {
    const auto row = std::make_shared<MainMenuMetaPanelOptimizedScrollViewItemData>();
    row->Initialize(isForComingSoon, information);
    rows.push_back(row);
  };
  for (const auto& scene : MetaSceneManager::Instance()->MetaSceneMinifiedInformations()) addRow(false, scene);
  MetaSceneMinifiedInformation comingSoon;
  comingSoon.id = "ComingSoon";
  comingSoon.metaSceneName = comingSoonLocalizedText;
  comingSoon.minifiedSprite = comingSoonSceneSprite;
  comingSoon.metaDiaryYOffset = 60;
  // Added last, so it follows the real scenes, and the list has a row even when there are no
  // scenes.
  addRow(true, comingSoon);

  // A remote scene order can be shorter than the player's progress.
  const int current = std::min(MetaSceneSaveData::GetMetaSceneLevel(), static_cast<int>(rows.size())) - 1;
  // The level counts from 1 and the index from 0. Ten scenes make 11 rows: level 4 gives index 3,
  // and level 15 is limited to 11 and gives index 10, the coming-soon row. The index has to be
  // worked out before this call, which moves the rows away.
  optimizedScrollRect->UpdateData(std::move(rows), true, -1);
  optimizedScrollRect->SetItemPositionToCenterFromItemIndex(current);
}
