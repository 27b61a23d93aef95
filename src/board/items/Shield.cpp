/*
 * Runs a shield through its life on the board, from its setup on a cell through hits and
 * destruction to its reset for the pool. SetShieldInfo has to come before Initialize, which takes
 * the health from it. TakeDamage filters a hit and passes it on to OnTakeDamage. The sender learns
 * the outcome through OnComplete: false for a refused hit, true once the destroy animation has
 * ended.
 */
#include "board/items/Shield.h"

#include "board/grid/BoardCell.h"
#include "board/items/ShieldMeta.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/Constants.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/constants/SortingOrders.h"
#include "foundation/signals/BoardSignals.h"
#include "guidance/haptics/HapticManager.h"

// The cast is unchecked, so ItemMeta must hold a ShieldMeta. Without a meta the result is null.
const ::ShieldMeta* Shield::ShieldMeta() const { return static_cast<const ::ShieldMeta*>(ItemMeta.get()); }

int Shield::ItemId() const { return ItemMeta ? ItemMeta->ItemId() : 0; }

void Shield::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) {
  Item::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  // Follows the base class, so that the health from the level has the last word over customHealth.
  UpdateHealth(ShieldInfo.health);
  CurrentBoardCell = boardCell;
}

// Meta, info and cell are kept, so that the board can remove the shield from every cell that it covered.
void Shield::ResetItem() {
  Item::ResetItem();
  IsInPool = true;
  // The recorded ids belong to the life that ends here; the next use starts with none.
  DamageIDs.clear();
  TurnIDs.clear();
  if (ItemMeta) ResetSortingOrder();
  IsPlayNotLinkableAnim.Kill();
  LastPieceLinkTween.Rewind();
}

void Shield::TakeDamage(const ItemDamageParams& itemDamageParams) {
  const DamageType type = itemDamageParams.DamageType;
  if (!CanTakeDamage(type, itemDamageParams.DamageId, true)) return itemDamageParams.OnComplete(false);
  // An id of -1 stands for no id and is not recorded.
  if (itemDamageParams.DamageId != -1) DamageIDs.push_back(itemDamageParams.DamageId);

  const bool isBreaker = type == DamageType::SuperPowerRowBreaker || type == DamageType::SuperPowerColumnBreaker;
  const ShieldType kind = ShieldMeta()->shieldType;
  if (isBreaker && (kind == ShieldType::Cloud || kind == ShieldType::LargeCloud || !CurrentBoardCell->Cell))
    HapticManager::PlayEmphasisHaptic(0.2916f, 1);
  OnTakeDamage(itemDamageParams);
}

void Shield::TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) {
  TryPlayDestroySound();
  // The parameters are captured by value, because the animation can outlast the caller's
  // reference.
  const auto finish = [this, itemDamageParams] {
    Signals::Get<ItemExploded>().Dispatch(ItemId(), itemDamageParams.DamageId, itemDamageParams.DamageType,
                                          GetTransform().Position());
    itemDamageParams.OnComplete(true);
  };
  AfterDestroyAnimation({this, finish});
}

void Shield::PlayNotLinkableAnimation(bool shouldResetToOneVisualSpriteRendererScale) {
  // Has to come before the order is read below: ending an earlier punch restores the order that it
  // had saved. Otherwise the raised order would be saved as the normal one.
  IsPlayNotLinkableAnim.Kill();
  if (shouldResetToOneVisualSpriteRendererScale) GetVisualSpriteTransform().SetLocalScale(1);
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  const int order = visualSpriteRenderer->order;
  visualSpriteRenderer->order = ConstantsManager::SortingOrders().cloudPlayNotLinkable;
  IsPlayNotLinkableAnim =
      Engine::Tweens::PunchScale(
          GetVisualSpriteTransform(),
          constants.notLinkableAnimShieldPunchVector / Game::Common::Constants::InitialVisualContainerScale.x,
          constants.notLinkableShakeAndPunchDuration, constants.notLinkableAnimShieldPunchVibrato, 0.25f)
          .OnKill(this, [this, order] { visualSpriteRenderer->order = order; });
  HapticManager::PlayEmphasisHaptic(0.1936f, 0.48f);
}
