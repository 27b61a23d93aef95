/*
 * Keeps a list of the board items that carry a mission target, highest priority first, so that a
 * piece type can be matched to an item that wants it. The update rebuilds the list from the board,
 * the lookups read that snapshot, and a completed item is taken out until a rebuild finds it
 * again. Mission counts can be taken from the board as well.
 */
#include <algorithm>

#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/items/Cell.h"
#include "board/items/Shield.h"
#include "board/level/Level.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/utils/Lists.h"

void Level::UpdateItemsWithMissionTargetList() {
  _itemsWithMissionTarget.clear();
  for (const Ref<BoardCell>& cell : BoardUtils::GetAllBoardCellsAsList()) {
    if (cell->Cell && cell->Cell->HasMissionTarget()) {
      Game::Common::AddIfNotExists(_itemsWithMissionTarget, Ref<Item>(cell->Cell));
      // An item with a target takes precedence over the shields of its cell, which are then not
      // listed.
      continue;
    }
    for (const Ref<Shield>& shield : cell->Shields)
      if (shield->HasMissionTarget()) Game::Common::AddIfNotExists(_itemsWithMissionTarget, Ref<Item>(shield));
  }
  // Stable, so items of equal priority keep the order of the board scan and the lookup returns the
  // first of them.
  std::stable_sort(
      _itemsWithMissionTarget.begin(), _itemsWithMissionTarget.end(),
      [](const Ref<Item>& a, const Ref<Item>& b) { return a->MissionTargetPriority() > b->MissionTargetPriority(); });
}

Ref<Item> Level::GetItemWithMissionTarget(PieceType pieceType) const {
  for (const Ref<Item>& item : _itemsWithMissionTarget)
    if (item && item->MissionTargetId() == static_cast<int>(pieceType)) return item;
  return nullptr;
}

bool Level::HasAnyItemWithMissionTarget(PieceType pieceType) const {
  return static_cast<bool>(GetItemWithMissionTarget(pieceType));
}

void Level::MissionTargetCompleted(Item& item) { std::erase(_itemsWithMissionTarget, Ref<Item>(item)); }

void Level::SetCustomMissionCounts() {
  for (const auto& mission : missions) {
    int count = 0;
    // A mission without a count on the board keeps the one it has.
    if (!BoardUtils::TryGetTargetCount(mission->GetTargetIds(), count)) continue;
    mission->SetMissionCount(count);
    Signals::Get<LevelMissionUpdate>().Dispatch(Ref<LevelMission>(mission.get()), true);
  }
}
