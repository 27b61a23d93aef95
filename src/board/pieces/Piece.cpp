/*
 * Holds what board pieces share: setup and return to the pool, state changes, damage and
 * destruction. A subclass's OnTakeDamage typically calls LoseHealth, and on the final hit moves to
 * a busy state and starts TakeActionForDestroyAnimation, which reports back through OnComplete.
 * Pieces are pooled and reused, so late callbacks are tied to an owner and work on copied values.
 * State changes go through UpdatePieceState, which keeps tweens, cell priority and listeners in
 * step.
 */
#include "board/pieces/Piece.h"

#include "board/effects/flights/MissionElementInGameAnimController.h"
#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardCell.h"
#include "board/items/CurtainShield.h"
#include "board/items/PieceMeta.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"
#include "engine/draw/SpriteRenderer.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/SortingOrders.h"
#include "foundation/signals/BoardSignals.h"

// The cast is unchecked, so a piece must be given a PieceMeta. Without any meta the result is
// null, which GetPieceType tests for first.
const ::PieceMeta* Piece::PieceMeta() const { return static_cast<const ::PieceMeta*>(ItemMeta.get()); }

PieceType Piece::GetPieceType() const { return ItemMeta ? PieceMeta()->pieceType : PieceType::None; }

int Piece::ItemId() const { return static_cast<int>(GetPieceType()); }

bool Piece::IsDamaged() const { return ItemMeta && CurrentHealth < ItemMeta->maxHealth; }

void Piece::Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) {
  visualSpriteRenderer->maskMode = Engine::MaskMode::VisibleOutside;
  Cell::Initialize(std::move(itemMeta), boardCell, isOnLevelStart, customHealth);
  UpdatePieceState(::PieceState::Stationary);
  IsLevelEndSpecialPiece = false;
  RefreshGlowState(false);
  // The board recomputes what the link can reach; until then a new piece counts as out of reach.
  if (!BoardManager::Instance()->IsLinkStackEmpty()) FadeOutIcon(!_isLinkable);
  _pieceChangeAnimInterruptType = PieceChangeAnimInterruptType::None;
  const Vec2 aside = boardCell.BoardCellMeta->itemAdditionalPos;
  // The test is on the squared length, so offsets shorter than about 0.00001 are ignored. The
  // offset is added to the position the piece has by now, so this must stay after
  // Cell::Initialize.
  if (Dot(aside, aside) >= 1e-10f) GetTransform().SetLocalPosition(GetTransform().LocalPosition() + Vec3(aside));
}

// Tweens are killed here because they would otherwise go on acting on a piece that has been handed
// out again. The state becomes InPool before PieceSentToPool goes out, so its listeners already
// see a pooled piece.
void Piece::ResetItem() {
  LeaveTarget();
  _pieceTypeChangeTween.Kill();
  Cell::ResetItem();
  TargetBoardCell = nullptr;
  IsConvertedToEngagedRocket = false;
  _refreshLocationTween.Kill();
  UpdatePieceState(::PieceState::InPool);
  _moveTweenCurrentTime = 0;
  _isActiveMoveUpdate = false;
  Signals::Get<PieceSentToPool>().Dispatch(this);
  _isChangedToSpecialFromAnotherSpecial = false;
  _pieceChangeAnimInterruptType = PieceChangeAnimInterruptType::None;
}

void Piece::UpdateItemMeta(Shared<::ItemMeta> itemMeta, int customHealth) {
  Cell::UpdateItemMeta(std::move(itemMeta), customHealth);
  // Both flags fall back to false on every change of meta, so a true value must be set after this
  // call.
  IsSpecial = IsBasic = false;
  _isLinkable = LiesWithin(DamageType::Link, ItemMeta->acceptableDamageType);
}

