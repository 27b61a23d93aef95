/*
 * Prepares pooled items for the board and filters the hits that reach them. TakeDamage asks
 * CanTakeDamage, records the ids and hands accepted hits to OnTakeDamage of the subclass, which
 * has to complete them. UpdateItemMeta and UpdateHealth are the path by which new data reaches the
 * visual. Turn-based items also listen for the end of a turn and learn through TurnFinished
 * whether they were hit in it.
 */
#include "board/items/Item.h"

#include <algorithm>

#include "board/grid/BoardCell.h"
#include "board/grid/BoardGeometry.h"
#include "board/items/ItemMeta.h"
#include "foundation/constants/Constants.h"
#include "foundation/signals/BoardSignals.h"
#include "guidance/haptics/HapticManager.h"

using Game::Common::Constants::InitialVisualContainerScale;

bool Item::HasDamageAnimation() const { return ItemMeta && !ItemMeta->DamageAnimationMetas.empty(); }
bool Item::HasDestroyAnimation() const { return ItemMeta && !ItemMeta->GetDestroyAnimationMetas().empty(); }
bool Item::HasDamageSfx() const { return ItemMeta && !ItemMeta->DamageAudioMetas.empty(); }
bool Item::HasDestroySfx() const { return ItemMeta && !ItemMeta->DestroyAudioMetas.empty(); }

bool Item::IsBigItem() const { return ItemMeta && ItemMeta->size != Vec2Int(1, 1); }
Vec2Int Item::ItemSize() const { return ItemMeta ? ItemMeta->size : Vec2Int(1, 1); }

void Item::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool, int customHealth) {
  // The old skeleton goes back before the new meta is applied, so the item starts with its sprite.
  ReturnSpineController();
  CurrentBoardCell = nullptr;
  IsInPool = false;
  UpdateItemMeta(std::move(itemMeta), customHealth);

  Location = boardCell.Location();
  Transform& own = GetTransform();
  own.SetLocalPosition(BoardUtils::GetWorldPositionFromLocation(Location));
  own.SetLocalScale(1);
  own.SetLocalRotation({});
  Transform& container = visualContainer->GetTransform();
  container.SetLocalPosition({});
  container.SetLocalScale(InitialVisualContainerScale);
  container.SetLocalRotation({});
  Transform& sprite = GetVisualSpriteTransform();
  sprite.SetLocalScale(1);
  sprite.SetLocalPosition({});
  ShowVisual();
}

void Item::ResetItem() {
  // The layers are restored while the item still has its skeleton, since that may be among the
  // raised renderers.
  if (_isInTutorialArrangement) MoveToDefaultLayerAfterTutorial();
  ReturnSpineController();
}

void Item::UpdateItemMeta(Shared<::ItemMeta> itemMeta, int customHealth) {
  ItemMeta = std::move(itemMeta);
  CustomSize = ItemMeta->size;
  ResetSortingOrder();
  // The meta must be stored by now, as it supplies the maximum. A custom health of 0 is taken
  // literally; -1 alone selects the maximum.
  UpdateHealth(customHealth == -1 ? ItemMeta->maxHealth : customHealth);
}

void Item::UpdateHealth(int newHealth) {
  CurrentHealth = newHealth;
  UpdateVisual();
}

// Every bit of the type must be acceptable: SpecialPieceRocket (0x60) needs both 0x20 and 0x40 in
// the mask. None is ruled out separately, because LiesWithin is true for an empty type.
bool Item::CanTakeDamage(DamageType damageType, int damageId, bool) const {
  return CurrentHealth != 0 && ItemMeta && damageType != DamageType::None &&
         LiesWithin(damageType, ItemMeta->acceptableDamageType) && (damageId == -1 || !DoesHaveDamageId(damageId));
}

void Item::TakeDamage(const ItemDamageParams& itemDamageParams) {
  const DamageType type = itemDamageParams.DamageType;
  if (!CanTakeDamage(type, itemDamageParams.DamageId, true)) {
    itemDamageParams.OnComplete(false);
    return;
  }
  if (IsTurnBasedItem()) TurnIDs.push_back(itemDamageParams.TurnId);
  // Recorded before the hit is handled, so the same id is refused if it comes back while
  // OnTakeDamage is running.
  if (itemDamageParams.DamageId != -1) DamageIDs.push_back(itemDamageParams.DamageId);
  if (type == DamageType::SuperPowerColumnBreaker || type == DamageType::SuperPowerRowBreaker)
    HapticManager::PlayEmphasisHaptic(0.2916f, 1);
  OnTakeDamage(itemDamageParams);
}

void Item::TakeActionForDamageAnimation(const Action<bool>& onComplete) {
  if (CanPlayOnDamageShakeAnimation()) PlayOnDamageShakeAnimation();
  if (HasDamageSfx()) PlayDamageSound();
  if (HasDamageAnimation())
    PlayDamageAnimation(*this, Action<>(this, &Item::UpdateVisual));
  else
    UpdateVisual();
  // The hit is completed at once, without waiting for the damage animation, which may update the
  // visual later.
  onComplete(false);
}

bool Item::DoesHaveDamageId(int damageId) const {
  return std::find(DamageIDs.begin(), DamageIDs.end(), damageId) != DamageIDs.end();
}

void Item::AddDamageIdToDamageIds(int damageIdToAdd) {
  if (damageIdToAdd != -1 && !DoesHaveDamageId(damageIdToAdd)) DamageIDs.push_back(damageIdToAdd);
}

int Item::GetPropellerPriorityPoint(int, int) const { return ItemMeta ? ItemMeta->propellerPriorityPoint : 0; }

void Item::OnEnabled() {
  // IsTurnBasedItem must give the same answer in OnDisabled, or the listener would stay
  // registered.
  if (IsTurnBasedItem()) Signals::Get<::OnTurnFinished>().AddListener(this, &Item::OnTurnFinished);
}

void Item::OnDisabled() {
  if (IsTurnBasedItem()) Signals::Get<::OnTurnFinished>().RemoveListener(this, &Item::OnTurnFinished);
}

void Item::OnTurnFinished(int turnId) {
  if (IsInPool) return;
  const auto hit = std::find(TurnIDs.begin(), TurnIDs.end(), turnId);
  const bool didTakeDamage = hit != TurnIDs.end();
  // One entry is used up per finished turn. With ids 7 and 8 stored, the end of turn 7 reports a
  // hit and leaves 8 for later.
  if (didTakeDamage) TurnIDs.erase(hit);
  TurnFinished(didTakeDamage);
}
