#pragma once
#include "foundation/enums/ItemTypes.h"
#include "foundation/managers/Singleton.h"

// Runs the tutorials of a level; none as yet.
class TutorialManager : public Singleton<TutorialManager> {
 public:
  PieceType CachedSpecialPieceType = PieceType::None;  // the special piece that the next link is to make
  bool IsInTutorial = false;

  void ForceQuitTutorial() {}
};