// The new state is stored first, so everything called from here already sees it, and listeners are
// told last. Setting the same state again sends no signal, but still stops the tweens of a piece
// that cannot move and marks the cell's priority for recalculation.
void Piece::UpdatePieceState(::PieceState pieceState) {
  const ::PieceState old = std::exchange(PieceState, pieceState);
  if (!CanMove()) KillMovingTweens();

  // Requires the step from rest to motion, so a repeated Moving does not restart the clip.
  if (pieceState == ::PieceState::Moving && old == ::PieceState::Stationary && SpineController &&
      SpineController->HasDroppingAnimation()) {
    SpineController->PlayAnimation(this, SpinePlayAnimationType::Dropping, 0, SpinePlayAnimationType::Idle);
    if (!BoardManager::Instance()->IsLinkStackEmpty()) FadeOutIcon(!_isLinkable);
  }
  if (pieceState == ::PieceState::Stationary) {
    // A piece that comes back from exploding or merging is placed by its cell again.
    if (old == ::PieceState::Exploding || old == ::PieceState::Merging) RefreshLocationFromCurrentBoardCell(false);
    // A piece that has just landed may extend the current link if its type is in it, so the
    // reachable cells are worked out anew.
    if (old == ::PieceState::Moving && BoardManager::Instance()->IsPieceTypeInLinkStack(GetPieceType()))
      BoardManager::Instance()->CalculateLinkableBoardCells(false);
  }
  if (CurrentBoardCell) CurrentBoardCell->PriorityCalculationNeeded();
  if (old != pieceState) Signals::Get<PieceStateChanged>().Dispatch(this);
}

void Piece::SetHealth(int value, bool refresh) {
  CurrentHealth = value;
  if (refresh) UpdateVisual();
}

// A linking piece accepts link damage but refuses other kinds, and a cell targeted by a colour
// blaster accepts only that blaster's damage. With includeNonDamageAnimationCase a refused hit can
// still give true when the skeleton has a clip for it, so true does not promise a loss of health.
bool Piece::CanTakeDamage(DamageType damageType, int damageId, bool includeNonDamageAnimationCase) const {
  if (Cell::CanTakeDamage(damageType, damageId, includeNonDamageAnimationCase)) {
    if (damageType == DamageType::Link && PieceState == ::PieceState::Linking) return true;
    const bool isBusy = PieceState == ::PieceState::Merging || PieceState == ::PieceState::Linking ||
                        PieceState == ::PieceState::Teleporting;
    const bool isReserved = CurrentBoardCell && CurrentBoardCell->IsTargetedFromColorBlaster();
    if (!isBusy && (damageType == DamageType::SpecialPieceColorBlaster || !isReserved)) return true;
  }
  return includeNonDamageAnimationCase && SpineController && SpineController->HasNonDamageAnimation();
}

// Returns true only for the hit that brings health to zero; the caller must then see that
// OnComplete is called. In the other cases it is dealt with here. From health 2, the first hit
// gives false and hands OnComplete to the damage animation, the second gives true, and a third
// gives false after OnComplete(false).
bool Piece::LoseHealth(const ItemDamageParams& itemDamageParams) {
  if (CurrentHealth <= 0) {
    itemDamageParams.OnComplete(false);
    return false;
  }
  if (--CurrentHealth == 0) return true;
  UpdatePieceState(::PieceState::Stationary);
  TakeActionForDamageAnimation(itemDamageParams.OnComplete);
  return false;
}

void Piece::DestroyAndHide(const ItemDamageParams& itemDamageParams) {
  const Action<> hide(this, [this] { HideVisual(); });  // does nothing if the piece has been reused by then
  // With no destroy animation this runs OnComplete before it returns, so the piece may already be
  // in other use at the next line.
  TakeActionForDestroyAnimation(itemDamageParams);
  hide();
}

void Piece::TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) {
  PlayMissionElementAnim(true, 0);
  // Only basic pieces destroyed by a link under the instant destroy setting skip the sound.
  const bool isSilent = IsBasic && itemDamageParams.DamageType == DamageType::Link && RemoteConfigs::LinkInstantDestroy;
  if (!isSilent) TryPlayDestroySound();

  // The piece may be pooled and reused before its last animation ends, or while listeners handle its destruction.
  const Action<> leaveTarget(this, &Piece::LeaveTarget);
  int count = 0;
  // Only the returned flag is used: a piece with its own target count does not send ItemExploded
  // below.
  const bool countsItself = GetCustomTargetCount(count);
  // The id, position and destroy event are copied now, since the piece may stand for something
  // else when the animation ends.
  const auto finish = [leaveTarget, countsItself, itemDamageParams, id = ItemId(), position = GetTransform().Position(),
                       destroyed = OnDestroyPiece] {
    leaveTarget();
    if (!countsItself)
      Signals::Get<ItemExploded>().Dispatch(id, itemDamageParams.DamageId, itemDamageParams.DamageType, position);
    itemDamageParams.OnComplete(true);
    destroyed.Raise();
  };
  // The completion is owned by the cell, or by the board manager if there is no cell, and not by
  // the piece; otherwise reuse of the piece could drop it and OnComplete would not be called.
  if (!HasDestroyAnimation())
    finish();
  else if (CurrentBoardCell)
    PlayDestroyAnimation(*this, Action<>(CurrentBoardCell.Get(), finish));
  else
    PlayDestroyAnimation(*this, Action<>(BoardManager::Instance().Get(), finish));
}

