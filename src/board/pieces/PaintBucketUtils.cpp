/*
 * Picks the pieces that a broken bucket repaints and carries the paint to them. Windows of the
 * paint area are tried in random order for cells that would form a linkable group in the new
 * colour, and random paintable cells make up any shortfall. The chosen cells are occupied for the
 * turn, then a particle flies to each one, and on arrival the piece changes colour. As each change
 * completes its cell is freed, and a shared counter lets the last one shift the board. A static
 * flag thins out the splash sounds across all buckets.
 */
#include "board/pieces/PaintBucketUtils.h"

#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardLooks.h"
#include "board/items/PieceMeta.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"
#include "engine/base/Random.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/ParticleConstants.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/utils/Lists.h"
#include "guidance/audio/AudioManager.h"

using Game::Common::Utils::DelayedCall;

namespace {

constexpr float SplashSoundInterval = 0.05f;
constexpr float PaintParticleLifetime = 1.5f;

// The order of the checks matters: the piece is read only once the cell is known to hold one.
bool ShowsBasicPiece(const BoardCell& cell) {
  return cell.IsActive() && !cell.HasAnyHidingShield() && cell.IsPiece() && cell.Piece()->IsBasic;
}

bool ShowsColor(const BoardCell& cell, PieceType color) {
  return ShowsBasicPiece(cell) && cell.Piece()->GetPieceType() == color;
}

// Unlike ShowsBasicPiece this also accepts coins, but the piece must be at rest and of another
// colour, so no paint is spent on a piece that already matches.
bool CanBePainted(const BoardCell& cell, PieceType color) {
  const Piece* piece = cell.Piece();
  return piece && piece->IsBasicOrCoin() && piece->PieceState == PieceState::Stationary &&
         piece->GetPieceType() != color && !cell.HasAnyHidingShield();
}

// All positions of a grid, in a random order.
std::vector<Vec2Int> ShuffledPositions(Vec2Int size) {
  // A size of zero or less in either direction gives an empty list.
  std::vector<Vec2Int> positions;
  for (int y = 0; y < size.y; ++y)
    for (int x = 0; x < size.x; ++x) positions.emplace_back(x, y);
  Game::Common::Shuffle(positions);
  return positions;
}

}  // namespace

PieceType PaintBucketUtils::GetPieceTypeFromPaintBucketPieceType(PieceType bucketType) {
  switch (bucketType) {
    case PieceType::PaintBucketRed: return PieceType::Red;
    case PieceType::PaintBucketGreen: return PieceType::Green;
    case PieceType::PaintBucketBlue: return PieceType::Blue;
    case PieceType::PaintBucketPurple: return PieceType::Purple;
    case PieceType::PaintBucketYellow: return PieceType::Yellow;
    default: return PieceType::None;
  }
}

void PaintBucketUtils::TargetPiecesAndPlayAnimation(const PaintBucketTargetAnimParams& params,
                                                    const Shared<PaintBucketPieceMeta>& meta) {
  const PieceType color = GetPieceTypeFromPaintBucketPieceType(meta->pieceType);
  BoardCells targets = CheckBoardRegionsForPaintBucket(*meta);
  // Fillers need not form a group. With a paintAmount of 5 and 3 cells from the best window, two
  // random ones are added; the loop ends early when no paintable cell is left.
  while (std::ssize(targets) < meta->paintAmount) {
    BoardCell* filler = GetRandomBasicPieceBoardCellForPaintBucket(targets, color);
    if (!filler) break;
    targets.emplace_back(filler);
  }

  const Vec3 start = BoardUtils::GetWorldPositionFromLocation(params.paintBucketPos);
  // The callbacks are copied, so the count lives on the heap where all copies share it.
  const auto remaining = std::make_shared<std::size_t>(targets.size());
  // Lets the first splash of this bucket sound even if another bucket played one just before.
  _isSoundTimeElapsed = true;
  for (const auto& target : targets) {
    BoardCell* cell = target.Get();
    // Reserved now, because the paint lands only after a flight and the piece must still be there.
    // Each call here is matched by the FreeBoardCellForTurn in onPainted, with the same turn.
    cell->OccupyBoardCell(params.currentTurnId);
    cell->Piece()->TakeActionBeforePieceChangeForPaintBucket();
    const auto onPainted = [cell, meta, remaining, turnId = params.currentTurnId] {
      PlaySplashSound(*meta);
      cell->FreeBoardCellForTurn(turnId);
      // The cell is freed before the shift, so the last target can take part in it. With 3 targets
      // the count goes 2, 1, 0, and only the third completion shifts.
      if (--*remaining == 0) BoardManager::Instance()->Shift();
    };
    const auto paint = [cell, color, onPainted] {
      cell->Piece()->ChangeToBasicPieceTypeForPaintBucket(color, {cell, onPainted});
    };
    const auto fire = [cell, start, paint, bucketType = meta->pieceType] {
      FirePaintBucketParticleToTarget(bucketType, start, BoardUtils::GetWorldPositionFromLocation(cell->Location()),
                                      {cell, paint});
    };
    DelayedCall(0, {cell, fire}, LevelManager::LevelUniqueId, false);
  }
}

