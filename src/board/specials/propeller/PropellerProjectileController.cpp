/*
 * Flies pooled projectiles from launch to landing. Fire prepares the object and starts the first
 * search; from then on MoveAll steps the shared list of flying projectiles, while board signals
 * trigger a new choice when a target is lost. A projectile is either circling, with a delayed call
 * pending that will search again, or heading for its target until Arrive hands the reached cell to
 * the callback and returns the object to the pool. SetTarget and ReleaseTarget flag and unflag the
 * target cell and have to stay paired.
 */
#include "board/specials/propeller/PropellerProjectileController.h"

#include "board/effects/particles/ParticleManager.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardSearches.h"
#include "board/pieces/Piece.h"
#include "board/pool/PoolManager.h"
#include "board/replay/ErrorReport.h"
#include "board/specials/SpecialsUtils.h"
#include "board/specials/propeller/PropellerAnimationType.h"
#include "board/specials/propeller/Steering.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "foundation/enums/AudioEnum.h"
#include "foundation/signals/BoardSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/audio/AudioSettings.h"

ENGINE_COMPONENT(PropellerProjectileController);

using namespace SpecialsUtils;

namespace {

// World units, for a board of 8 by 11 cells.
constexpr float ClimbHeight = 2.5f, ClimbSideways = 2;
constexpr float LeftEdgeX = 2, RightEdgeX = 6, EdgeTilt = 15;
constexpr Vec2 FarCorner{7, 10};
constexpr float QuadrantSplit = 4;
constexpr float SharpTurnDistance = 1.5f, ArrivalDistance = 0.5f;
constexpr Vec3 TrailOffset{0, -0.8f, 0};

constexpr float SlowTurnRate = 0.2f, FastTurnRate = 0.5f;
// While mission items remain, a target with no more than this score is refused so many times.
constexpr int PoorTargetScore = 5, PoorTargetRefusals = 3;

// Fire appends and OnSentBackToPool erases, which keeps the list in launch order.
std::vector<Ref<PropellerProjectileController>> flyingProjectiles;

}  // namespace

void PropellerProjectileController::Fire(Vec3 startPosition, PropellerAnimationType type,
                                         bool isConvertedFromColorBlaster, ProjectileInitialStartDirection direction,
                                         const Action<Ref<BoardCell>>& completeAction) {
  using enum ProjectileInitialStartDirection;
  Signals::Get<PieceStateChanged>().AddListener(this, &PropellerProjectileController::HandlePieceStateChanged);
  Signals::Get<BoardCellsCellIsMadeNull>().AddListener(this,
                                                       &PropellerProjectileController::OnBoardCellsCellIsMadeNull);
  _isActive = true;
  flyingProjectiles.emplace_back(this);
  _propellerAnimationType = type;
  _isConvertedFromColorBlaster = isConvertedFromColorBlaster;
  _projectileEffectType = PropellerUtils::GetProjectileEffectType(type, isConvertedFromColorBlaster, true);
  _completeAction = completeAction;
  // A pooled object still holds the values of its last flight, so the counters, timers and step
  // are set here; the defaults in the class apply only once.
  _reTargetingCount = _findTargetCount = 0;
  _rotationAngleTimer = 0;
  _rotationAngleTimerMultiplier = SlowTurnRate;
  _isInDeterminationRotation = false;
  _projectileMoveStepType = ProjectileMoveStepType::GoingOutFromStart;

  float side = direction == Left ? -1 : direction == Right ? 1 : 0;
  // Near the side edges an automatic launch leans into the board: x = 1 gives side 1, x = 7 gives
  // -1, and anything from 2 to 6 climbs straight.
  if (direction == Auto) side = startPosition.x < LeftEdgeX ? 1 : startPosition.x > RightEdgeX ? -1 : 0;
  // Move measures against _targetPosition even before there is a target, so it must not keep the
  // point of an earlier flight.
  _startPosition = _targetPosition = startPosition;
  // From (1, 3) with side 1 the climb aims at (3, 5.5).
  _climbPosition = _startPosition + Vec2(side * ClimbSideways, ClimbHeight);

  Transform& rocket = rocketSecond->GetTransform();
  rocket.SetPosition(startPosition);
  rocket.SetAngle(direction == Auto ? -side * EdgeTilt : 0);
  secondRocketSpriteRenderer->sprite = IsTriplePlaneLevel() ? tripleEventProjectileSprite : defaultProjectileSprite;
  cargo->Show(type);
  if (const auto trail = ParticleManager::GetBlueRocketParticle()) _cloudParticleId = trail->Play(&rocket, TrailOffset);

  FindNewTargetForPropellerAndStartGoing(true);
  if (isConvertedFromColorBlaster)
    AudioManager::PlayOnUniqueSource(Game::Audio::AudioEnum::PropellerSimpleRocket,
                                     UniqueAudioSourceType::PropellerSimpleRocket);
  else
    AudioManager::Play(Game::Audio::AudioEnum::PropellerSimpleRocket);
}

