// Falling, teleporting and other movement of pieces.
#include "board/effects/skeletons/SpineController.h"
#include "board/grid/BoardCell.h"
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardSettings.h"
#include "board/items/ItemMeta.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/constants/SortingOrders.h"

using Engine::Ease;
namespace Tweens = Engine::Tweens;

namespace {

constexpr float HeadStart = 0.15f;  // seconds that a piece has already fallen when it comes into view
constexpr float StretchWhileFalling = 0.04f;
constexpr float ArrivedWithin = 0.05f;  // of its cell
constexpr float SnapWithin = 0.001f;
constexpr float GapBetweenPieces = 0.1f;

}  // namespace

// Prepares a fall that MoveUpdate then carries out frame by frame. The distance fallen is the
// speed constant times the time squared. A nonzero _moveTweenCurrentTime means the piece is
// already falling: start point and time are then kept, so a new target further down does not slow
// it.
void Piece::MoveToLocation(BoardCell& targetBoardCell, float delay) {
  const Vec3 position = GetTransform().LocalPosition();
  const auto startAfter = [&](float seconds) {
    _moveTweenCurrentTime = seconds;
    _moveTweenStartPos = position;
  };
  if (BoardSettings::UseZeroDelay) {
    delay = 0;
    // A piece more than two rows above the board height is treated as if it had been falling for a
    // while.
    if (position.y > static_cast<float>(LevelManager::Instance()->CurrentLevel()->boardSize.y + 2))
      startAfter(HeadStart);
  }
  if (CurrentBoardCell && CurrentBoardCell->GetNavigationPairId() != -1 && CurrentBoardCell->IsNavigationOutPoint())
    startAfter(_isTeleported ? HeadStart : 0);

  TargetBoardCell = targetBoardCell;
  UpdatePieceState(::PieceState::Moving);
  // This also clears _isActiveMoveUpdate, so the flag has to be set again at the end.
  KillMovingTweens();
  _refreshScaleTween.Kill();
  _onSetPositionSequence.Kill();

  if (_moveTweenCurrentTime == 0) _moveTweenStartPos = position;
  _moveStartPosY = _moveTweenStartPos.y;
  const float height = _moveStartPosY - BoardUtils::GetWorldPositionFromLocation(targetBoardCell.Location()).y;
  // The time counts from the original start of the fall: a height of 9 with a speed constant of 4
  // takes 1.5 s. A target that is not below gives 0, and the next active update lands the piece.
  _moveDuration = height > 0 ? std::sqrt(height / BoardSettings::PieceMoveSpeed) : 0;
  // Only a fall from rest waits; a piece in motion would visibly stop in the air.
  _moveDelay = _moveTweenCurrentTime == 0 ? delay : 0;
  _isActiveMoveUpdate = true;
}

bool Piece::MoveUpdate(float deltaTime) {
  if (!_isActiveMoveUpdate) return false;
  if (_moveDelay > 0) {
    _moveDelay -= deltaTime;
    if (_moveDelay > 0) return false;
    // The part of the frame left after the delay already counts as falling. With 0.01 s to wait
    // and a frame of 0.016 s, the piece falls for 0.006 s.
    deltaTime = -std::exchange(_moveDelay, 0.0f);
  }
  const float time = _moveTweenCurrentTime + deltaTime;
  _moveTweenCurrentTime = std::min(time, _moveDuration);

  const float fallen = _moveTweenCurrentTime * _moveTweenCurrentTime * BoardSettings::PieceMoveSpeed;
  const float height = _moveStartPosY - fallen;
  // The check uses the new height before it is applied, so the piece stops short of the one below.
  // Its time goes back to 0, so it loses its speed and sets off again from where it is.
  if (IsBehindFallingPiece(height)) {
    _isActiveMoveUpdate = false;
    _moveTweenCurrentTime = 0;
    MoveToLocation(*TargetBoardCell, 0);
    return false;
  }
  // Must come before the stretch, which divides by a duration that can be 0 here.
  if (time >= _moveDuration) {
    Land();
    return true;
  }
  const Vec3 position = GetTransform().LocalPosition();
  GetTransform().SetLocalPosition({position.x, height, position.z});
  // The stretch grows with the time: halfway through it is 0.02, giving a scale of 0.98 by 1.02.
  const float stretch = StretchWhileFalling * _moveTweenCurrentTime / _moveDuration;
  GetTransform().SetLocalScale({1 - stretch, 1 + stretch, 1});
  return false;
}

