#pragma once
#include <vector>

#include "foundation/Names.h"
#include "foundation/enums/ItemTypes.h"
#include "foundation/records/SerializedDictionary.h"

// The relative probability of a piece being spawned.
struct PieceWeight {
  int pieceId = 0;
  int weight = 0;
  bool willZero = false;  // stops spawning once the missions have enough of it
};

// The spawn rules of one column.
struct ColumnRule {
  bool useDefault = true;  // uses the level's default weights
  bool useDefaultLoseStreakManipulation = true;
  std::vector<PieceWeight> pieceWeights;
  std::vector<PieceWeight> loseStreakPieceWeights;
};

struct IntValues {
  std::vector<int> values;
};
// The colours that a random group may not take.
using ExcludedRandomPiecesJsonDictionary = SerializedDictionary<int, IntValues>;

// A scripted piece with its health.
struct SpawnedPiece {
  int Id = 0;
  int Health = 0;
};

// The fixed location of a booster or gift.
struct PieceTypeLocationMeta {
  PieceType pt = {};
  Vec2Int lc;

  BOOST_DESCRIBE_CLASS(PieceTypeLocationMeta, (), (pt, lc), (), ())
};
