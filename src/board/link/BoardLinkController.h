#pragma once
#include <optional>
#include <vector>

#include "board/grid/BoardGeometry.h"
#include "foundation/enums/BoardState.h"

class BoardManager;
namespace Engine {
class Camera;
}

// Turns the path of the finger into a link: an ordered list of pieces.
class BoardLinkController : public Tracked {
 public:
  using Pieces = std::vector<Ref<Piece>>;

  explicit BoardLinkController(BoardManager& board) : _board(board) {}

  static constexpr float PulseInterval = 0.2f;  // in seconds, of the last piece of the link

  static inline Pieces LinkStack;  // there is only ever one link
  static PieceType GetRocketToGenerateRandomInLink();

  // The target of a super power when the cell holds no selectable piece.
  Ref<BoardCell> GetSelectedNonPieceBoardCellForSuperPower;
  bool IsNonPieceBoardCellSelectedForSuperPower = false;

  void Initialize();
  // Called in every frame in which the finger is down. A replay passes the screen position itself.
  void CheckAndAddToLink(const Engine::Camera& camera, BoardState boardState, SuperPowerType selectedSuperPower,
                         bool isDebug = false, std::optional<Vec2> customMousePosition = {});
  // The same for the tutorial hand, with a world position.
  void CheckAndAddToVirtualTutorialLink(Vec2 point);
  bool HoldsAnything() const { return !LinkStack.empty() || IsNonPieceBoardCellSelectedForSuperPower; }
  bool CanTakeInputOnSuperPowerSelection() const { return HoldsAnything(); }
  // Clears the link. The caller is responsible for the state of its pieces.
  void Reset();

 private:
  // Following the finger.
  void SelectSuperPowerTarget(BoardCell& boardCell, SuperPowerType selectedSuperPower);
  void CheckAndManagePiecesInRangeRecursive(Vec2 point);
  void CheckForBoardCellForPossibleLinkOrUnLink(BoardCell& boardCell, Vec2 point);
  void GoTowards(Vec2 point, const BoardCell* cellUnderPointer);
  void Begin(BoardCell& boardCell);
  bool IsTooFarFromLink(Vec2 point) const;

  // Adding and removing pieces.
  bool CanAddBoardCellPieceToLink(const BoardCell& boardCell) const;
  bool CanFollow(const BoardCell& boardCell) const;
  void AddPieceToLinkStack(Piece& piece);
  void RemoveBoardCellPieceFromLink(const BoardCell& boardCell);
  void RemoveLastPiece();

  void AddForTutorial(BoardCell& boardCell);
  void OnLinkStackChanged(const Pieces& stack, bool isSuperpowerSelection);
  void UpdateSpecialPieceTypeForCurrentLink();
  void ChangePreview(PieceType linked, PieceType special, int index);

  BoardManager& _board;
  bool _isSpecialPieceLinkEverExceededOne = false;
  bool _isBasicPieceLinkEverExceededOne = false;
  PieceType _specialPieceTypeForCurrentLink = PieceType::None;  // the last value that was dispatched
};
