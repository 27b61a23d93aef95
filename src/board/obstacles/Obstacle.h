#pragma once
#include "board/items/Cell.h"

class LevelMission;
struct ObstacleMeta;

enum class ObstacleState { Stationary, Exploding, InPool };
BOOST_DESCRIBE_ENUM(ObstacleState, Stationary, Exploding, InPool)

// What stands in a cell and cannot be linked; it is worn down.
class Obstacle : public Cell {
 public:
  ::ObstacleState ObstacleState = ::ObstacleState::InPool;

  const ::ObstacleMeta* ObstacleMeta() const;  // none in the pool
  int ItemId() const override;
  // Whether its cell is freed when it is destroyed; some free their cells themselves.
  virtual bool IsFreeable() const { return true; }
  void UpdateObstacleState(::ObstacleState obstacleState);
  virtual void OnLevelMissionUpdated(const Ref<LevelMission>& /*levelMission*/, bool /*shouldIgnoreAnimDelay*/) {}

  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void ResetItem() override;
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;
  void TakeActionForDestroyAnimation(const ItemDamageParams& itemDamageParams) override;
  bool CanChangeSpineSortingOrder() const override { return !IsInPool; }

  void OnEnabled() override;
  void OnDisabled() override;

  BOOST_DESCRIBE_CLASS(Obstacle, (Cell), (), (), ())
};
