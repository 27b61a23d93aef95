#pragma once
#include <utility>
#include <vector>

#include "board/grid/BoardCell.h"

namespace Game::HintSystem {

// The moves that the idle hint shows, best first: pairs of touching special pieces, and links that share no cell.
class HintItems {
 public:
  using PiecePair = std::pair<Ref<Piece>, Ref<Piece>>;

  std::vector<BoardCells> Links;
  std::vector<PiecePair> Pairs;

  bool IsEmpty() const { return Links.empty() && Pairs.empty(); }
  void Clear();
  void UpdateHintData();  // searches the board

 private:
  void CheckForSpecialLink();
  void CheckForSpecialPieceCreatorLinks();
  void CheckForNearbyDamagingObstacles();
  void CheckForNearbyDamagingPieces();
  void CheckAroundShields();
  void CheckAroundMovementTargets();
  void GetSpecialHint();
  void GetRandomHint();

  void AddLinksAmongAllPieces(int minLinkLength);
  void AddLinksNear(const BoardCells& targets, BoardCells (*neighboursOf)(const BoardCell&));
  void AddNewTargetLinkLists(std::vector<BoardCells> links);
  bool IsEnoughTargetLinkFound() const;
  bool IsBoardCellAlreadyInFoundList(const Ref<BoardCell>& boardCell) const;

  int _maxLinkCount = 0;
};

}  // namespace Game::HintSystem
