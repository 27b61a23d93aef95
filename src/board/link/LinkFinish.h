#pragma once
#include <memory>
#include <vector>

#include "board/grid/BoardCell.h"

class BoardManager;

// Resolves a link when the finger is lifted, or cancels it.
class LinkFinish : public Tracked {
 public:
  using Pieces = std::vector<Ref<Piece>>;

  explicit LinkFinish(BoardManager& board) : _board(board) {}

  void FinishLink();
  // Spends no move, and dispatches LinkFinished.
  void CancelLink(bool shouldCallShift);
  void CancelLinkOnTutorial();
  void AbandonLink();  // cancels in the way that fits the tutorial state

 private:
  Pieces TakeLink();  // returns the link and resets the link input
  static void FinishLinkPreLinkStackControl(const Pieces& linkStack, bool isLinkFinished);
  void ResetLink(Pieces& linkStack, bool shouldCallShift);
  void ResetOrFinishLinkOnTutorial(Pieces& linkStack, bool shouldUnlinkInstantly);
  void ResetHintVisualsForTutorial();
  bool CountsForTutorial() const;

  void FinishLinkForSinglePiece(int turnId, const Pieces& linkStack);
  void FinishLinkForMultipleSpecialPieces(int turnId, const Pieces& linkStack);
  void FinishLinkForMultiplePieces(int turnId, const Pieces& linkStack);
  void SpendMove();

  // The pieces are hit one after another; the last one may become a special piece.
  struct Record;
  using Running = std::shared_ptr<Record>;
  void Reserve(const Record& link);
  void Schedule(const Running& link);
  void HitNext(const Running& link, std::size_t index);
  void PlayLastPieceEffects(const Record& link);
  void OnPieceHit(const Running& link);
  void HitLastPiece(const Running& link);
  void MakeSpecialPiece(const Record& link);
  void End(const Record& link);

  BoardManager& _board;
  int _turnId = 0;
};
