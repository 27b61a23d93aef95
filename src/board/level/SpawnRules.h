#pragma once
#include <vector>

#include "foundation/Names.h"
#include "foundation/enums/ItemTypes.h"
#include "foundation/records/SerializedDictionary.h"

// How often a piece is drawn, compared with the others.
struct PieceWeight {
  int pieceId = 0;
  int weight = 0;
  bool willZero = false;  // never again once the missions have all they need of it
};

// What falls into one column.
struct ColumnRule {
  bool useDefault = true;  // as the level says for all columns
  bool useDefaultLoseStreakManipulation = true;
  std::vector<PieceWeight> pieceWeights;
  std::vector<PieceWeight> loseStreakPieceWeights;
};

struct IntValues {
  std::vector<int> values;
};
// The colours that a random group may not take.
using ExcludedRandomPiecesJsonDictionary = SerializedDictionary<int, IntValues>;

// A piece with its health, as columns are told to spawn it.
struct SpawnedPiece {
  int Id = 0;
  int Health = 0;
};

// A booster or gift that has a place of its own.
struct PieceTypeLocationMeta {
  PieceType pt = {};
  Vec2Int lc;

  BOOST_DESCRIBE_CLASS(PieceTypeLocationMeta, (), (pt, lc), (), ())
};
