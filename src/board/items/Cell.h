#pragma once
#include "board/items/Item.h"

class MultipleParticleSystemParent;
struct CellMeta;

// Base class of the items that occupy and reserve a board cell: pieces and obstacles.
class Cell : public Item {
 public:
  static constexpr Vec3 BeforeDamageScaleAmount{0.85f, 0.85f, 0.85f};
  static constexpr Vec3 BeforeDamageShakeVector{0.0115f / 0.76f, 0.0115f / 0.76f, 0};
  static constexpr Vec3 NotLinkableRotatePart1Vector{0, 0, 14};
  static constexpr Vec3 NotLinkableRotatePart2Vector{0, 0, 8.5f};

  Ref<MultipleParticleSystemParent> SelectedParticle;  // template of the glow
  int SelectedParticleId = -1;                         // set while it glows
  int CarriedCellId = 0;                               // the contained item
  bool CanPlayMissionElementInGameAnim = false;

  const ::CellMeta* CellMeta() const;  // empty in the pool
  virtual bool IsBigCell() const;
  virtual bool Covers(Vec2Int location) const;
  // Whether the part of the item that stands in this cell is destroyed already, so that hits there do nothing.
  virtual bool IsSpentAt(Vec2Int) const { return false; }
  float AddedToLinkAnimScale() const override { return 1.27f; }

  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void ResetItem() override;
  void OnSentBackToPool() override;
  void OnDisabled() override;

  // Moves the item's reservation. Returns false, and keeps the old one, when the item is already there or the place is
  // taken.
  bool PlaceToBoardCell(BoardCell& boardCell);
  void ResetCurrentBoardCellForShifting() { CurrentBoardCell = nullptr; }

  virtual void ChangeSelectedState(bool state, bool changeSelectedSpriteState, bool shouldResetSortingOrders);
  // Ids of the missions that count this item by a number of its own.
  virtual bool GetCustomTargetCount(int& count) const {
    count = 0;
    return false;
  }
  virtual bool CanTakeDamageOtherCellAtSameTime(const Cell* other) const { return other != this; }
  int GetPreviousHealthBeforeOnHit() const override;

  void ActivateBeforeDamageAnimation();
  void PlayOnDamageShakeAnimation() override;
  void PlayNotLinkableAnimation(bool shouldResetToOneVisualSpriteRendererScale) override;
  void PlayDamageAnimation(Item& target, const Action<>& onComplete) override;
  void PlayDestroyAnimation(Item& target, const Action<>& onComplete) override;
  void PlaySpineDamageAnimation() override {}
  void PlayVisualSetFreeScaleAnimation();
  void StopShakeTweens();

 protected:
  Engine::Sequence BeforeDamageSequence;  // built once and reused, like the shakes
  Engine::Sequence PlayNotLinkableAnim;
  Engine::Tween SetFreeFromCageScaleTween;

 private:
  Engine::Tween _playOnDamageShakeAnim1X1;
  Engine::Tween _playOnDamageShakeAnimBigCell;

  BOOST_DESCRIBE_CLASS(Cell, (Item), (), (), ())
};
