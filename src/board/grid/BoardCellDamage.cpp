// Decides whether a hit reaches the shields or the item of a cell.
#include "board/grid/BoardCell.h"
#include "board/grid/BoardGeometry.h"
#include "board/items/GenericShield.h"
#include "board/items/MetaManager.h"
#include "board/obstacles/Obstacle.h"
#include "board/pieces/Piece.h"
#include "board/pool/PoolManager.h"

namespace {

// A shield without meta counts as one that does not hide.
bool Hides(const Shield& shield) { return shield.ShieldMeta() && shield.ShieldMeta()->isHideBoardCell; }
bool IsSuperPowerOnly(DamageType type) { return LiesWithin(type, DamageType::SuperPower); }

}  // namespace

// The two flags of the completion stay apart here: the first only decides whether the cell is
// freed for the turn, the second is all that the caller gets to see. The freeing comes first, so
// onHit runs with the cell already released.
void BoardCell::Hit(DamageType damageType, int turnId, int damageId, const Action<bool>& onHit) {
  const auto onComplete = [this, onHit, turnId](bool shouldFreeBoardCell, bool isDestroyed) {
    if (shouldFreeBoardCell) FreeBoardCellForTurn(turnId);
    onHit(isDestroyed);
  };
  TakeDamage(damageType, turnId, damageId, {this, onComplete});
}

// Picks one route for the hit and reports through completeAction whether the cell should be freed
// and whether the item is destroyed. A hiding shield takes the hit in place of the item. An
// obstacle under any other shield takes it alone, and that shield is left untouched. On a piece
// the hit can reach both shield and piece, but only the piece reports back.
void BoardCell::TakeDamage(DamageType damageType, int turnId, int damageId, const Action<bool, bool>& completeAction) {
  PriorityCalculationNeeded();
  Shield* shield = GetShieldHighestPriority();
  const ::Piece* piece = Piece();
  // A piece that is being linked is hit in spite of a hiding shield, so that case falls through to
  // the branches below.
  if (shield && Hides(*shield) && !(piece && piece->PieceState == PieceState::Linking)) {
    HitHidingShield(*shield, damageType, damageId, completeAction);
  } else if (IsObstacle()) {
    HitItem(damageType, turnId, damageId, completeAction);
  } else if (!piece) {
    // With no item in the cell nothing waits for the shield: the hit completes at once, and only
    // super power damage reaches the shield at all.
    if (shield && IsSuperPowerOnly(damageType)) HitShield(*shield, damageType, damageId);
    completeAction(false, false);
  } else {
    // A bubble takes the hit only along with a basic or special piece, or from super power damage.
    // With another kind of piece and ordinary damage the bubble stays and the piece is still hit.
    const bool isBubble = shield && shield->ItemId() == static_cast<int>(ShieldType::Bubble);
    if (shield && (!isBubble || piece->IsBasic || piece->IsSpecial || IsSuperPowerOnly(damageType)))
      HitShield(*shield, damageType, damageId);
    HitItem(damageType, turnId, damageId, completeAction);
  }
}

// The item below records the damage id, so that the same hit does not reach it once the shield is gone.
void BoardCell::HitHidingShield(Shield& shield, DamageType damageType, int damageId,
                                const Action<bool, bool>& completeAction) {
  if (Cell && !shield.DoesHaveDamageId(damageId)) Cell->AddDamageIdToDamageIds(damageId);
  // The item is looked up again when the callback runs, since the cell may hold something else by
  // then than at the time of the hit.
  const auto onComplete = [this, hit = Ref<Shield>(shield), completeAction, damageId](bool isDestroyed) {
    if (isDestroyed && hit) RemoveShield(*hit, damageId);
    // A cloud can appear over an item that is already destroyed; that one must stay Exploding until it is freed.
    if (::Piece* piece = Piece(); piece && piece->CurrentHealth > 0 && piece->PieceState != PieceState::Stationary)
      piece->UpdatePieceState(PieceState::Stationary);
    if (::Obstacle* obstacle = Obstacle()) obstacle->RecoverFromMissedHit();
    // Both flags are false even if the shield was destroyed, because the item took no damage: Hit
    // must neither free the cell nor report a destruction.
    completeAction(false, false);
  };
  shield.TakeDamage({damageType, Action<bool>(this, onComplete), damageId, Location()});
}

// Has no completion of its own to pass on, so a caller that owes one must call it separately, as
// TakeDamage does.
void BoardCell::HitShield(Shield& shield, DamageType damageType, int damageId) {
  const auto onComplete = [this, hit = Ref<Shield>(shield), damageId](bool isDestroyed) {
    if (isDestroyed && hit) RemoveShield(*hit, damageId);
  };
  shield.TakeDamage({damageType, Action<bool>(this, onComplete), damageId, Location()});
}