// Sends a copy of the piece's look to the mission display or to a curtain that collects this type,
// and returns whether a flight began. Pieces that cannot be linked do not take part.
bool Piece::PlayMissionElementAnim(bool hideVisual, float scaleDownDuration) {
  if (!_isLinkable) return false;
  const Ref<Level> level = LevelManager::Instance()->CurrentLevel();
  const auto& inTheAir = MissionElementInGameAnimController::MissionItemIdToActiveCountDict;
  const auto flights = inTheAir.find(ItemId());
  // Flights still in the air count as well, so a piece keeps going to the mission while earlier
  // ones of its type are on their way.
  const bool isForMission =
      level->IsPieceInNotCompletedMission(GetPieceType()) || (flights != inTheAir.end() && flights->second > 0);
  Ref<CurtainShield> curtain;
  // The level's own mission comes first. If the item found is not a curtain, the cast gives null
  // and no flight starts.
  if (!isForMission && level->HasAnyItemWithMissionTarget(GetPieceType()))
    curtain = dynamic_cast<CurtainShield*>(level->GetItemWithMissionTarget(GetPieceType()).Get());
  if (!isForMission && !curtain) return false;

  if (hideVisual) HideVisual();
  auto& flight = PoolManager::Get<MissionElementInGameAnimController>();
  Transform& visual = GetVisualSpriteTransform();
  if (isForMission) {
    flight.PlayAnimation(visual, ItemMeta->ItemId(), Location.x, {}, false, {}, true, scaleDownDuration,
                         Action<>(&flight, [&flight] { PoolManager::ReturnToPool(flight); }));
  } else {
    curtain->DecreaseMissionTargetByOne();
    // The remaining count is read at launch, so later launches do not change what this flight
    // reports. The curtain may be gone on landing, hence the check, but the flight is pooled
    // either way.
    const auto arrive = [&flight, curtain, remaining = curtain->RemainingMissionTargetCount] {
      if (curtain) curtain->MissionTargetAnimationCompleted(remaining);
      PoolManager::ReturnToPool(flight);
    };
    flight.PlayAnimationForCollectionShield(visual, ItemId(), Location, *curtain, scaleDownDuration,
                                            Action<>(&flight, arrive));
  }
  return true;
}

void Piece::ChangeSelectedState(bool state, bool changeSelectedSpriteState, bool) {
  // A special piece on the board keeps its sprite unchanged when selected.
  Cell::ChangeSelectedState(state, changeSelectedSpriteState && (IsInPool || !IsSpecial), false);
}

void Piece::PlayNotLinkableAnimation(bool shouldResetToOneVisualSpriteRendererScale) {
  if (PieceState == ::PieceState::Stationary) Cell::PlayNotLinkableAnimation(shouldResetToOneVisualSpriteRendererScale);
}

bool Piece::CanChangeSpineSortingOrder() const { return !IsInPool && PieceState != ::PieceState::Merging; }

// Changes only the drawing order, not the transparency: a piece that stays bright gets the order
// for linkable pieces.
void Piece::FadeOutIcon(bool staysBright) {
  const SortingOrders& orders = ConstantsManager::SortingOrders();
  visualSpriteRenderer->order = staysBright ? orders.linkablePiecesOnLinking : orders.unlinkablePiecesOnLinking;
}

void Piece::FadeInIcon() {
  const SortingOrders& orders = ConstantsManager::SortingOrders();
  // An order above the linking ones was set for another purpose and is left alone.
  if (visualSpriteRenderer->order <= orders.linkablePiecesOnLinking) visualSpriteRenderer->order = orders.piece;
}
