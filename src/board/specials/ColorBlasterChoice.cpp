// Chooses the colour of a colour blaster and its target pieces.
#include "board/grid/BoardGeometry.h"
#include "board/grid/BoardScans.h"
#include "board/grid/LinkRules.h"
#include "board/items/PieceMeta.h"
#include "board/level/LevelManager.h"
#include "board/level/LevelMission.h"
#include "board/pieces/Piece.h"
#include "board/specials/ColorBlasterUtils.h"
#include "engine/base/Random.h"
#include "foundation/utils/Extensions.h"
#include "foundation/utils/Lists.h"

using Game::Common::Contains;

namespace {

// Keeps a piece that rests on the top cell, or is a little off it, from counting as above the
// board. With the top cell at 4.0, a piece at 4.04 is on the board and one at 4.06 is above it.
constexpr float AboveBoardMargin = 0.05f;

bool CanBeBlasted(const BoardCell& cell, int damageId) {
  return cell.Piece() && cell.Piece()->CurrentHealth >= 1 && !cell.HasAnyHidingShield() &&
         cell.CanTakeDamage(DamageType::SpecialPieceColorBlaster, damageId, true);
}

// Used for both counting and picking targets. A cell that a blaster has already targeted is left
// out, so it isn't chosen twice.
bool IsCandidate(const BoardCell& cell, PieceType type, int damageId) {
  return !cell.IsTargetedFromColorBlaster() && cell.Piece() && cell.Piece()->GetPieceType() == type &&
         CanBeBlasted(cell, damageId);
}

bool IsAboveBoard(const Piece& piece) {
  return piece.GetTransform().Position().y >
         BoardUtils::GetTopCellYPositionOnColumn(piece.Location.x) + AboveBoardMargin;
}

// The colours that damage this item when a piece next to it is destroyed.
std::vector<PieceType> GetColorsThatDamage(const BoardCell& cell) {
  // Without item data there is nothing to compare, and the empty list makes CountNeighbours skip
  // the cell.
  if (!cell.Cell->ItemMeta) return {};
  if (BoardUtils::NearbyDamageFromAll(cell)) return BoardUtils::GetBasicPieceTypes();
  // Tested in this order; the first match supplies the single colour that is returned.
  for (const DamageType type : {DamageType::NearbyBlue, DamageType::NearbyGreen, DamageType::NearbyPurple,
                                DamageType::NearbyRed, DamageType::NearbyYellow})
    if (LiesWithin(type, cell.Cell->ItemMeta->acceptableDamageType))
      return {BoardUtils::GetNearbyPieceTypeFromDamageType(type)};
  return {};
}

// Credits a colour with the damage that its pieces would do to the item beside them. The priority
// added is that of the item's cell, once for each fitting neighbour: an item of priority 3 with
// two red neighbours adds 6 to red.
void CountNeighbours(BoardCell& cell) {
  const std::vector<PieceType> colors = GetColorsThatDamage(cell);
  if (colors.empty()) return;
  for (const auto& neighbour : BoardUtils::GetNeighbors4D(cell)) {
    const Piece* piece = neighbour->Piece();
    if (neighbour->IsActive() && piece && piece->IsBasic && Contains(colors, piece->GetPieceType()) &&
        !neighbour->HasAnyHidingShield())
      ColorBlasterUtils::PieceValues[piece->GetPieceType()] += cell.GetPriorityValue();
  }
}

}  // namespace

// The damage id and the list matter just for the rainbow blaster, whose colour depends on the
// board; the other blasters have a fixed one.
PieceType ColorBlasterUtils::GetCorrespondingBasicPieceType(PieceType pieceType, int damageId,
                                                            std::vector<PieceType>& currentlyUsedPieceTypes) {
  switch (pieceType) {
    case PieceType::ColorBlasterGreen: return PieceType::Green;
    case PieceType::ColorBlasterYellow: return PieceType::Yellow;
    case PieceType::ColorBlasterBlue: return PieceType::Blue;
    case PieceType::ColorBlasterRed: return PieceType::Red;
    case PieceType::ColorBlasterPurple: return PieceType::Purple;
    case PieceType::ColorBlasterCoin: return PieceType::CoinPiece;
    case PieceType::RainbowBlaster: return FindMostValuablePiece(damageId, currentlyUsedPieceTypes);
    default: Log::Error("Invalid piece type"); return PieceType::None;
  }
}