// Needs an item in the cell. Health of zero means that an earlier hit has already used the item
// up, so a further one completes without freeing the cell again.
void BoardCell::HitItem(DamageType damageType, int turnId, int damageId, const Action<bool, bool>& completeAction) {
  if (Cell->CurrentHealth == 0) return completeAction(false, false);
  // A road block completes late, when another item may have entered the cell that it released.
  const auto onComplete = [this, completeAction, hit = Cell](bool isToBeDestroyed) {
    completeAction(Cell == hit && CanItemBeFreed(), isToBeDestroyed);
  };
  Cell->TakeDamage({damageType, Action<bool>(this, onComplete), damageId, Location(), turnId});
}

// Asked when the damage completes, not when it starts. Merging and teleporting pieces keep their
// cell even at zero health, and an obstacle decides for itself.
bool BoardCell::CanItemBeFreed() const {
  if (!Cell || Cell->CurrentHealth != 0) return false;
  if (const ::Piece* piece = Piece())
    return piece->PieceState != PieceState::Merging && piece->PieceState != PieceState::Teleporting;
  return IsObstacle() && Obstacle()->IsFreeable();
}

// Mirrors the routes of TakeDamage. A hiding shield must accept the damage, and so must an item
// beneath it; without an item the shield alone decides. Under any other shield super power damage
// always gets through, while other damage needs an item that accepts it.
bool BoardCell::CanTakeDamage(DamageType damageType, int damageId, bool includeNonDamageAnimationCase) const {
  if (!IsActive()) return false;
  const Shield* shield = GetShieldHighestPriority();
  if (shield) {
    if (Hides(*shield)) {
      if (!shield->CanTakeDamage(damageType, damageId, includeNonDamageAnimationCase)) return false;
      if (!Cell) return true;
    } else if (IsSuperPowerOnly(damageType)) {
      return true;
    }
  }
  // IsSpentAt counts only on a cell without shields.
  return Cell && (shield || !Cell->IsSpentAt(Location())) &&
         Cell->CanTakeDamage(damageType, damageId, includeNonDamageAnimationCase);
}

void BoardCell::TakeDamageToShield(DamageType damageType, int damageId) {
  if (Shield* shield = GetShieldHighestPriority()) HitShield(*shield, damageType, damageId);
}

bool BoardCell::HasAnyHidingShield() const {
  return std::any_of(Shields.begin(), Shields.end(), [](const Ref<Shield>& shield) { return Hides(*shield); });
}

// The first hiding shield wins wherever it stands in the list. Without one it is the shield that
// was laid first, as new ones are appended.
Shield* BoardCell::GetShieldHighestPriority() const {
  for (const auto& shield : Shields)
    if (Hides(*shield)) return shield.Get();
  return Shields.empty() ? nullptr : Shields.front().Get();
}

Shield* BoardCell::PlaceShield(const ShieldInfo& shieldInfo, const std::vector<int>& damageIds) {
  const Shared<ShieldMeta> meta = MetaManager::TryGetShieldMeta(shieldInfo.shieldType);
  if (!meta) {
    Log::Error("There is no shield {} to be laid", static_cast<int>(shieldInfo.shieldType));
    return nullptr;
  }
  Shield& shield = PoolManager::GetShield(*meta);
  shield.SetShieldInfo(shieldInfo);
  shield.Initialize(meta, *this, true, -1);
  PlaceShieldReference(shield);
  // A large shield is one object listed in each cell that it covers, so a hit on any of them finds
  // the same shield.
  if (shield.IsBigItem())
    for (const auto& other : BoardUtils::GetOtherBoarCellsForGivenSize(*this, shield.ItemSize()))
      other->PlaceShieldReference(shield);
  for (const int id : damageIds) shield.AddDamageIdToDamageIds(id);
  return &shield;
}

void BoardCell::PlaceShieldReference(Shield& shield) {
  Shields.emplace_back(shield);
  // Shields enter the propeller rating, so the stored value is out of date now.
  PriorityCalculationNeeded();
}

void BoardCell::AddShieldToBoardCell(ShieldType shieldType, const std::vector<int>& damageIds, bool isFromCloudMaker) {
  Shield* shield = PlaceShield({shieldType, 1, nullptr}, damageIds);
  // The cast of a null pointer gives null, which also covers a shield that could not be placed.
  if (auto* cloud = dynamic_cast<GenericShield*>(shield); cloud && isFromCloudMaker) cloud->PlayCloudMakingParticle();
}

// The hit may have come through any covered cell, so the others are worked out from the shield's
// own cell and not from this one.
void BoardCell::RemoveShield(Shield& shield, int damageId) {
  BoardCells covered;
  if (shield.IsBigItem() && shield.CurrentBoardCell) {
    covered = BoardUtils::GetOtherBoarCellsForGivenSize(*shield.CurrentBoardCell, shield.ItemSize());
    covered.push_back(shield.CurrentBoardCell);
  } else {
    covered.emplace_back(this);
  }
  for (const auto& cell : covered) {
    std::erase(cell->Shields, &shield);
    // The same hit may still reach the other covered cells; their items take its id now, because
    // the shield no longer stands in front of them.
    if (shield.IsBigItem() && cell->Cell) cell->Cell->AddDamageIdToDamageIds(damageId);
    cell->PriorityCalculationNeeded();
  }
  if (!shield.IsInPool) PoolManager::ReturnToPool(shield);
}
