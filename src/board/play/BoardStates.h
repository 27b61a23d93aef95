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
// The allowed next states of each state.
using BoardStateTransitionDictionary = SerializedDictionary<BoardState, AllowedBoardState>;

// The board's state machine. It announces each change by a signal, at once or after a delay.
class BoardStates : public Tracked {
 public:
  explicit BoardStates(BoardManager& board) : _board(board) {}

  static BoardStateTransitionDictionary AllTransitions();

  // A transition that is not allowed is logged and ignored. A new state cancels a delayed announcement.
  void ChangeBoardState(BoardState newBoardState, float actionInvokeDelay = 0);
  bool CanBecome(BoardState newBoardState) const;
  bool CanSwitchBoardState() const;  // to a super power, the settings or a purchase

 private:
  void Announce(BoardState oldBoardState);
  void OnStateAnnounced(BoardState oldBoardState);

  BoardManager& _board;
  int _changeCount = 0;
  Engine::Tween _boardBgColorTween;
};
