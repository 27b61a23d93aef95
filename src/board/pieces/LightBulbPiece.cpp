/*
 * Keeps a bulb's partial damage only while hits go on: a hit lowers the health and shows the
 * matching clip, and a turn that ends without one restores full health.
 */
#include "board/pieces/LightBulbPiece.h"

#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardCell.h"
#include "board/items/ItemMeta.h"
#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(LightBulbPiece);
ENGINE_COMPONENT(ColoredLightBulbPiece);

void LightBulbPiece::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart,
                                int customHealth) {
  Piece::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  if (!ReplaceSpriteWithSkeleton()) return;
  PlayClipForHealth();
  // Without this jump to the end, a new bulb would be seen playing its clip.
  SpineController->ForceAnimationToLastFrame();
}

void LightBulbPiece::PlayClipForHealth() {
  if (SpineController)
    SpineController->PlayAnimation(this,
                                   IsDamaged() ? SpinePlayAnimationType::TakeDamage2 : SpinePlayAnimationType::Close);
}

void LightBulbPiece::OnTakeDamage(const ItemDamageParams& itemDamageParams) {
  // Completing the hit may finish an older turn, which restores the bulb; so the clip follows the health afterwards.
  if (!LoseHealth(itemDamageParams)) return PlayClipForHealth();
  UpdatePieceState(::PieceState::Exploding);
  TakeActionForDestroyAnimation(itemDamageParams);
}

void LightBulbPiece::TurnFinished(bool didTakeDamage) {
  // A bulb at zero health stays destroyed, and one at full health does not replay its clip. With a
  // maximum of 3, a bulb left at 1 goes back to 3.
  if (didTakeDamage || CurrentHealth <= 0 || !IsDamaged()) return;
  UpdateHealth(ItemMeta->maxHealth);
  PlayClipForHealth();
}