void PropellerProjectileController::FindNewTargetForPropellerAndStartGoing(bool isFirstTime) {
  if (!_isActive) return;
  _projectileFlyTime = 0;
  // The old cell is given up before the search, so SetTarget cannot overwrite a cell that is still
  // flagged.
  ReleaseTarget();
  // A converted projectile first circles for a random 1 to 2 seconds, which spreads out the
  // searches of those fired together.
  if (_isConvertedFromColorBlaster && isFirstTime) return StartDeterminationRotation(false);

  const std::optional<PropellerTargetingInfo> target = ChooseTarget();
  ErrorReport::AddPropellerTargetRefusal(!target);
  ErrorReport::EndChoice();
  if (!target) {
    Log::Info("Propeller Going to Determination rotation since There are active mission objects !");
    return StartDeterminationRotation(true);
  }
  SetTarget(*target->TargetedBoardCell, target->ShouldTargetPiece);
  ErrorReport::AddPropellerTargetBoardCell(_targetBoardCell->Location().x, _targetBoardCell->Location().y,
                                           target->ShouldTargetPiece);
}

// A report holds only the targets that were accepted, so a replay refuses one only where the recording did.
std::optional<PropellerTargetingInfo> PropellerProjectileController::ChooseTarget() {
  if (ErrorReport::TakePropellerTargetRefusal()) return std::nullopt;
  const PropellerTargetingInfo target =
      PropellerUtils::GetBestBoardCellToExplodeForPropeller(_propellerAnimationType, _isConvertedFromColorBlaster);
  // The increment has to stay first, or the short circuit would skip the count. With a best score
  // of 5, searches one to three can be refused and the fourth is accepted; a score of 6 is
  // accepted at once. Accepted searches count too, so a projectile that loses its targets also
  // uses up its refusals.
  const bool isRefused = ++_findTargetCount <= PoorTargetRefusals && target.TotalPriorityValue <= PoorTargetScore &&
                         !ErrorReport::IsActiveTest && PropellerUtils::IsThereAnyMissionObjectOnBoard();
  return isRefused ? std::nullopt : std::optional(target);
}

void PropellerProjectileController::SetTarget(BoardCell& boardCell, bool shouldTargetPiece) {
  _targetBoardCell = boardCell;
  // With a piece set, Move follows it wherever it goes; without one the flight ends at the fixed
  // position of the cell.
  _targetPiece = shouldTargetPiece ? boardCell.Piece() : nullptr;
  _targetPosition = PositionOf(boardCell);
  boardCell.SetTargetedFromPropeller(true, _projectileEffectType);
}

void PropellerProjectileController::ReleaseTarget() {
  // The effect type must be the one used for flagging, which holds because Fire sets it once for
  // the whole flight.
  if (_targetBoardCell) _targetBoardCell->SetTargetedFromPropeller(false, _projectileEffectType);
  _targetBoardCell = nullptr;
  _targetPiece = nullptr;
}

void PropellerProjectileController::MakeReTargeting() {
  // The first four losses lead to another circle and search. The old cell stays flagged meanwhile,
  // until the search releases it.
  if (++_reTargetingCount <= MaxTargetingCount) return StartDeterminationRotation(true);
  ReleaseTarget();
  if (PropellerUtils::IsThereAnyMissionObjectOnBoard()) {
    Log::Info("Propeller Going to Determination rotation since There are active Mission Objects !");
    return StartDeterminationRotation(true);
  }
  // From the fifth loss on, with no mission objects left, a random cell is taken without circling.
  // The flight time is not restarted here, so the limit of 7 seconds keeps running from the last
  // search.
  BoardCell* cell = BoardUtils::GetRandomBasicOrCoinPieceBoardCell(false);
  if (!cell) return StartDeterminationRotation(true);
  SetTarget(*cell, false);
  Log::Info("TargetingCount : {0}, Random TargetBoardCell Location : {1}", _reTargetingCount,
            Format("({}, {})", cell->Location().x, cell->Location().y));
}

