#pragma once
#include <vector>

#include "engine/base/Describe.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"
#include "foundation/enums/BoardState.h"
#include "foundation/records/SerializedDictionary.h"

class BoardManager;

struct AllowedBoardState {
  std::vector<BoardState> boardStates;

  BOOST_DESCRIBE_CLASS(AllowedBoardState, (), (boardStates), (), ())
};
// What each state may become.
using BoardStateTransitionDictionary = SerializedDictionary<BoardState, AllowedBoardState>;

// Leads the board from one state to the next, and tells everybody, at once or a while later.
class BoardStates : public Tracked {
 public:
  explicit BoardStates(BoardManager& board) : _board(board) {}

  static BoardStateTransitionDictionary AllTransitions();

  // What is not allowed is logged and changes nothing. A new state ends an announcement that is still to come.
  void ChangeBoardState(BoardState newBoardState, float actionInvokeDelay = 0);
  bool CanBecome(BoardState newBoardState) const;
  bool CanSwitchBoardState() const;  // to a super power, the settings or a purchase

 private:
  void Announce(BoardState oldBoardState);
  void LookBehindBoard(BoardState oldBoardState);

  BoardManager& _board;
  int _changeCount = 0;
  Engine::Tween _boardBgColorTween;
};
