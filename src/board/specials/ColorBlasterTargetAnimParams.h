#pragma once
#include "board/effects/skeletons/ColorBlasterSpineController.h"
#include "board/grid/BoardCell.h"
#include "foundation/enums/ItemTypes.h"

// The state of one targeting run of a colour blaster, alone or in a combo.
struct ColorBlasterTargetAnimParams {
  Ref<ColorBlasterSpineController> colorBlasterSpineController;
  BoardCells boardCellsToExplode;  // in targeting order; the last one gets the next beam
  float animationDelayPerPiece = 0;
  Vec3 colorBlasterPos;
  PieceType colorBlasterPieceType = {}, basicPieceType = {};
  bool isFirst = true;  // no beam has been fired yet

  // During the double colour blaster event a run switches once to a second colour.
  bool isDoubleColorBlasterTriggered = false;
  Ref<BoardCell> firstConvertedBoardCellForDoubleColorBlaster;
  bool switchDoubleColorBlasterConvertedPiecesToMergingState = false;
  int damageIdForDoubleColorBlaster = -1;

  int colorBlasterID = 0, turnId = -1, damageId = -1;
  float comboCbFireDelayPerPiece = 0;
  bool isSpecialPieceComboColorBlaster = false;  // combos take their targets in board order

  Action<Ref<BoardCell>, PieceType, bool> callBackWhenParticleReached;  // cell, blaster, whether it is to merge
  Action<> callBackBeforeOnComplete;
  Action<bool, Ref<BoardCell>> onComplete;  // whether there was a second colour, and its first cell
  Action<> onCompleteMust;                  // runs even if the loop is interrupted

  // Only the latest closing call counts. It is not killed, because in a long frame it is due together with the next
  // step.
  int closingCallCount = 0;
  int startSoundId = -1, humSoundId = -1;
  std::vector<std::pair<PieceType, int>> markEmissions;  // the particles on the targets: blaster kind and emission id
};