void PaintBucketUtils::PlaySplashSound(const PaintBucketPieceMeta& meta) {
  // Reads and clears the flag in one step. With splashes at 0, 0.02 and 0.06 seconds, the first
  // and third sound and the second is dropped.
  if (!std::exchange(_isSoundTimeElapsed, false)) return;
  AudioManager::Play(meta.splashAudioData);
  DelayedCall(SplashSoundInterval, [] { _isSoundTimeElapsed = true; });
}

BoardCells PaintBucketUtils::CheckBoardRegionsForPaintBucket(const PaintBucketPieceMeta& meta) {
  const Vec2Int boardSize = LevelManager::Instance()->CurrentLevel()->boardSize;
  const PieceType color = GetPieceTypeFromPaintBucketPieceType(meta.pieceType);
  // Windows overlap, so a cell's verdict is kept for the whole search. That holds because the
  // colour is fixed and nothing is painted until the search is over. The first index is x, the
  // second y.
  CheckedMatrix checkedMatrix(boardSize.x, CheckedMatrix::value_type(boardSize.y));
  BoardCells best;
  // Adding 1 counts the last corner that still fits: a 9x9 board with a 3x3 area has 7x7 corners,
  // from 0 to 6. An area larger than the board gives no windows, and the caller then relies on
  // fillers alone.
  for (const Vec2Int corner : ShuffledPositions(boardSize - meta.paintArea + Vec2Int(1, 1))) {
    BoardCells found =
        GetDifferentTypeLinkableBoardCellsWithinPoints(color, corner, meta.paintArea, meta.paintAmount, checkedMatrix);
    // A tie keeps the earlier window, which is already a random one thanks to the shuffle.
    if (found.size() > best.size()) best = std::move(found);
    if (std::ssize(best) >= meta.paintAmount) break;
  }
  return best;
}

BoardCells PaintBucketUtils::GetDifferentTypeLinkableBoardCellsWithinPoints(PieceType color, Vec2Int corner,
                                                                            Vec2Int size, int amount,
                                                                            CheckedMatrix& checkedMatrix) {
  BoardCells found;
  for (const Vec2Int offset : ShuffledPositions(size)) {
    // Stops at the requested amount, so a rich window yields a random part of its good cells.
    if (std::ssize(found) >= amount) break;
    const Vec2Int location = corner + offset;
    BoardCell* cell = BoardUtils::TryGetBoardCellFromLocation(location);
    if (!cell || !ShowsBasicPiece(*cell) || !CanBePainted(*cell, color)) continue;
    std::optional<bool>& isGood = checkedMatrix[location.x][location.y];
    // Judged only after the checks above, so the cell has another colour than the paint, as the
    // neighbour count relies on.
    if (!isGood) isGood = DoesHaveLinkableNeighborsWhenPainted(*cell, color);
    if (*isGood) found.emplace_back(cell);
  }
  return found;
}

