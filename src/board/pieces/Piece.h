#pragma once
#include "board/items/Cell.h"
#include "engine/draw/Sprite.h"
#include "foundation/enums/ItemTypes.h"

class PropellerProjectileCreationController;
struct PieceMeta;

enum class PieceState : int { InPool, Stationary, Moving, Exploding, Merging, Linking, Teleporting };
BOOST_DESCRIBE_ENUM(PieceState, InPool, Stationary, Moving, Exploding, Merging, Linking, Teleporting)

// The reason why a change into another piece was interrupted.
BOOST_DEFINE_ENUM_CLASS(PieceChangeAnimInterruptType, None, Explode, Merge)

// Base class of the items that fall and can be linked. Subclasses define the effect of a hit.
class Piece : public Cell {
 public:
  ::PieceState PieceState = ::PieceState::InPool;
  bool IsSpecial = false;
  bool IsBasic = false;
  Ref<BoardCell> TargetBoardCell;  // its landing or resting place
  Ref<PropellerProjectileCreationController> propellerProjectileCreationController;
  bool IsConvertedToEngagedRocket = false;
  bool IsLevelEndSpecialPiece = false;
  Event<> OnDestroyPiece;

  const ::PieceMeta* PieceMeta() const;  // empty in the pool
  PieceType GetPieceType() const;        // None in the pool
  int ItemId() const override;
  bool IsLinkable() const { return _isLinkable; }
  bool IsBasicOrCoin() const { return IsBasic || GetPieceType() == PieceType::CoinPiece; }
  bool IsPlacedToTargetBoardCell() const { return TargetBoardCell && TargetBoardCell == CurrentBoardCell; }
  bool IsChangedToSpecialFromAnotherSpecial() const { return _isChangedToSpecialFromAnotherSpecial; }
  bool IsDamaged() const;
  // False while an effect holds the piece where it is, even between two cells.
  bool CanMove() const { return IsFree() || PieceState == ::PieceState::Linking; }
  // At rest or falling, and not part of a link.
  bool IsFree() const { return PieceState == ::PieceState::Stationary || PieceState == ::PieceState::Moving; }

  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void ResetItem() override;
  void UpdateItemMeta(Shared<::ItemMeta> itemMeta, int customHealth) override;
  void UpdatePieceState(::PieceState pieceState);
  void SetIsLevelEndSpecialPiece(bool value) { IsLevelEndSpecialPiece = value; }
  void SetTargetBoardCell(BoardCell& boardCell) { TargetBoardCell = boardCell; }
  void SetTargetBoardCellCurrentBoardCell() { TargetBoardCell = CurrentBoardCell; }
  void SetHealth(int value, bool refresh);