// Scores each basic colour by its pieces, the items next to them and the missions that ask for it,
// then takes the highest score among the colours not yet in the list. The result is added to that
// list, so blasters that share it tend to get different colours.
PieceType ColorBlasterUtils::FindMostValuablePiece(int damageId, std::vector<PieceType>& currentlyUsedPieceTypes) {
  // Both tables outlive the call, so the scores of the previous choice have to be cleared.
  for (const PieceType type : BoardUtils::GetBasicPieceTypes()) PieceValues[type] = PieceMissionPriorities[type] = 0;
  for (const auto& cell : BoardUtils::AllBoardCells) {
    if (!cell->Cell) continue;
    const Piece* piece = cell->Piece();
    // A cell without a basic piece may hold an item that is damaged from beside it, so its
    // neighbours are scored instead.
    if (!piece || !piece->IsBasic) {
      CountNeighbours(*cell);
    } else if (piece->IsFree() && CanBeBlasted(*cell, damageId)) {
      PieceValues[piece->GetPieceType()] += cell->GetPriorityValue();
      // Assigned and not summed: it is a weight for the colour, which the missions below multiply.
      PieceMissionPriorities[piece->GetPieceType()] = piece->PieceMeta()->propellerPriorityPoint;
    }
  }
  for (const auto& mission : LevelManager::Instance()->CurrentLevel()->missions)
    if (mission->IsBasicPieceMission()) {
      // Has to come after the scan, which sets the weights. A mission with a count of 10 and a
      // weight of 2 adds 20; a colour with no piece that can be blasted keeps weight 0 and gains
      // nothing.
      const auto type = static_cast<PieceType>(mission->GetTargetIds().front());
      PieceValues[type] += mission->Count() * PieceMissionPriorities[type];
    }

  PieceType best = PieceType::None;
  int most = 0;
  for (const auto& [type, value] : PieceValues)
    if (value > most && !Contains(currentlyUsedPieceTypes, type)) {
      best = type;
      most = value;
    }
  // No unused colour has a score, so the most frequent one is tried, and after that a random one
  // that is already in use.
  if (best == PieceType::None) best = BoardUtils::GetMostOccurringPieceType(currentlyUsedPieceTypes);
  if (best == PieceType::None && !currentlyUsedPieceTypes.empty())
    best = currentlyUsedPieceTypes[static_cast<std::size_t>(
        Engine::Random().Range(0, static_cast<int>(currentlyUsedPieceTypes.size())))];
  currentlyUsedPieceTypes.push_back(best);
  return best;
}

int ColorBlasterUtils::GetAffectedBoardCellCount(PieceType pieceType, int damageId,
                                                 bool excludeAboveBoardPositionedPieces) {
  const auto& cells = BoardUtils::AllBoardCells;
  return static_cast<int>(std::count_if(cells.begin(), cells.end(), [&](const Ref<BoardCell>& cell) {
    // Unlike GetAffectedBoardCell, this asks for free pieces, and it can leave out those that have
    // not yet entered the board from above.
    return IsCandidate(*cell, pieceType, damageId) && cell->Piece()->IsFree() &&
           !(excludeAboveBoardPositionedPieces && IsAboveBoard(*cell->Piece()));
  }));
}

// Prefers pieces at rest and falls back to moving ones when there are none; pieces in other states
// are not chosen. Returns null when neither kind exists, which the caller has to expect.
BoardCell* ColorBlasterUtils::GetAffectedBoardCell(PieceType basicPieceType, int damageId, bool isTopLeftOrdered) {
  BoardCells still, moving;
  for (const auto& cell : BoardUtils::AllBoardCells) {
    if (!IsCandidate(*cell, basicPieceType, damageId)) continue;
    if (cell->Piece()->PieceState == PieceState::Stationary) still.push_back(cell);
    if (cell->Piece()->PieceState == PieceState::Moving) moving.push_back(cell);
  }
  const BoardCells& candidates = still.empty() ? moving : still;
  if (candidates.empty()) return nullptr;
  // The candidates keep the order of AllBoardCells, so this is the first match in that order.
  if (isTopLeftOrdered) return candidates.front().Get();
  return candidates[static_cast<std::size_t>(Engine::Random().Range(0, static_cast<int>(candidates.size())))].Get();
}

std::optional<PieceType> ColorBlasterUtils::GetRandomAnotherPieceType(PieceType excludedPieceType) {
  std::vector<PieceType> types = BoardUtils::GetBasicPieceTypes();
  std::erase(types, excludedPieceType);
  // Shuffled before the search, so the first colour found on the board is a random one of those
  // present. If no other colour is there, the result is empty.
  Brivanta::Utility::GenericUtilities::Extensions::Shuffle(types);
  for (const PieceType type : types)
    if (BoardUtils::CheckIfThereExistsAGivenPieceTypeInBoard(type)) return type;
  return std::nullopt;
}

std::string ColorBlasterUtils::GetColorBlasterSkinForBasicPieceType(PieceType pieceType) {
  switch (pieceType) {
    case PieceType::Green: return "green";
    case PieceType::Yellow: return "yellow";
    case PieceType::Blue: return "blue";
    case PieceType::Red: return "red";
    case PieceType::Purple: return "purple";
    case PieceType::ColorBlasterCoin: return "gold";
    // Also covers the rainbow blaster, which has no single colour.
    default: return "colorful";
  }
}
