#pragma once
#include <optional>
#include <vector>

#include "board/grid/BoardGeometry.h"
#include "foundation/enums/BoardState.h"

class BoardManager;
namespace Engine {
class Camera;
}

// Turns the way of the finger into a link: the pieces that it has joined, in order.
class BoardLinkController : public Tracked {
 public:
  using Pieces = std::vector<Ref<Piece>>;

  explicit BoardLinkController(BoardManager& board) : _board(board) {}

  static inline Pieces LinkStack;  // the one link that there is
  static const Pieces& GetLinkStack() { return LinkStack; }
  static PieceType GetRocketToGenerateRandomInLink();

  // The target of a super power, where no piece can be chosen.
  Ref<BoardCell> GetSelectedNonPieceBoardCellForSuperPower;
  bool IsNonPieceBoardCellSelectedForSuperPower = false;

  void Initialize();
  // In every frame in which the finger is down. A replay gives the place on the screen.
  void CheckAndAddToLink(const Engine::Camera& camera, BoardState boardState, SuperPowerType selectedSuperPower,
                         bool isDebug = false, std::optional<Vec2> customMousePosition = {});
  // The same for the hand of a tutorial, in the world.
  void CheckAndAddToVirtualTutorialLink(Vec2 point);
  bool HoldsAnything() const { return !LinkStack.empty() || IsNonPieceBoardCellSelectedForSuperPower; }
  bool CanTakeInputOnSuperPowerSelection() const { return HoldsAnything(); }
  // Forgets the link; the pieces are the caller's.
  void Reset();

 private:
  // The way of the finger.
  void SelectSuperPowerTarget(BoardCell& boardCell, SuperPowerType selectedSuperPower);
  void CheckAndManagePiecesInRangeRecursive(Vec2 point);
  void CheckForBoardCellForPossibleLinkOrUnLink(BoardCell& boardCell, Vec2 point);
  void GoTowards(Vec2 point, const BoardCell* cellInHand);
  void Begin(BoardCell& boardCell);
  bool HasStrayed(Vec2 point) const;

  // The link itself.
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
  PieceType _specialPieceTypeForCurrentLink = PieceType::None;  // as last told
};