bool PaintBucketUtils::DoesHaveLinkableNeighborsWhenPainted(const BoardCell& boardCell, PieceType color) {
  int count = 0;
  // Either two neighbours have the colour, or one has it and touches a further piece of that
  // colour; with the painted cell both make three. The cell cannot be mistaken for that further
  // piece, since it still shows its old colour.
  for (const auto& neighbour : BoardUtils::GetNeighbours(boardCell))
    if (ShowsColor(*neighbour, color) && (++count == 2 || DoesHaveImmediateLinkableNeighbor(*neighbour))) return true;
  return false;
}

bool PaintBucketUtils::DoesHaveImmediateLinkableNeighbor(const BoardCell& boardCell) {
  const PieceType color = boardCell.Piece()->GetPieceType();
  return std::ranges::any_of(BoardUtils::GetNeighbours(boardCell),
                             [color](const Ref<BoardCell>& neighbour) { return ShowsColor(*neighbour, color); });
}

BoardCell* PaintBucketUtils::GetRandomBasicPieceBoardCellForPaintBucket(const BoardCells& chosen, PieceType color) {
  BoardCells candidates;
  // Cells already chosen are left out, so the same cell is not occupied and counted twice.
  for (const auto& cell : BoardUtils::AllBoardCells)
    if (CanBePainted(*cell, color) && !Game::Common::Contains(chosen, cell)) candidates.push_back(cell);
  return candidates.empty() ? nullptr
                            : candidates[Engine::Random().Range(0, static_cast<int>(candidates.size()))].Get();
}

void PaintBucketUtils::FirePaintBucketParticleToTarget(PieceType bucketType, Vec3 start, Vec3 end,
                                                       const Action<float>& onComplete) {
  const ParticleConstants& constants = ConstantsManager::ParticleConstants();
  const Vec2 from(start.x, start.y + 1);
  // Uses the straight distance, not the length of the arc: 6 units at a speed of 12 take 0.5
  // seconds.
  const float duration = Engine::Distance(from, Vec2(end)) / constants.pbParticleMoveSpeed;
  const PoolManager::Particle particle = PoolManager::GetPaintBucketParticle(bucketType);
  particle->GetTransform().SetPosition(start);
  auto* blob = particle->Get<Engine::ParticleSystem>();
  blob->StopAndClear();
  // A very near target would give a lifetime close to zero, so the blob gets at least 0.1 seconds.
  // The flight itself keeps its real duration.
  blob->startLifetime = blob->duration = std::max(duration, 0.1f);
  blob->Play();

  // The level id is taken at the throw and compared on landing, so paint thrown in one level
  // cannot recolour a cell in the next.
  const auto arrive = [blob, onComplete, duration, levelId = LevelManager::LevelUniqueId] {
    blob->StopAndClear(false);
    if (levelId == LevelManager::LevelUniqueId && !BoardManager::Instance()->IsSkipActionTaken) onComplete(duration);
  };
  // The sign makes throws to the left and to the right both bulge upwards.
  const float bulge = from.x < end.x ? -constants.pbParticleArcOffset : constants.pbParticleArcOffset;
  // After landing, the particle is held until 1.5 seconds have passed since the throw, and only
  // then pooled. A flight of 0.4 seconds waits another 1.1; one of 2 seconds does not wait.
  Engine::Tweens::NewSequence()
      .Append(Engine::Tweens::Path(particle,
                                   BoardUtils::GetArcPoints(from, end, bulge, constants.pbParticleArcResolution),
                                   duration, Engine::PathShape::Straight, 10, Engine::PathFacing::Along)
                  .SetEase(constants.pbParticleAnimationCurve))
      .AppendCall(particle.Get(), arrive)
      .AppendInterval(std::max(PaintParticleLifetime - duration, 0.0f))
      .SetId(LevelManager::LevelUniqueId)
      .OnComplete(particle.Get(), [particle] { PoolManager::ReturnParticleToPool(particle); });
}
