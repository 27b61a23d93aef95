#pragma once
#include <optional>

#include "board/pool/APoolable.h"
#include "board/specials/propeller/PropellerCargo.h"
#include "board/specials/propeller/PropellerUtils.h"
#include "foundation/enums/GameTypes.h"

enum class ProjectileInitialStartDirection { Auto, Up, Right, Left };

// A propeller projectile in flight. It climbs, homes in on a target that it keeps reserved, and chooses again when that
// target is lost. The landing damage is up to whoever fired it.
class PropellerProjectileController : public APoolable {
 public:
  Ref<Object> rocketSecond;  // the visual that flies
  Ref<Engine::SpriteRenderer> secondRocketSpriteRenderer;
  Ref<PropellerCargo> cargo;
  Engine::Sprite defaultProjectileSprite, tripleEventProjectileSprite;

  // The callback gets the cell that was reached; then the projectile returns to its pool.
  void Fire(Vec3 startPosition, PropellerAnimationType type, bool isConvertedFromColorBlaster,
            ProjectileInitialStartDirection direction, const Action<Ref<BoardCell>>& completeAction);

  // Moves all projectiles in the order of their launch. Frame hooks would follow the order of the pooled objects, which
  // depends on earlier levels, and the projectiles' random draws with it.
  static void MoveAll();
  void OnSentBackToPool() override;

 private:
  enum class ProjectileMoveStepType { GoingOutFromStart, ComingBackToStart, GoingToTarget };

  static constexpr int MaxTargetingCount = 4;
  static constexpr float ProjectileMovementMaxDuration = 7;

  void FindNewTargetForPropellerAndStartGoing(bool isFirstTime);
  void Move();
  std::optional<PropellerTargetingInfo> ChooseTarget();  // empty when the best target is too poor
  void SetTarget(BoardCell& boardCell, bool shouldTargetPiece);
  void ReleaseTarget();
  void MakeReTargeting();
  void HandlePieceStateChanged(const Ref<Piece>& piece);
  void OnBoardCellsCellIsMadeNull(const Ref<BoardCell>& boardCell);

  // Circling over the corners of the board while there is no target.
  void StartDeterminationRotation(bool useFixedRotationDuration);
  void ArrangeNewDeterminationPos();
  Vec2 GetInDeterminationPosition() const;
  void CheckDeterminationRotationForPossibleNewTarget();

  Piece* LiveTargetPiece() const;
  void UpdateMoveStep(Vec2 destination);
  Vec2 ChooseAimPoint(Vec2 destination);
  void Arrive(Vec2 destination);

  float _forwardSpeedOriginal = 13;  // world units a second

  bool _isActive = false;
  PropellerAnimationType _propellerAnimationType = {};
  bool _isConvertedFromColorBlaster = false;
  ProjectileEffectType _projectileEffectType = {};  // the shape that it reserves
  Action<Ref<BoardCell>> _completeAction;
  int _cloudParticleId = -1;

  ProjectileMoveStepType _projectileMoveStepType = {};
  Vec2 _startPosition, _climbPosition, _targetPosition;
  float _rotationAngleTimer = 0, _rotationAngleTimerMultiplier = 0;  // the turns get sharper as the timer grows
  float _projectileFlyTime = 0;                                      // since the target was chosen

  Ref<BoardCell> _targetBoardCell;  // reserved while it is set
  Ref<Piece> _targetPiece;
  int _reTargetingCount = 0, _findTargetCount = 0;
  bool _isInDeterminationRotation = false;
  Direction _determinationTargetDirection = {};

  BOOST_DESCRIBE_CLASS(PropellerProjectileController, (APoolable),
                       (rocketSecond, secondRocketSpriteRenderer, cargo, defaultProjectileSprite,
                        tripleEventProjectileSprite),
                       (), (_forwardSpeedOriginal))
};
