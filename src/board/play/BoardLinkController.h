#pragma once
#include "board/grid/LinkRules.h"

// Turns the way of the finger into a link.
class BoardLinkController {
 public:
  static PieceType GetRocketToGenerateRandomInLink() { return BoardUtils::GetRandomRocketType(); }
};
