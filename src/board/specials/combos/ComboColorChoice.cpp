// Which colour a colour-blaster combo takes.
#include "board/grid/BoardGeometry.h"
#include "board/grid/LinkRules.h"
#include "board/items/DamageType.h"
#include "board/pieces/Piece.h"
#include "board/specials/ColorBlasterUtils.h"
#include "board/specials/combos/ComboColorBlasterController.h"
#include "engine/base/Random.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/utils/Lists.h"

namespace {

// Scans the whole board on each call and counts a piece only if a colour-blaster hit could land on
// it now: it has health left, is free, lies under no hiding shield, and its cell accepts that
// damage for this damageId. Shielded or blocked pieces therefore do not sway the choice.
int CountBlastablePieces(PieceType color, int damageId) {
  const BoardCells& cells = BoardUtils::AllBoardCells;
  return static_cast<int>(std::count_if(cells.begin(), cells.end(), [&](const Ref<BoardCell>& cell) {
    const Piece* piece = cell->Piece();
    return piece && piece->GetPieceType() == color && piece->CurrentHealth >= 1 && !cell->HasAnyHidingShield() &&
           piece->IsFree() && cell->CanTakeDamage(DamageType::SpecialPieceColorBlaster, damageId, true);
  }));
}

}  // namespace

// Starting at 0 and comparing with >= lets a later colour in the list win a tie, and makes a board
// without targets give Purple, not None. With Yellow 4, Red 6, Green 6, Blue 2 and Purple 5 the
// result is Green.
PieceType ComboColorBlasterController::DecideMostOccurringPiece(int damageId) {
  PieceType best = PieceType::None;
  int most = 0;
  for (const PieceType color :
       {PieceType::Yellow, PieceType::Red, PieceType::Green, PieceType::Blue, PieceType::Purple})
    if (const int count = CountBlastablePieces(color, damageId); count >= most) {
      best = color;
      most = count;
    }
  return best;
}

// If none of the given kinds is taken, as with rainbow blasters alone, the fallback counts all
// five colours, not just those given. A tie, even one at 0 pieces, moves to the later colour only
// if the draw gives 1.
PieceType ComboColorBlasterController::FindMostCommonBasicPieceOnBoardForColorBlaster(
    const std::vector<PieceType>& cbPieceTypes, int damageId) {
  PieceType best = PieceType::None;
  int most = 0;
  for (const PieceType color :
       {PieceType::Blue, PieceType::Green, PieceType::Purple, PieceType::Red, PieceType::Yellow}) {
    const PieceType blaster = BoardUtils::GetColorBlastOfGivenPieceType(color);
    if (!Game::Common::Contains(cbPieceTypes, blaster)) continue;
    const int count = CountBlastablePieces(color, damageId);
    if (count > most || (count == most && Engine::Random().Range(0, 2) == 1)) {
      best = blaster;
      most = count;
    }
  }
  // Rainbow blasters have no colour of their own.
  if (best == PieceType::None) best = GetCorrespondingColorBlasterPieceType(DecideMostOccurringPiece(damageId));
  // Ties are drawn at random, so a second call could end on another colour. The flag makes
  // OnPreActivate keep this one.
  _isBlasterColorSetBeforehand = true;
  return blasterColorPieceType = best;
}

PieceType ComboColorBlasterController::GetCorrespondingColorBlasterPieceType(PieceType pieceType) {
  return BoardUtils::IsBasicPiece(pieceType) ? BoardUtils::GetColorBlastOfGivenPieceType(pieceType)
                                             : PieceType::ColorBlasterYellow;
}

PieceType ComboColorBlasterController::GetCorrespondingBasicPieceType(int damageId) {
  if (blasterColorPieceType == PieceType::RainbowBlaster) return DecideMostOccurringPiece(damageId);
  if (!BoardUtils::IsAnyColorBlasterPieceType(blasterColorPieceType)) return PieceType::None;
  std::vector<PieceType> noUsedColors;
  return ColorBlasterUtils::GetCorrespondingBasicPieceType(blasterColorPieceType, damageId, noUsedColors);
}

// A propeller combo keeps a colour chosen earlier, or picks among its blasters if they are of two
// or more kinds; two blasters of one kind count as one. Otherwise the board's most common colour
// is taken while rainbow blasters are active, else the first blaster kind found.
void ComboColorBlasterController::OnPreActivate(const Combo& combo) {
  std::vector<PieceType> blasters;  // the distinct kinds; that of the firing piece comes first
  const auto add = [&blasters](const BoardCell& cell) {
    if (cell.Piece() && BoardUtils::IsAnyColorBlasterPieceType(cell.Piece()->GetPieceType()))
      Game::Common::AddIfNotExists(blasters, cell.Piece()->GetPieceType());
  };
  add(*combo.ExplodingBoardCell);
  for (const auto& cell : combo.OtherPiecesBoardCells) add(*cell);

  const bool isPropellerKind = FinalPieceType() == PieceType::Propeller;
  if (isPropellerKind && (_isBlasterColorSetBeforehand || blasters.size() >= 2)) {
    if (!_isBlasterColorSetBeforehand) FindMostCommonBasicPieceOnBoardForColorBlaster(blasters, combo.DamageId);
  } else if (RemoteConfigs::RainbowBlasterIsActive) {
    blasterColorPieceType = GetCorrespondingColorBlasterPieceType(DecideMostOccurringPiece(combo.DamageId));
  } else if (!blasters.empty()) {
    blasterColorPieceType = blasters.front();
  }
  // Has to come last: the choice above raises the flag again, and a later propeller combo would
  // inherit this colour.
  ForgetChosenColor();
}
