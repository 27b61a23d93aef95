#pragma once
#include <string>

#include "foundation/Names.h"

class BoardManager;

// The finger and the back key on the board.
class BoardInput : public Tracked {
 public:
  explicit BoardInput(BoardManager& board) : _board(board) {}

  // Each frame, in this order.
  void GameQuitControl();
  void LinkControl();
  void VirtualLinkControlOnTutorial();

  // Whether the player may draw now.
  bool CanUserMakeLink(bool isAnyButtonPressed);
  void SetInputBlocking(const std::string& reason, bool state);
  bool CanTakeInputForBoard() const;
  void OnApplicationPreFocus(bool hasFocus);
  void SetVirtualTutorialLinkInputPosition(Vec3 position) { _virtualTutorialLinkInputPosition = position; }

 private:
  const char* ReasonToWait() const;
  bool Refuse(const char* reason) const;
  void FollowFinger(bool isDown, bool isHeld, bool isUp);
  bool IsLinkOfAnother() const;  // that no finger draws

  BoardManager& _board;
  bool _isInputBlocked = false;
  Vec2 _virtualTutorialLinkInputPosition;
};
