/*
 * Waits for a pause in play and then lets a particle effect play on the cells that still hold
 * mission targets. Arming adds up the open mission counts and starts a routine, which looks at the
 * board after each wait and ends as soon as the highlight no longer applies. It has to be armed
 * again after that. The helpers at the top decide which cells count, mainly by what their shields
 * hide.
 */
#include "board/hints/TargetHighlight.h"

#include <algorithm>

#include "board/effects/particles/MultipleParticleSystemParent.h"
#include "board/effects/particles/ParticleManager.h"
#include "board/grid/BoardGeometry.h"
#include "board/hints/HintManager.h"
#include "board/hints/HintSystemRemoteSettings.h"
#include "board/items/Cell.h"
#include "board/items/Shield.h"
#include "board/items/ShieldMeta.h"
#include "board/level/LevelManager.h"

namespace Game::HintSystem {

namespace {

bool IsMissionTarget(int itemId) {
  int index = 0;
  const auto mission = LevelManager::Instance()->TryGetLevelMission(itemId, index);
  // A mission whose count is down to 0 no longer makes the item a target.
  return mission && mission->count > 0;
}

bool IsHiddenByShield(const BoardCell& cell) {
  const bool hasHidingShield = cell.HasAnyHidingShield();
  // One hiding shield is enough. A shield that is a mission target itself does not hide the cell,
  // as it is what the player should see.
  return std::any_of(cell.Shields.begin(), cell.Shields.end(), [&](const Ref<Shield>& shield) {
    if (shield->IsBigItem()) return true;
    if (IsMissionTarget(shield->ItemId())) return false;
    return hasHidingShield ? static_cast<const ShieldMeta&>(*shield->ItemMeta).isHideBoardCell
                           : !IsMissionTarget(cell.Cell->ItemId());
  });
}

bool IsTargetCell(const BoardCell& cell) {
  if (!cell.Cell || !cell.IsPivotCell() || cell.Cell->IsBigItem()) return false;
  const int itemId = cell.Cell->ItemId();
  switch (static_cast<ObstacleType>(itemId)) {
    case ObstacleType::Cage: {
      // A cage counts for its own mission and also for that of the item type inside it.
      const auto* cage = dynamic_cast<const CageObstacleExtra*>(cell.BoardCellMeta->extra.get());
      return (IsMissionTarget(itemId) || (cage && IsMissionTarget(cage->itemType))) && !IsHiddenByShield(cell);
    }
    case ObstacleType::RoadBlock:
    case ObstacleType::TicketBox:
    case ObstacleType::PropellerSpawner:
    case ObstacleType::RocketSpawner: return false;
    // With shields on the cell the piece need not be a target: a lone small shield that is one
    // makes the cell count.
    default: return cell.IsShielded() ? !IsHiddenByShield(cell) : IsMissionTarget(itemId);
  }
}

}  // namespace

void TargetHighlight::OnLevelCreated() {
  StopTimer();
  DisableTargetHighlight();
}

void TargetHighlight::ArmIfFewTargetsRemain() {
  if (!HintSystemRemoteSettings::TargetHighlightOnBoard || !HintManager::CanDecorateBoard()) return;
  int remaining = 0;
  for (const auto& mission : LevelManager::Instance()->CurrentLevel()->missions) remaining += mission->count;
  if (remaining <= MostTargets) StartTargetHighlightTimer();
}

void TargetHighlight::StartTargetHighlightTimer() {
  DisableTargetHighlight();
  // Stopping the old routine makes the wait start again from zero and keeps two routines from
  // running side by side.
  StopTimer();
  _targetHighlightTimer = _owner.StartRoutine(RunTimer());
}

Engine::Task<> TargetHighlight::RunTimer() {
  do {
    co_await Engine::Seconds(WaitSeconds);
  } while (ShowTargetHighlight());
}

// Returns whether the highlight is to be repeated.
bool TargetHighlight::ShowTargetHighlight() {
  if (!HintManager::IsWaitingForPlayer()) return false;
  const BoardCells targets = FindTargetCells();
  // Arming counts missions, this counts cells. With 2 targets to go but 5 matching cells on the
  // board, nothing is marked.
  if (targets.empty() || targets.size() > MostTargets) return false;
  DisableTargetHighlight();
  _targetHighlightParticle = ParticleManager::GetTargetHighlightParticle();
  if (_targetHighlightParticle)
    for (const auto& cell : targets) _targetHighlightParticle->Play(nullptr, cell->Cell->GetTransform().Position());
  return true;
}

void TargetHighlight::DisableTargetHighlight() {
  if (_targetHighlightParticle) _targetHighlightParticle->StopAll(true);
}

BoardCells TargetHighlight::FindTargetCells() {
  // This works on a copy, so erasing leaves the list of the board untouched.
  BoardCells targets = BoardUtils::AllBoardCells;
  std::erase_if(targets, [](const Ref<BoardCell>& cell) { return !IsTargetCell(*cell); });
  return targets;
}

}  // namespace Game::HintSystem
