#pragma once
#include "board/grid/BoardCell.h"

struct PaintBucketPieceMeta;

struct PaintBucketTargetAnimParams {
  float animationDelayPerPiece = 1;
  Vec2Int paintBucketPos;
  Ref<BoardCell> paintBucketBoardCell;
  int currentTurnId = -1;
};

// Chooses what a paint bucket paints, and throws the paint.
class PaintBucketUtils {
 public:
  static PieceType GetPieceTypeFromPaintBucketPieceType(PieceType pieceType);
  static void TargetPiecesAndPlayAnimation(const PaintBucketTargetAnimParams& animParams,
                                           const PaintBucketPieceMeta& paintBucketPieceMeta);
  static void CheckBoardRegionsForPaintBucket(BoardCells& result, const PaintBucketPieceMeta& paintBucketPieceMeta);
  static void GetDifferentTypeLinkableBoardCellsWithinPoints(BoardCells& result, PieceType pieceType, Vec2Int start,
                                                             Vec2Int size, int amount);
  static bool DoesHaveLinkableNeighborsWhenPainted(const BoardCell& boardCell, PieceType pieceType);
  static bool DoesHaveImmediateLinkableNeighbor(const BoardCell& boardCell);
  static BoardCell* GetRandomBasicPieceBoardCellForPaintBucket(const BoardCells& chosen, PieceType pieceType);
  static void FirePaintBucketParticleToTarget(PieceType pieceType, Vec3 startPosition, Vec3 endPosition,
                                              const Action<float>& onComplete);

 private:
  static inline std::vector<std::vector<int>> _checkedMatrix;  // -1 not looked at, 0 no, 1 yes
  static inline bool _isSoundTimeElapsed = true;
};