// Whether a moving piece below is so near that this one has to wait.
bool Piece::IsBehindFallingPiece(float newHeight) const {
  const Vec3 position = GetTransform().LocalPosition();
  // Looks one row beyond the one the piece would reach, but not below row 0. From row 5 with a new
  // height in row 3, rows 4 to 2 are searched, in each column the piece covers.
  const int lowest = std::max(BoardUtils::WorldPositionToBoardCellLocation({position.x, newHeight}).y - 1, 0);
  for (int x = Location.x; x < Location.x + ItemMeta->size.x; ++x)
    for (int y = Location.y - 1; y >= lowest; --y) {
      const BoardCell* cell = BoardUtils::TryGetBoardCellFromLocation({x, y}, true);
      const Piece* below = cell ? cell->Piece() : nullptr;
      // Resting and linked pieces do not hold this one up. Those in other states do, an exploding
      // one for example.
      if (!below || below->PieceState == ::PieceState::Stationary || below->PieceState == ::PieceState::Linking)
        continue;
      const float belowY = below->GetTransform().LocalPosition().y;
      // When this piece is only settling into its own cell, a piece below that has come within
      // 0.05 of its cell no longer counts. On the way to another cell it does.
      const bool isArriving = TargetBoardCell->Location() != Location ||
                              belowY - BoardUtils::GetWorldPositionFromLocation(below->Location).y > ArrivedWithin;
      // For a piece one cell high the reach is 1.1, so with the lower piece at height 4 this one
      // waits at 5.05 but not at 5.2.
      const float reach = static_cast<float>(below->ItemMeta->size.y) + GapBetweenPieces;
      if (isArriving && newHeight - belowY <= reach) return true;
    }
  return false;
}

void Piece::Land() {
  _isActiveMoveUpdate = false;
  // Without this the next MoveToLocation would take the piece for one still in motion and continue
  // from the old start point.
  _moveTweenCurrentTime = 0;
  const Vec3 cell = BoardUtils::GetWorldPositionFromLocation(TargetBoardCell->Location());
  const Vec3 rest(GetTransform().LocalPosition().x, cell.y, cell.z);
  GetTransform().SetLocalPosition(rest);
  // The piece is free before the bounce below has played, and a new fall simply ends the bounce.
  UpdatePieceState(::PieceState::Stationary);

  visualContainer->GetTransform().SetLocalPosition({});
  _refreshScaleTween.Kill();
  _onSetPositionSequence.Kill();
  Object& own = GetObject();
  // Dips by 0.1 while being squashed, comes back up and then regains its shape, 0.25 s in all.
  _onSetPositionSequence = Tweens::NewSequence()
                               .Append(Tweens::MoveLocalY(own, rest.y - 0.1f, 0.05f))
                               .Join(Tweens::Scale(own, _onSetPositionInitialScale, 0.05f))
                               .Append(Tweens::MoveLocalY(own, rest.y, 0.1f))
                               .Append(Tweens::Scale(own, 1, 0.1f).SetEase(Ease::InQuad));
}

void Piece::LeaveTarget() {
  if (TargetBoardCell) TargetBoardCell->SetTargetedCell(false, *this);
}

// Makes the next fall start from rest, and without a head start at a teleport exit.
void Piece::ResetMoveTweenTime() {
  _moveTweenCurrentTime = 0;
  _isTeleported = false;
}

// The fall time is left alone on purpose, as MoveToLocation calls this in mid-fall and needs it to
// keep the speed.
void Piece::KillMovingTweens() {
  _isActiveMoveUpdate = false;
  _refreshLocationTween.Kill();
}

void Piece::KillAllScaleSequences() {
  _refreshScaleTween.Kill();
  _onSetPositionSequence.Kill(true);  // the piece would stay below its cell
}

