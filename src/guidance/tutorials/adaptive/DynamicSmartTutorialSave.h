#pragma once
#include <map>
#include <vector>

#include "engine/base/Describe.h"
#include "foundation/Names.h"
#include "foundation/enums/ItemTypes.h"

BOOST_DEFINE_ENUM_CLASS(DynamicSmartTutorialType, None, Rocket, Bomb, Blaster, Combo)

DynamicSmartTutorialType GetDynamicSmartTutorialTypeFromPieceType(PieceType pieceType);

// The saved counts of how the player treats each kind of special piece.
struct DynamicSmartTutorialSave {
  static inline std::map<DynamicSmartTutorialType, int> TutorialCheckCount;  // chances that the player missed
  static inline std::map<DynamicSmartTutorialType, int> TutorialSkipCount;   // chances that the player took
  static inline std::map<DynamicSmartTutorialType, bool> TutorialIsShown;

  static void TutorialShown(DynamicSmartTutorialType type);
  static bool IsShown(DynamicSmartTutorialType type);
  static bool IsShownTutorialForThisPieceType(PieceType pieceType);
  static void IncrementSkipCountForSpecialPiece(PieceType pieceType, bool biggerSpecialOverride);
  static void IncrementSkipCountForCombo(const std::vector<PieceType>& pieceTypes);

  BOOST_DESCRIBE_CLASS(DynamicSmartTutorialSave, (), (TutorialCheckCount, TutorialSkipCount, TutorialIsShown), (), ())
};