void PropellerProjectileController::HandlePieceStateChanged(const Ref<Piece>& piece) {
  // While circling, a lost target is ignored: a search is already scheduled, and reacting would
  // schedule a second one.
  if (!_isActive || _isInDeterminationRotation || !_targetBoardCell) return;
  // Besides the chosen piece, the one now in the target cell counts, which covers targets that are
  // cells rather than pieces.
  if (piece != _targetPiece && piece != _targetBoardCell->Piece()) return;
  const PieceState state = piece->PieceState;
  if (state == PieceState::InPool || state == PieceState::Exploding || state == PieceState::Merging ||
      state == PieceState::Linking)
    MakeReTargeting();
}

void PropellerProjectileController::OnBoardCellsCellIsMadeNull(const Ref<BoardCell>& boardCell) {
  // A projectile that follows a piece does not depend on the cell, so only cell targets react
  // here.
  if (_isActive && !_isInDeterminationRotation && boardCell == _targetBoardCell && !_targetPiece) MakeReTargeting();
}

void PropellerProjectileController::StartDeterminationRotation(bool useFixedRotationDuration) {
  _isInDeterminationRotation = true;
  ArrangeNewDeterminationPos();
  const float duration =
      useFixedRotationDuration ? Timings().propellerDeterminationRotationDuration : Engine::Random().Range(1.0f, 2.0f);
  CallLater(duration, this, [this] {
    // The flag is cleared before the search because a refused target starts the next circle and
    // sets it again; clearing it afterwards would wipe that out.
    _isInDeterminationRotation = false;
    FindNewTargetForPropellerAndStartGoing(false);
  });
}

// The corner comes from the rules' random source, because the path decides when the projectile lands.
void PropellerProjectileController::ArrangeNewDeterminationPos() {
  constexpr Direction corners[] = {Direction::LeftDown, Direction::LeftTop, Direction::RightDown, Direction::RightTop};
  // Restarting the timer makes the turn towards the new corner gentle again.
  _rotationAngleTimer = 0;
  _determinationTargetDirection = corners[Engine::Random().Range(0, 4)];
}

Vec2 PropellerProjectileController::GetInDeterminationPosition() const {
  const Vec2Int step = BoardUtils::StepOf(_determinationTargetDirection);
  // A step of (1, -1) gives (7, 0), and (-1, 1) gives (0, 10).
  return {step.x > 0 ? FarCorner.x : 0, step.y > 0 ? FarCorner.y : 0};
}

void PropellerProjectileController::CheckDeterminationRotationForPossibleNewTarget() {
  const Vec2 fromSplit = Vec2(rocketSecond->GetTransform().Position()) - Vec2(QuadrantSplit, QuadrantSplit);
  // Both products are positive once the projectile is in the quadrant of its corner, so it turns
  // away before reaching it. For a step of (1, 1), position (5, 6) gives (1, 2) and draws a new
  // corner, while (5, 3) gives (1, -1) and flies on. If the same corner is drawn again, the next
  // move draws once more.
  const Vec2 towardsCorner = fromSplit * Vec2(BoardUtils::StepOf(_determinationTargetDirection));
  if (towardsCorner.x > 0 && towardsCorner.y > 0) ArrangeNewDeterminationPos();
}

Piece* PropellerProjectileController::LiveTargetPiece() const {
  // Pieces are pooled, so a reference can still be set after its piece has left the board.
  return _targetPiece && !_targetPiece->IsInPool ? _targetPiece.Get() : nullptr;
}

void PropellerProjectileController::MoveAll() {
  std::erase(flyingProjectiles, nullptr);  // destroyed with their scene
  // The loop runs over a copy because a landing can change the list. Projectiles that finish
  // during the loop are skipped by the active check in Move, and new ones wait for the next call.
  for (const auto& projectile : std::vector(flyingProjectiles)) projectile->Move();
}

