/*
 * Lets the skeleton change its sorting order with the damage and sets off the explosion when the
 * health is gone. A hit that leaves the piece alive raises the order for the length of the
 * animation, then ApplyDamagedSortingOrder sets the order of a damaged piece.
 */
#include "board/pieces/ExplosivePiece.h"

#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardCell.h"
#include "board/hints/HintFx.h"
#include "board/pieces/ExplosivePieceController.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/SortingOrders.h"

ENGINE_COMPONENT(ExplosivePiece);

void ExplosivePiece::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart,
                                int customHealth) {
  GenericPiece::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  // A piece that starts out damaged has had no hit animation to set this order.
  if (IsDamaged()) ApplyDamagedSortingOrder();
}

void ExplosivePiece::ApplyDamagedSortingOrder() {
  if (SpineController) SpineController->SetSortingOrder(ConstantsManager::SortingOrders().explosivePieceHp1);
}

void ExplosivePiece::OnTakeDamage(const ItemDamageParams& itemDamageParams) {
  // Read before the hit is taken off, so a piece at health 1 skips the damage animation.
  if (CurrentHealth > 1 && SpineController) {
    SpineController->PlayAnimation(this, SpinePlayAnimationType::TakeDamage2, 0, SpinePlayAnimationType::Idle, 0,
                                   {this, &ExplosivePiece::ApplyDamagedSortingOrder});
    SpineController->SetSortingOrder(ConstantsManager::SortingOrders().explosivePieceOnTakeDamage);
  }
  if (!LoseHealth(itemDamageParams)) return;
  UpdatePieceState(::PieceState::Exploding);
  ExplosivePieceController().Activate(Location, itemDamageParams.TurnId, -1);
  DestroyAndHide(itemDamageParams);
}
