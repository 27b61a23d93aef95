/*
 * Sorts piece types into tutorial kinds and keeps the saved tallies of taken chances and shown
 * tutorials for each kind. The methods that change a tally also ask SaveManager to save the class
 * at the end of the frame.
 */
#include "guidance/tutorials/adaptive/DynamicSmartTutorialSave.h"

#include "board/grid/LinkRules.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

static const SaveDefinitionClass<DynamicSmartTutorialSave> smartTutorialSave;

DynamicSmartTutorialType GetDynamicSmartTutorialTypeFromPieceType(PieceType pieceType) {
  if (BoardUtils::IsAnyRocketPieceType(pieceType)) return DynamicSmartTutorialType::Rocket;
  if (BoardUtils::IsAnyColorBlasterPieceType(pieceType)) return DynamicSmartTutorialType::Blaster;
  return pieceType == PieceType::Bomb ? DynamicSmartTutorialType::Bomb : DynamicSmartTutorialType::None;
}

void DynamicSmartTutorialSave::TutorialShown(DynamicSmartTutorialType type) {
  TutorialIsShown[type] = true;
  SaveManager::SaveClassAtFrameEnd<DynamicSmartTutorialSave>();
}

bool DynamicSmartTutorialSave::IsShown(DynamicSmartTutorialType type) {
  // Looked up with find, because operator[] would add an entry to the saved map just by asking.
  const auto found = TutorialIsShown.find(type);
  return found != TutorialIsShown.end() && found->second;
}

bool DynamicSmartTutorialSave::IsShownTutorialForThisPieceType(PieceType pieceType) {
  return IsShown(GetDynamicSmartTutorialTypeFromPieceType(pieceType));
}

void DynamicSmartTutorialSave::IncrementSkipCountForSpecialPiece(PieceType pieceType, bool biggerSpecialOverride) {
  using enum DynamicSmartTutorialType;
  const DynamicSmartTutorialType type = GetDynamicSmartTutorialTypeFromPieceType(pieceType);
  // With the override a blaster adds one each to Rocket, Bomb and Blaster, a bomb to Rocket and
  // Bomb, and a rocket to Rocket alone.
  if (biggerSpecialOverride && (type == Blaster || type == Bomb)) ++TutorialSkipCount[Rocket];
  if (biggerSpecialOverride && type == Blaster) ++TutorialSkipCount[Bomb];
  ++TutorialSkipCount[type];
  SaveManager::SaveClassAtFrameEnd<DynamicSmartTutorialSave>();
}

void DynamicSmartTutorialSave::IncrementSkipCountForCombo(const std::vector<PieceType>& pieceTypes) {
  // Two rockets add 2 to Rocket and 1 to Combo, so a combo also brings the rules of its own pieces
  // closer to their skip limits.
  for (const PieceType pieceType : pieceTypes) ++TutorialSkipCount[GetDynamicSmartTutorialTypeFromPieceType(pieceType)];
  ++TutorialSkipCount[DynamicSmartTutorialType::Combo];
  SaveManager::SaveClassAtFrameEnd<DynamicSmartTutorialSave>();
}
