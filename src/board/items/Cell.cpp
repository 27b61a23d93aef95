/*
 * Ties an item to the board cell it occupies and takes it through its life from set-up to the
 * pool. PlaceToBoardCell keeps the item's own location and the reservations of the old and new
 * cells in step, and the selection glow is tracked by the id of its running particle.
 */
#include "board/items/Cell.h"

#include "board/effects/particles/ParticleManager.h"
#include "board/grid/BoardCell.h"
#include "board/grid/BoardGeometry.h"
#include "board/items/ItemMeta.h"
#include "engine/tween/Tweens.h"

const ::CellMeta* Cell::CellMeta() const { return static_cast<const ::CellMeta*>(ItemMeta.get()); }

bool Cell::IsBigCell() const { return IsBigItem(); }

bool Cell::Covers(Vec2Int location) const {
  // An item of size 2 by 2 at (3, 4) covers (4, 5), which is (1, 1) inside it, but not (5, 4),
  // which is (2, 0).
  const Vec2Int inside = location - Location, size = ItemSize();
  return inside.x >= 0 && inside.y >= 0 && inside.x < size.x && inside.y < size.y;
}

void Cell::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) {
  Item::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  PlaceToBoardCell(boardCell);
  const int glow = CellMeta()->SelectedParticleSystemID();
  SelectedParticle = glow ? ParticleManager::GetParticle(glow) : nullptr;
  // A custom health of -1 means none. A board health of 3 gives 3, or 5 with a custom health of 5.
  if (const int health = boardCell.BoardCellMeta->health.value_or(0); isOnLevelStart && health != 0)
    UpdateHealth(customHealth != -1 ? customHealth : health);
}

void Cell::ResetItem() {
  Item::ResetItem();
  CurrentBoardCell = nullptr;
  IsInPool = true;
  ItemMeta = nullptr;
  Location = {-1, -1};
  CurrentHealth = -1;
  ChangeSelectedState(false, true, false);
  CanPlayMissionElementInGameAnim = false;
  SetFreeFromCageScaleTween.Kill();
  BeforeDamageSequence.Pause();
  StopShakeTweens();
  DamageIDs.clear();
  TurnIDs.clear();
}

void Cell::OnSentBackToPool() {
  if (SelectedParticle && SelectedParticleId != -1) SelectedParticle->Stop(SelectedParticleId, true);
  SelectedParticleId = -1;
  ResetItem();
}

void Cell::OnDisabled() {
  Item::OnDisabled();
  Engine::Tweens::Kill(GetTransform());
  Engine::Tweens::Kill(*this);
}

bool Cell::PlaceToBoardCell(BoardCell& boardCell) {
  if (CurrentBoardCell == &boardCell || !boardCell.AcceptsCell(*this)) return false;
  // The old cell is looked up by `Location`, so this must come before `Location` is overwritten.
  BoardCell* previous = CurrentBoardCell ? BoardUtils::TryGetBoardCellFromLocation(Location, true) : nullptr;
  if (previous) previous->FreeBoardCell(false);
  CurrentBoardCell = boardCell;
  Location = boardCell.Location();
  boardCell.PlaceCell(*this);
  // The teleport check waits until the item stands in its new cell.
  if (previous) previous->CheckForTeleportOutOnFreeBoardCell();
  return true;
}

void Cell::ChangeSelectedState(bool state, bool changeSelectedSpriteState, bool) {
  if (!SelectedParticle || !changeSelectedSpriteState) return;
  // The id shows whether the glow is on, so repeated calls neither start a second one nor stop it
  // twice.
  if (state && SelectedParticleId == -1) {
    const ChangeableVariables size{1.12f};
    SelectedParticleId = SelectedParticle->Play(&GetTransform(), {}, &size);
  } else if (!state && SelectedParticleId != -1) {
    SelectedParticle->Stop(SelectedParticleId, true);
    SelectedParticleId = -1;
  }
}

int Cell::GetPreviousHealthBeforeOnHit() const {
  const ::CellMeta* meta = CellMeta();
  return meta && meta->isBreakable ? CurrentHealth + 1 : CurrentHealth;
}
