/*
 * Introduces a board element that is new to the player: it decides whether one is due, lights its
 * cells or lifts its items, and fills in the window's properties. CanShowTutorial has to come
 * first, because it sets the element id and the family list that the later steps search the board
 * with. That list reaches the save data only when the level is won. OnStopped puts back the items,
 * the highlighter and the portrait sorting that StartTutorial changed.
 */
#include "guidance/tutorials/kinds/LevelElementTutorial.h"

#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/items/Item.h"
#include "board/items/NavigationMeta.h"
#include "board/level/LevelManager.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "foundation/utils/Lists.h"
#include "guidance/tutorials/LevelElementTM.h"
#include "guidance/tutorials/TutorialBoardUtils.h"
#include "guidance/tutorials/TutorialInfos.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "player/GlobalSaveData.h"

using Game::LevelElement::LevelElementTM;

namespace {

constexpr float ElementAutoCloseDuration = 8;

// The level's own settings for this tutorial, or the defaults.
LevelElementTM ElementSettings() {
  // The first LevelElementTM in the level's list wins and later ones are ignored. Callers get a
  // copy, so they don't depend on how long the meta lives.
  for (const auto& meta : LevelManager::Instance()->CurrentLevel()->tutorialMetas)
    if (const auto* settings = dynamic_cast<const LevelElementTM*>(meta.get())) return *settings;
  return {};
}

// Element ids are plain ints that carry values of several enums, such as NavigationType,
// ShieldType and ObstacleType, hence the cast.
bool IsTeleport(int id) { return id == static_cast<int>(NavigationType::TeleportIn); }

}  // namespace

bool LevelElementTutorial::CanShowTutorial(const Meta*) {
  const int id = TutorialManager::Instance()->GetNewLevelElement();
  // The manager answers -1 when there is no new element to introduce.
  if (id == -1) return false;
  // On level 1 with this switch on, the family goes straight into the shown ids and no tutorial
  // runs. Otherwise it goes into ElementsToShow and waits there for the end of the level.
  const bool isSkipped = RemoteConfigs::ElementLandingTutorial && GlobalSaveData::Level() == 1;
  Game::Common::AddRangeIfNotExists(isSkipped ? TutorialSaveData::ShownLevelElementIds : ElementsToShow,
                                    TutorialManager::GetSimilarNewElementIds(id));
  if (!isSkipped) _elementIdToShow = id;
  return !isSkipped;
}

// An earlier tutorial of the level may have cleared the last one.
bool LevelElementTutorial::IsPlayable(const Meta*) const {
  // With the switch off no cells get lit, so an empty search doesn't matter.
  return !RemoteConfigs::OnBoardNewLevelElementTutorialActive || !ElementLocations().empty();
}

// Teleports belong to their cells, so there is no item to lift.
bool LevelElementTutorial::HighlightsItemsOnly() const {
  // A single failing condition is enough to make StartTutorial light cells instead of lifting
  // items. GetWindowProperties asks this method too, so that window and board agree on the mode.
  const LevelElementTM settings = ElementSettings();
  return OnBoardNewLevelElementTutorialHighlightItem && !settings.highlightBgTiles && !settings.highlightAllBoard &&
         !IsTeleport(_elementIdToShow);
}

// Searches the board anew at each call, so the result follows what earlier moves have removed. For
// a teleport, cells with a navigation id above 0 are added: of cells with no id, 0 and 3, only the
// last one counts.
std::vector<Vec2Int> LevelElementTutorial::ElementLocations() const {
  std::vector<Vec2Int> locations;
  for (const auto& cell : BoardUtils::GetSameItemIdBoardCellsForNewLevelElementTutorial(ElementsToShow))
    locations.push_back(cell->Location());
  if (IsTeleport(_elementIdToShow))
    for (const auto& cell : BoardUtils::AllBoardCells)
      if (cell->BoardCellMeta->navigationId.value_or(0) > 0) locations.push_back(cell->Location());
  return locations;
}

void LevelElementTutorial::StartTutorial(const Meta* meta) {
  // Registered before the branches, so closing the popup ends the tutorial in whichever mode it
  // runs.
  Listen<OnNewElementPopupClosed>([this] { FinishTutorial(); });
  if (!RemoteConfigs::OnBoardNewLevelElementTutorialActive) {
    TutorialManager::Instance()->InitTutorialTargets(meta, {}, GetTutorialType());
  } else if (HighlightsItemsOnly()) {
    // The lifted items are remembered, because a new search in OnStopped could find a different
    // set once the board has changed.
    _tutorialItems = BoardUtils::GetSameItemIdItemsForNewLevelElementTutorial(ElementsToShow);
    for (const auto& item : _tutorialItems) item->MoveToUILayerForTutorial();
    // No cells are passed: the items already stand above the highlighter and need no opening in
    // it.
    TutorialBoardUtils::ShowHighlighter({});
  } else {
    // The static all-board switch counts only in this branch; it does not by itself keep items
    // from being lifted.
    const bool lightsAll = ElementSettings().highlightAllBoard || OnBoardNewLevelElementTutorialHighlightAllBoard;
    TutorialBoardUtils::ShowHighlighter(lightsAll ? TutorialBoardUtils::AllLocations() : ElementLocations());
  }
  Signals::Get<RequestBoardGamePlayWindowPortraitOverrideSorting>().Dispatch(true);
}

void LevelElementTutorial::OnStopped() {
  // The exchange empties the field before the loop, so stopping twice moves nothing twice. Items
  // that are gone or back in the pool are skipped, since they no longer belong to this board
  // position.
  for (const auto& item : std::exchange(_tutorialItems, {}))
    if (item && !item->IsInPool) item->MoveToDefaultLayerAfterTutorial();
  TutorialBoardUtils::HideHighlighter();
  Signals::Get<RequestBoardGamePlayWindowPortraitOverrideSorting>().Dispatch(false);
}

std::shared_ptr<WindowProperties> LevelElementTutorial::GetWindowProperties(const Meta*) const {
  const LevelElementInfo* info = FindTutorialInfo(TutorialManager::Instance()->LevelElementInfos->levelElementInfos,
                                                  &LevelElementInfo::cellId, _elementIdToShow);
  // An element without an info entry gets no properties at all.
  if (!info) return nullptr;
  // Builds a fresh object, so the values written below belong to this window and the shared info
  // stays as it was.
  const auto properties = std::make_shared<LevelElementProperties>(info->properties);
  properties->ElementId = _elementIdToShow;
  properties->ElementLocations = ElementLocations();
  properties->SetAutoCloseDuration(ElementAutoCloseDuration);
  properties->SetIsHighlightingItems(HighlightsItemsOnly());
  // With the switch off, the box position that came with the info stays in place.
  if (RemoteConfigs::OnBoardNewLevelElementTutorialActive) properties->SetDescBoxPosition(ElementSettings().descPos);
  return properties;
}

void LevelElementTutorial::OnLevelFinished(bool isWon) {
  // A lost level saves nothing. The list is cleared either way, so its ids don't leak into the
  // next level.
  if (isWon) Game::Common::AddRangeIfNotExists(TutorialSaveData::ShownLevelElementIds, ElementsToShow);
  ElementsToShow.clear();
}

bool LevelElementTutorial::HasCurrentElementAlphaTransparency() const {
  return _elementIdToShow == static_cast<int>(ShieldType::Bubble) ||
         _elementIdToShow == static_cast<int>(ObstacleType::Cage);
}
