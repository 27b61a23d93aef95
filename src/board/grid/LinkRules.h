#pragma once
#include <boost/container/static_vector.hpp>
#include <vector>

#include "board/grid/BoardCell.h"

namespace Game::SpecialPiece {
enum class SpecialComboPieceType : int;
}
enum class PropellerAnimationType;

// The special piece that a link makes, and the combos of special pieces.
namespace Game::Common::BoardUtils {

using Pieces = std::vector<Ref<Piece>>;

// A special piece that links make from this length on. RocketHorizontal stands for both rockets, and ColorBlasterBlue
// for every colour blaster.
struct LinkReward {
  int Length;
  PieceType Type;
};
using LinkRewards = boost::container::static_vector<LinkReward, 4>;

// What links make in the current level, the shortest first. Nothing else decides it: the result of a link, its preview,
// the hints and the tutorials all ask this function or those that follow.
LinkRewards GetLinkRewards();
int CountReachedLinkRewards(int length);                 // a longer link has passed the lengths of several
PieceType GetSpecialPieceTypeForLinkLength(int length);  // None when the link is too short
int GetMinimumSpecialPieceRequirement();                 // -1: links make nothing
// The shortest link that makes a special piece of this family; -1 when links do not make it.
int GetSpecialPieceTypeMinimumRequirementForLink(PieceType pieceType);

// Families of special pieces.
bool IsBasicPiece(int pieceId);
inline bool IsBasicPiece(PieceType pieceType) { return IsBasicPiece(static_cast<int>(pieceType)); }
bool IsItemIdColorBlaster(int itemId);
inline bool IsAnyColorBlasterPieceType(PieceType pieceType) {
  return IsItemIdColorBlaster(static_cast<int>(pieceType));
}
bool IsAnyRocketPieceType(PieceType pieceType);
bool IsSpecialPiece(int pieceId);
inline bool IsSpecialPiece(PieceType pieceType) { return IsSpecialPiece(static_cast<int>(pieceType)); }
PieceType GetColorBlastOfGivenPieceType(PieceType pieceType);
const std::vector<PieceType>& GetBasicPieceTypes();

// The piece that the link makes, or None when it is too short. An id other than -1 comes from a recorded game.
PieceType GetSpecialPieceTypeForCurrentLinkCount(int linkCount, const Piece& lastPiece, int pieceId,
                                                 const Pieces& pieces);
PieceType GetSpecialPieceTypeForCurrentLinkCount(const Pieces& pieces);

PieceType GetBestRocketType(Vec2Int location, const Pieces* pieces = nullptr);
void ResetRocketGenerations();
PieceType GetRandomRocketType();
PieceType GetRandomBasicPieceType();
PieceType GetColorBlasterTypeWithMaxPieceWeight();
PieceType GetColorBlasterTypeWithMaxPieceWeight(bool isIgnoringAlreadyExisted);

// Combos of two special pieces.
Game::SpecialPiece::SpecialComboPieceType GetSpecialPieceTypeFromTwoPieceType(PieceType first, PieceType second);
int GetPieceTypePriorityValue(PieceType pieceType);
PropellerAnimationType GetPropellerAnimationTypeFromSpecialComboType(Game::SpecialPiece::SpecialComboPieceType type);
int FindSpecialPieceCountInPieceList(const Pieces& pieces);

// The damage that a link does to its neighbours.
DamageType GetNearbyDamageTypeFromPieceType(PieceType pieceType);
PieceType GetNearbyPieceTypeFromDamageType(DamageType damageType);
bool NearbyDamageFromAll(const BoardCell& boardCell);

}  // namespace Game::Common::BoardUtils

namespace BoardUtils = Game::Common::BoardUtils;
