#pragma once
#include "board/grid/BoardCell.h"
#include "board/items/Shared.h"

struct PaintBucketPieceMeta;

// Where and in which turn a paint bucket broke.
struct PaintBucketTargetAnimParams {
  Vec2Int paintBucketPos;
  int currentTurnId = -1;
};

// Chooses the pieces that a paint bucket repaints and throws the paint at them.
class PaintBucketUtils {
 public:
  static PieceType GetPieceTypeFromPaintBucketPieceType(PieceType bucketType);  // None for any other piece

  // Reserves the targets for the turn, repaints them and shifts the board after the last one.
  static void TargetPiecesAndPlayAnimation(const PaintBucketTargetAnimParams& params,
                                           const Shared<PaintBucketPieceMeta>& meta);

  // The targets of the first window that has enough of them, or else those of the best window.
  static BoardCells CheckBoardRegionsForPaintBucket(const PaintBucketPieceMeta& meta);
  // Whether the cell would belong to a group of at least three pieces of the colour.
  static bool DoesHaveLinkableNeighborsWhenPainted(const BoardCell& boardCell, PieceType color);
  static bool DoesHaveImmediateLinkableNeighbor(const BoardCell& boardCell);
  static BoardCell* GetRandomBasicPieceBoardCellForPaintBucket(const BoardCells& chosen, PieceType color);

  // The completion receives the flight time. It is not called when the player has skipped the end of the level.
  static void FirePaintBucketParticleToTarget(PieceType bucketType, Vec3 start, Vec3 end,
                                              const Action<float>& onComplete);

 private:
  // Per cell of the board, whether it is a good target; empty until the cell has been judged.
  using CheckedMatrix = std::vector<std::vector<std::optional<bool>>>;

  static BoardCells GetDifferentTypeLinkableBoardCellsWithinPoints(PieceType color, Vec2Int corner, Vec2Int size,
                                                                   int amount, CheckedMatrix& checkedMatrix);
  static void PlaySplashSound(const PaintBucketPieceMeta& meta);

  static inline bool _isSoundTimeElapsed = true;
};
