#pragma once
#include "board/items/Cell.h"

class LevelMission;
struct ObstacleMeta;

enum class ObstacleState { Stationary, Exploding, InPool };
BOOST_DESCRIBE_ENUM(ObstacleState, Stationary, Exploding, InPool)

// Base class of the board items that neither fall nor link. By default an obstacle loses one health per accepted hit
// and is destroyed at 0.
class Obstacle : public Cell {
 public:
  ::ObstacleState ObstacleState = ::ObstacleState::InPool;

  const ::ObstacleMeta* ObstacleMeta() const;  // null while pooled
  int ItemId() const override;
  // Whether the cell frees itself when a hit completes at health 0. Other kinds free their cells themselves.
  virtual bool IsFreeable() const { return true; }
  void UpdateObstacleState(::ObstacleState obstacleState);
  // Undoes the Exploding mark of a hit that never arrived, unless the obstacle is dying or still reacting to a hit.
  void RecoverFromMissedHit();
  virtual void OnLevelMissionUpdated(const Ref<LevelMission>& /*levelMission*/, bool /*shouldIgnoreAnimDelay*/) {}

  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void ResetItem() override;
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;
  void TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) override;
  bool CanChangeSpineSortingOrder() const override { return !IsInPool; }

  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  // True while a living obstacle stays Exploding for its own animation.
  virtual bool IsReactingToHit() const { return false; }

  // The shared damage rule, without the check that the meta is breakable.
  void LoseHealth(const ItemDamageParams& itemDamageParams);
  // Counts the obstacle once for the missions.
  void DispatchItemExploded(const ItemDamageParams& itemDamageParams) const;
  // A delayed call that is dropped when the level ends or the obstacle is pooled. Returns its id.
  int CallLater(float delay, const Action<>& callback);
  // The refusal wobble of large obstacles whose parts must stay in front of their sprite.
  void ShakeVisualContainer(Vec3 strength, float duration, int vibrato);
  // Shifts the board after a hit has completed. The completion may have started a shuffle; the shift then follows it.
  static void ShiftBoard();

  BOOST_DESCRIBE_CLASS(Obstacle, (Cell), (), (), ())
};
