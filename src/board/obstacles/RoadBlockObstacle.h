/*
 * Declares a barrier that joins two halves: the rules for cells, size and health, and the visuals
 * for the arm and skeleton. They meet in CurrentHealth and _roadBlockExtra, from which the visuals
 * work out how far the arm must be pulled in. The end of a retraction in turn drives the rules,
 * because a cell is released only when the movement is over.
 */
#pragma once
#include "board/grid/BoardCell.h"
#include "board/level/CellExtras.h"
#include "board/obstacles/Obstacle.h"
#include "board/obstacles/Retractable.h"

// A barrier whose arm covers a line of cells. Each hit retracts the arm by one cell; the last one removes the barrier.
class RoadBlockObstacle : public Obstacle {
 public:
  // The number of middle parts made in advance, not a limit; the pool grows for longer arms.
  static constexpr int PoolSize = 10;

  // Set by the template.
  Ref<Retractable> retractableTop, retractableTemplate;
  // Holds the parts; a retraction moves this object as a whole.
  Ref<Object> retractableParent;
  Ref<::SpineController> spineController;
  // Delay from the hit to the movement of the skeleton and the arm.
  float fxDelay = 0;
  std::vector<Engine::Sprite> retractableAnimationSprites, retractableTopAnimationSprites;  // frames of the shimmer

  bool IsBigCell() const override { return true; }
  // FinishRetraction frees the arm cells and LeaveBoard the pivot.
  bool IsFreeable() const override { return false; }
  bool Covers(Vec2Int location) const override;
  bool IsInExtraBoardCells(const BoardCell& cell) const;

  void Initialize(Shared<::ItemMeta> itemMeta, BoardCell& boardCell, bool isOnLevelStart, int customHealth) override;
  void ResetItem() override;
  void OnTakeDamage(const ItemDamageParams& itemDamageParams) override;
  std::vector<Engine::Renderer*> GetRenderersForTutorial() const override;

  void InitializeForPool() override;
  void OnFrame() override;

 protected:
  // Tells RecoverFromMissedHit to keep its hands off while a retraction is under way.
  bool IsReactingToHit() const override { return _runningRetractions > 0; }

 private:
  static constexpr Vec3 _horizontalSpineControllerPos{-0.01381f, -0.03016f, 0};
  static constexpr Vec3 _verticalSpineControllerPos{-0.0014f, 0.02004f, 0};
  static constexpr Vec3 _retractableEulerAngles{0, 0, 270};

  // Rules.
  static BoardCells GetExtraCells(const BoardCell& mainCell, const RoadBlockObstacleExtra& extra);
  void UpdateSize();
  void FinishRetraction(const ItemDamageParams& itemDamageParams);
  void LeaveBoard(const ItemDamageParams& itemDamageParams);

  // The arm and the skeleton (RoadBlockArm.cpp).
  bool IsHorizontal() const;
  Vec3 GetDirectionMultiplier() const;
  SpinePlayAnimationType GetHitAnimation() const;
  void InitRetractables();
  void Orient();
  Engine::Tween StartRetraction();
  void KeepArmInFront();
  void BreakOffEnd();
  void PlayRetractAnimation();
  void CreatePool();
  void AddNewRetractableToPool();
  Retractable& GetRetractableFromPool();
  void ReturnRetractableToPool(Retractable& part);

  // Its length is cut to the free cells once and then stays, because retractions are measured from
  // the full arm.
  RoadBlockObstacleExtra _roadBlockExtra;
  BoardCells _extraBoardCells;  // still covered beyond the pivot, nearest first
  // The retraction of the latest hit; an earlier one is completed before it is replaced.
  Engine::Tween _retractSequence;
  // Can briefly be 2, while a new hit completes the previous retraction.
  int _runningRetractions = 0;
  // Middle parts that wait for use; retractableTop never enters.
  std::vector<Ref<Retractable>> _retractablePool;
  std::vector<Ref<Retractable>> _inUsedRetractables;  // nearest first, the end part last

  bool _shouldPlayRetractAnim = false;
  float _retractableAnimDurationTimer = 0, _retractableSpriteChangeDuration = 0, _retractSpriteChangeTimer = 0;
  // The current frame in both shimmer lists.
  std::size_t _retractableSpriteIndex = 0;

  BOOST_DESCRIBE_CLASS(RoadBlockObstacle, (Obstacle),
                       (retractableTop, retractableTemplate, retractableParent, spineController, fxDelay,
                        retractableAnimationSprites, retractableTopAnimationSprites),
                       (), ())
};
