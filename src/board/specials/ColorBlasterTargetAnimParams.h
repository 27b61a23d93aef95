#pragma once
#include "board/effects/skeletons/ColorBlasterSpineController.h"
#include "board/grid/BoardCell.h"
#include "foundation/enums/ItemTypes.h"

// One run of a colour blaster over its targets, alone or in a combination.
struct ColorBlasterTargetAnimParams {
  Ref<ColorBlasterSpineController> colorBlasterSpineController;
  BoardCells boardCellsToExplode;  // as they were aimed at; the last one gets the next beam
  float animationDelayPerPiece = 0;
  Vec3 colorBlasterPos;
  PieceType colorBlasterPieceType = {}, basicPieceType = {};
  bool isFirst = true;  // no beam has left yet

  // A blaster may go on with a second colour, once.
  bool isDoubleColorBlasterTriggered = false;
  Ref<BoardCell> firstConvertedBoardCellForDoubleColorBlaster;
  bool switchDoubleColorBlasterConvertedPiecesToMergingState = false;
  int damageIdForDoubleColorBlaster = -1;

  int colorBlasterID = 0, turnId = -1, damageId = -1;
  float comboCbFireDelayPerPiece = 0;
  bool isSpecialPieceComboColorBlaster = false;  // then the targets are taken in the order of the board

  Action<Ref<BoardCell>, PieceType, bool> callBackWhenParticleReached;  // cell, blaster, whether it is to merge
  Action<> callBackBeforeOnComplete;
  Action<bool, Ref<BoardCell>> onComplete;  // whether there was a second colour, and its first cell
  Action<> onCompleteMust;                  // comes even if the run breaks off

  int closingCallId = 0;
  int startSoundId = -1;
  std::vector<std::pair<PieceType, int>> markEmissions;  // the particles on the targets: blaster kind and emission id
};