  bool CanTakeDamage(DamageType damageType, int damageId, bool includeNonDamageAnimationCase) const override;
  void TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) override;
  // Returns whether a copy of the piece flies to a mission or a curtain.
  bool PlayMissionElementAnim(bool hideVisual, float scaleDownDuration);

  void ChangeSelectedState(bool state, bool changeSelectedSpriteState, bool shouldResetSortingOrders) override;
  void PlayNotLinkableAnimation(bool shouldResetToOneVisualSpriteRendererScale) override;
  bool CanChangeSpineSortingOrder() const override;

  // Falling and other movement. MoveUpdate returns true in the frame in which the piece lands.
  void MoveToLocation(BoardCell& targetBoardCell, float delay);
  bool MoveUpdate(float deltaTime);
  void ResetMoveTweenTime();
  void KillMovingTweens();
  void KillAllScaleSequences();
  void RefreshLocationFromCurrentBoardCell(bool isCalledFromCancelShift);
  void RiseIntoBoardCell();
  void TeleportToBoardCell(BoardCell& exitBoardCell);
  void MoveToLocationForShuffling(BoardCell& targetBoardCell, float duration);
  void ResetScaleBeforeShuffle();
  void MoveToMerge(Vec2Int targetLocation, const Action<>& onComplete);
  void MakeAoeMoveForPieceAroundPiece(const Piece& linkedPiece);
  void ReleaseAoeMove();

  // Turning into another piece.
  struct Change {
    bool AsksForShift = false;
    bool IsFromAnotherSpecial = false;
    bool IsFromBooster = false;
    bool IsFromWinStreak = false;
  };
  void CreateSpecialPieceFromLink(PieceType specialPieceType, int damageId, int turnId);
  void ChangeToSpecialPieceTypeWithAnimation(PieceType pieceType, Change change, const Action<>& onComplete = {});
  void FinishPieceTypeChangeTween(PieceChangeAnimInterruptType interruptType);
  void ChangePieceType(PieceType pieceType, bool isChangedByColorBlaster, bool shouldResetVisualSpriteScale);
  void ChangeToEngagedRocket();
  void TakeActionBeforePieceChangeForPaintBucket();
  void ChangeToBasicPieceTypeForPaintBucket(PieceType color, const Action<>& onComplete);
  void PieceTypeIsChangedByColorBlaster(PieceType createdSpecialPieceType);
  void PieceTypeIsChangedByPropeller();
  void PieceTypeIsChangedByBoosters(bool isWinStreak);
  void PlayEscapeAnimation(const Action<>& onComplete);

  // Link, hint and combo animations. GenericPiece implements them.
  virtual void SetLinkSequenceTweenTimeScale(float /*timeScale*/) {}
  virtual void SetPieceSelectedParticleSize(float /*multiplier*/) {}
  virtual void SetHintVisualSprite(Vec2 /*position*/, const Engine::Sprite& /*sprite*/, Color /*color*/,
                                   PieceType /*hintedSpecialPieceType*/) {}
  virtual void SetHintVisualStatus(bool /*isActive*/, bool /*withFade*/) {}
  virtual void PrepareForMerge() {}
  virtual void StopLinkSequences() {}
  virtual void ResetBalloonTween() {}
  virtual void RefreshGlowState(bool /*playInstantly*/) {}
  virtual void FadeOutIcon(bool staysBright);
  virtual void FadeInIcon();
  virtual void PlaySpecialPieceHintMoveTween(Vec3 /*otherPiecePosition*/) {}
  virtual void StopSpecialPieceHintTween() {}

 protected:
  static constexpr Vec3 _onSetPositionInitialScale{1.04f, 0.96f, 1};

  // Takes one health. Returns true when that was the last; otherwise the hit has been completed.
  bool LoseHealth(const ItemDamageParams& itemDamageParams);
  // For a piece whose cell stays reserved after it is destroyed.
  void DestroyAndHide(const ItemDamageParams& itemDamageParams);
  void LeaveTarget();  // lets other pieces fall to the cell where this one was going to land

  bool _isLinkable = false;
  bool _isChangedToSpecialFromAnotherSpecial = false;
  PieceChangeAnimInterruptType _pieceChangeAnimInterruptType = {};
  Engine::Tween _pieceTypeChangeTween;

 private:
  bool IsBehindFallingPiece(float newHeight) const;
  bool CanComeOutAt(const BoardCell& exitBoardCell) const;
  void Land();
  void StopVisualTweens();
  void SwitchSelectedParticle();
  void PlaySkeletonGeneration(SpineAnimationType skeletonType, bool isOnLevelStart);

  Engine::Tween _refreshLocationTween, _refreshScaleTween, _aoeMoveTween;
  Engine::Sequence _onSetPositionSequence;
  bool _isActiveMoveUpdate = false;
  float _moveStartPosY = 0;
  float _moveDuration = 0;
  float _moveDelay = 0;
  float _moveTweenCurrentTime = 0;
  Vec3 _moveTweenStartPos;
  bool _isTeleported = false;

  BOOST_DESCRIBE_CLASS(Piece, (Cell), (), (), ())
};