// Brings a stopped piece down to the cell it belongs to. At 0.001 or more above it, the piece
// glides at constant speed, 2 units at speed 4 in 0.5 s; closer than that it snaps. At or below
// the cell nothing moves, since RiseIntoBoardCell handles a low piece.
void Piece::RefreshLocationFromCurrentBoardCell(bool isCalledFromCancelShift) {
  if (!CurrentBoardCell) return;
  KillMovingTweens();
  KillAllScaleSequences();
  Transform& own = GetTransform();
  const Vec3 squash = own.LocalScale() - Vec3(1, 1, 1);
  if (Dot(squash, squash) >= 1e-10f) _refreshScaleTween = Tweens::Scale(GetObject(), 1, 0.1f).SetEase(Ease::InQuad);

  if (isCalledFromCancelShift) SetTargetBoardCellCurrentBoardCell();

  // This comes last because a teleport starts a new shift.
  const Vec3 rest = BoardUtils::GetWorldPositionFromLocation(CurrentBoardCell->Location());
  const float height = own.LocalPosition().y - rest.y;
  if (height >= SnapWithin) {
    const auto arrive = [this] {
      // The piece may have lost its cell during the glide.
      if (CurrentBoardCell) CurrentBoardCell->CheckForTeleportingOutPoint();
    };
    _refreshLocationTween = Tweens::MoveLocal(GetObject(), rest, height / BoardSettings::PieceMoveSpeed)
                                .SetEase(Ease::Linear)
                                .OnComplete(this, arrive);
  } else if (height > 0) {
    own.SetLocalPosition(rest);
    CurrentBoardCell->CheckForTeleportingOutPoint();
  }
}

// A piece that was stopped low in its cell waits there to fall on, but a teleport may fill the room below meanwhile.
void Piece::RiseIntoBoardCell() {
  if (!CurrentBoardCell) return;
  const float rest = BoardUtils::GetWorldPositionFromLocation(Location).y;
  const float depth = rest - GetTransform().LocalPosition().y;
  // A landing piece dips below its cell for a moment, and some cells hold their item lower by
  // design; neither may be lifted.
  const bool isMeantToBeLow = _onSetPositionSequence || CurrentBoardCell->BoardCellMeta->itemAdditionalPos.y < 0;
  if (depth < SnapWithin || isMeantToBeLow || _refreshLocationTween) return;
  _refreshLocationTween = Tweens::MoveLocalY(GetObject(), rest, 0.1f);
}

// A piece that already falls towards an exit from above has priority.
bool Piece::CanComeOutAt(const BoardCell& exitBoardCell) const {
  if (!exitBoardCell.HasRoomFor(ItemSize())) return false;
  const Vec2Int exit = exitBoardCell.Location(), end = exit + ItemSize();
  // The search starts in the row just above the space the piece would take. For an exit at row 4
  // and a piece of height 1 it goes up from row 5, and a falling piece with a target in row 4 or
  // below blocks the exit.
  for (int x = exit.x; x < end.x; ++x)
    for (int y = end.y; const BoardCell* above = BoardUtils::TryGetBoardCellFromLocation({x, y}, true); ++y)
      if (const Piece* piece = above->Piece();
          piece && piece->PieceState == ::PieceState::Moving && piece->TargetBoardCell->Location().y < end.y)
        return false;
  return true;
}

void Piece::TeleportToBoardCell(BoardCell& exitBoardCell) {
  if (!CanComeOutAt(exitBoardCell)) return;
  BoardGravity& gravity = BoardManager::Instance()->Gravity;
  // The old target has to be released before TargetBoardCell is overwritten, because that field is
  // what names it.
  LeaveTarget();  // an exit that becomes free also pulls falling pieces
  SetTargetBoardCellCurrentBoardCell();
  KillAllScaleSequences();
  // In this state CanMove() is false, so the shift that follows moves other pieces but leaves this
  // one at the entrance.
  UpdatePieceState(::PieceState::Teleporting);
  gravity.ShiftInPassing();
  // Another piece may be heading for the exit by now; this one then waits until the exit is free again.
  _isTeleported = CanComeOutAt(exitBoardCell) && PlaceToBoardCell(exitBoardCell);
  if (_isTeleported) {
    TargetBoardCell = exitBoardCell;
    GetTransform().SetLocalPosition(BoardUtils::GetWorldPositionFromLocation(exitBoardCell.Location()));
    GetTransform().SetLocalScale(1);  // a falling piece is stretched
  }
  // Has to precede the last shift, so that the piece can fall on from the exit, or from its old
  // cell if it had to stay.
  UpdatePieceState(::PieceState::Stationary);
  if (!_isTeleported) RefreshLocationFromCurrentBoardCell(false);
  gravity.ShiftInPassing();
}

