#pragma once
#include <array>
#include <optional>
#include <vector>

#include "foundation/Names.h"
#include "foundation/enums/ItemTypes.h"

class Piece;
struct ForcedMechanicTM;

using SpecialPiecePair = std::array<Ref<Piece>, 2>;

// The questions that tutorials ask about the board, and the highlighter that lights its cells.
namespace TutorialBoardUtils {

bool IsOnBoard(const Ref<Piece>& piece);
bool CanBeFired(const Ref<Piece>& piece);  // a special piece on the board that no shield hides
Piece* PieceAt(Vec2Int location);
bool CanBeLinked(const std::vector<Vec2Int>& locations);
std::vector<Vec2Int> AllLocations();

Ref<Piece> FindComboPartner(const Piece& piece);  // the first special piece that touches this one
std::optional<SpecialPiecePair> FindCombo();      // the first on the board, column by column
bool IsCombo(const SpecialPiecePair& pair);
Game::SpecialPiece::SpecialComboPieceType ComboOf(const SpecialPiecePair& pair);
std::shared_ptr<ForcedMechanicTM> MakeComboMeta(const SpecialPiecePair& pair);

void ShowHighlighter(std::vector<Vec2Int> locations);
void HideHighlighter();

}  // namespace TutorialBoardUtils
