#pragma once
#include <memory>
#include <vector>

#include "board/grid/BoardCell.h"

class BoardManager;

// What a link does when the finger is lifted, and what becomes of one that is given up.
class LinkFinish : public Tracked {
 public:
  using Pieces = std::vector<Ref<Piece>>;

  explicit LinkFinish(BoardManager& board) : _board(board) {}

  void FinishLink();
  // No move is spent, and everybody hears that the link is over.
  void CancelLink(bool shouldCallShift);
  void CancelLinkOnTutorial();
  void GiveUpLink();  // the one or the other

 private:
  Pieces TakeLink();  // out of the finger's hold
  static void FinishLinkPreLinkStackControl(const Pieces& linkStack, bool isLinkFinished);
  void ResetLink(Pieces& linkStack, bool shouldCallShift);
  void ResetOrFinishLinkOnTutorial(Pieces& linkStack, bool shouldUnlinkInstantly);
  void ResetHintVisualsForTutorial();
  bool CountsForTutorial() const;

  void FinishLinkForSinglePiece(int turnId, const Pieces& linkStack);
  void FinishLinkForMultipleSpecialPieces(int turnId, const Pieces& linkStack);
  void FinishLinkForMultiplePieces(int turnId, const Pieces& linkStack);
  void SpendMove();

  // The pieces go one after another; the last one may become something special.
  struct Record;
  using Running = std::shared_ptr<Record>;
  void Reserve(Record& link, int turnId);
  void Schedule(const Running& link);
  void HitNext(const Running& link, std::size_t index);
  void CelebrateLastPiece(const Record& link);
  void OneIsHit(const Running& link);
  void HitLastPiece(const Running& link);
  void MakeSpecialPiece(const Record& link);
  void End(const Record& link);

  BoardManager& _board;
  int _turnId = 0;
};