void Piece::ResetScaleBeforeShuffle() {
  KillAllScaleSequences();
  StopLinkSequences();
  BeforeDamageSequence.Pause();
  GetTransform().SetLocalScale(1);
}

// The piece gives up its cell at the start and takes the new one only on arrival; in between,
// TargetBoardCell remembers where it goes.
void Piece::MoveToLocationForShuffling(BoardCell& targetBoardCell, float duration) {
  TargetBoardCell = targetBoardCell;
  ResetCurrentBoardCellForShifting();
  KillMovingTweens();
  ResetScaleBeforeShuffle();
  _moveTweenCurrentTime = 0;

  const Vec3 from = GetTransform().LocalPosition();
  const Vec3 to = BoardUtils::GetWorldPositionFromLocation(targetBoardCell.Location());
  // A short swing backwards before the move: from x = 2 to x = 5 the piece first goes to 1.7. Each
  // part takes half the duration.
  const Vec2 away = Engine::Normalized(Vec2(from - to)) * 0.3f;
  SetSortingOrder(ConstantsManager::SortingOrders().piecesOnShuffle);
  visualSpriteRenderer->maskMode = Engine::MaskMode::Ignore;
  const auto arrive = [this] {
    visualSpriteRenderer->maskMode = Engine::MaskMode::VisibleOutside;
    ResetSortingOrder();  // not the previous value: a link that just ended may have dimmed or raised it
    PlaceToBoardCell(*TargetBoardCell);
  };
  Tweens::NewSequence()
      .Append(Tweens::MoveLocal(GetObject(), Vec2(from) + away, duration / 2))
      .Append(Tweens::MoveLocal(GetObject(), to, duration / 2))
      .OnComplete(this, arrive)
      .SetId(LevelManager::LevelUniqueId);
}

// The piece stays in the state Merging afterwards, so whatever onComplete does has to settle its
// fate.
void Piece::MoveToMerge(Vec2Int targetLocation, const Action<>& onComplete) {
  const auto setMask = [this](Engine::MaskMode mode) {
    visualSpriteRenderer->maskMode = mode;
    if (SpineController) SpineController->SetMaskInteraction(mode);
  };
  setMask(Engine::MaskMode::Ignore);
  SetSortingOrder(ConstantsManager::SortingOrders().mergingNonPivotSpecialPiece);
  UpdatePieceState(::PieceState::Merging);
  KillAllScaleSequences();

  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  const Vec3 from = GetTransform().LocalPosition();
  const Vec3 to = BoardUtils::GetWorldPositionFromLocation(targetLocation);
  // Steps back first: going from x = 2 to x = 4 with a distance of 0.5, it draws back to 1.5.
  const Vec3 back = from - Engine::Normalized(to - from) * constants.mergePart1Distance;
  // Mask and sorting order are restored before onComplete. The meta is checked because the piece
  // may have lost it on the way.
  const auto arrive = [this, setMask] {
    if (ItemMeta) SetSortingOrder(ItemMeta->spriteSortingOrder);
    setMask(Engine::MaskMode::VisibleOutside);
  };
  Tweens::NewSequence()
      .Append(Tweens::MoveLocal(GetObject(), {back.x, back.y, 1}, constants.mergePart1Duration)
                  .SetEase(constants.mergePart1EaseType))
      .Append(Tweens::MoveLocal(GetObject(), to, constants.mergePart2Duration).SetEase(constants.mergePart2EaseType))
      .AppendCall(this, arrive)
      .OnComplete(onComplete)
      .SetId(LevelManager::LevelUniqueId);
}

// Only the sprite is pushed away from the linked piece. The position of the piece itself stays
// correct, so falling is not disturbed.
void Piece::MakeAoeMoveForPieceAroundPiece(const Piece& linkedPiece) {
  _aoeMoveTween.Kill();
  const Vec2 away = BoardUtils::GetRelativeDirection(linkedPiece.Location, Location);
  _aoeMoveTween = Tweens::MoveLocal(GetVisualSpriteTransform(), away * BoardSettings::AoeMoveDistanceMultiplier,
                                    BoardSettings::AoeMoveDuration);
}

void Piece::ReleaseAoeMove() {
  // The push may still be running; the sprite then returns from wherever it has got to.
  _aoeMoveTween.Kill();
  _aoeMoveTween = Tweens::MoveLocal(GetVisualSpriteTransform(), {}, BoardSettings::AoeMoveDuration);
}