void PropellerProjectileController::Move() {
  if (!_isActive) return;
  Transform& rocket = rocketSecond->GetTransform();
  const float deltaTime = Time::Delta();
  const Vec2 destination = LiveTargetPiece() ? Vec2(LiveTargetPiece()->GetTransform().Position()) : _targetPosition;
  // Measured anew at each use, since the rocket moves between the two.
  const auto distance = [&] { return Engine::Distance(Vec2(rocket.Position()), destination); };

  UpdateMoveStep(destination);
  // Within 1.5 units of the destination the timer grows twice as fast, at 1.0 instead of 0.5 a
  // second on the way to a target, so the turn tightens and the rocket does not keep orbiting.
  _rotationAngleTimer += deltaTime * _rotationAngleTimerMultiplier * (distance() < SharpTurnDistance ? 2.0f : 1.0f);
  const Vec2 aimPoint = ChooseAimPoint(destination);
  _projectileFlyTime += deltaTime;
  SteerTowards(rocket, aimPoint, _rotationAngleTimer, deltaTime * _forwardSpeedOriginal);

  // A circling projectile cannot land, neither by distance nor by the time limit.
  if (_isInDeterminationRotation) return;
  // Distance counts only in the last step, so a climb that passes close to the target does not end
  // the flight.
  const bool hasReached =
      _projectileMoveStepType == ProjectileMoveStepType::GoingToTarget && distance() <= ArrivalDistance;
  if (hasReached || _projectileFlyTime > ProjectileMovementMaxDuration) Arrive(destination);
}

void PropellerProjectileController::UpdateMoveStep(Vec2 destination) {
  using enum ProjectileMoveStepType;
  const float y = rocketSecond->GetTransform().Position().y;
  if (_projectileMoveStepType == GoingOutFromStart && y > _climbPosition.y) {
    _rotationAngleTimerMultiplier = FastTurnRate;
    // After the climb, a target above the start is approached directly; one level with it or lower
    // makes the rocket dive towards the start first. Starting at y = 3, the climb ends above 5.5,
    // and a dive turns into the approach once y is below 5.5 again.
    _projectileMoveStepType = _startPosition.y < destination.y ? GoingToTarget : ComingBackToStart;
  } else if (_projectileMoveStepType == ComingBackToStart && y < _climbPosition.y) {
    _projectileMoveStepType = GoingToTarget;
  }
}

Vec2 PropellerProjectileController::ChooseAimPoint(Vec2 destination) {
  // Move has already advanced the timer, so this rate takes effect on the next move.
  _rotationAngleTimerMultiplier = _isInDeterminationRotation ? SlowTurnRate : FastTurnRate;
  if (_isInDeterminationRotation) {
    CheckDeterminationRotationForPossibleNewTarget();
    return GetInDeterminationPosition();
  }
  if (_projectileMoveStepType == ProjectileMoveStepType::GoingOutFromStart) return _climbPosition;
  return _projectileMoveStepType == ProjectileMoveStepType::ComingBackToStart ? _startPosition : destination;
}

void PropellerProjectileController::Arrive(Vec2 destination) {
  // Cleared first, so that piece signals raised by the landing damage do not make this projectile
  // look for another target.
  _isActive = false;
  const Piece* piece = LiveTargetPiece();
  // Read before ReleaseTarget, which clears both references. A piece that has moved is hit in the
  // cell where it is now.
  const Ref<BoardCell> reached = piece && piece->CurrentBoardCell ? piece->CurrentBoardCell : _targetBoardCell;
  ReleaseTarget();
  // TakeSpawnerGold is called only for spawner projectiles in this board state, so the order of
  // the conditions matters.
  if (Board().BoardState == BoardState::MissionCompletedPieceConversion &&
      (_propellerAnimationType != PropellerAnimationType::FromPropellerSpawner || Board().End.TakeSpawnerGold()))
    Signals::Get<SpecialPieceExplodedInMissionCompletedConversionState>().Dispatch(reached->Location().x,
                                                                                   PieceType::Propeller, destination);
  // The member is emptied before the call, so the callback cannot run a second time.
  std::exchange(_completeAction, {})(reached);
  PoolManager::ReturnToPool(*this);
}

void PropellerProjectileController::OnSentBackToPool() {
  _isActive = false;
  std::erase(flyingProjectiles, this);
  _completeAction = {};
  // After a landing this does nothing, as Arrive has already released the target; on any other way
  // back to the pool it unflags the cell.
  ReleaseTarget();
  // An id of -1 means that no trail was started.
  if (const auto trail = ParticleManager::GetBlueRocketParticle(); trail && _cloudParticleId != -1)
    trail->Stop(_cloudParticleId, false);
  _cloudParticleId = -1;
  Signals::Get<PieceStateChanged>().RemoveListener(this, &PropellerProjectileController::HandlePieceStateChanged);
  Signals::Get<BoardCellsCellIsMadeNull>().RemoveListener(this,
                                                          &PropellerProjectileController::OnBoardCellsCellIsMadeNull);
  CheckStabilizationNextFrame();
}
