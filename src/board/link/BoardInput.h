#pragma once
#include <string>

#include "foundation/Names.h"

class BoardManager;

// Reads touches and the back key for the board.
class BoardInput : public Tracked {
 public:
  explicit BoardInput(BoardManager& board) : _board(board) {}

  // Called every frame, in this order.
  void GameQuitControl();
  void LinkControl();
  void VirtualLinkControlOnTutorial();

  // Whether the player may draw a link now.
  bool CanUserMakeLink(bool isAnyButtonPressed);
  void SetInputBlocking(const std::string& reason, bool state);
  bool CanTakeInputForBoard() const;
  // Something over the board has closed at a touch. That touch, and the second one of a double tap, are not for the
  // board.
  void IgnoreDoubleTap();
  void OnApplicationPreFocus(bool hasFocus);
  void SetVirtualTutorialLinkInputPosition(Vec3 position) { _virtualTutorialLinkInputPosition = position; }

 private:
  const char* ReasonToWait() const;
  bool Refuse(const char* reason) const;
  void FollowFinger(bool isDown, bool isHeld, bool isUp);
  bool IsLinkScripted() const;  // drawn by a tutorial, the automatic player or a replay

  BoardManager& _board;
  bool _isInputBlocked = false;
  double _ignoresTapsUntil = 0;
  Vec2 _virtualTutorialLinkInputPosition;
};
