/*
 * Implements three forced tutorials: for the cells that a meta names, for a newly created special
 * piece, and for a combo found on the board. CanShowTutorial decides whether one is due,
 * StartTutorial hands the target cells to TutorialManager and finishes on
 * ForcedTutorialFinishedSignal, and GetWindowProperties supplies the text and cells for the
 * window. The last two need their piece or pair beforehand, through OnSpecialPieceCreated or
 * OnComboFound. What they mark in DynamicSmartTutorialSave also stops the smart tutorial rule of
 * that kind.
 */
#include "guidance/tutorials/kinds/ForcedTutorials.h"

#include "board/grid/LinkRules.h"
#include "board/level/LevelManager.h"
#include "board/pieces/Piece.h"
#include "board/specials/propeller/PropellerSpawnController.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/TutorialSignals.h"
#include "foundation/utils/Lists.h"
#include "guidance/tutorials/TutorialInfos.h"
#include "guidance/tutorials/TutorialManager.h"
#include "guidance/tutorials/TutorialMetas.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "guidance/tutorials/adaptive/DynamicSmartTutorialController.h"
#include "guidance/tutorials/adaptive/DynamicSmartTutorialSave.h"

using Game::Common::AddRangeIfNotExists;
using Game::Common::Contains;

namespace {

const SpecialPieceTutorialInfo* FindSpecialPieceInfo(PieceType type) {
  // While the rainbow blaster is active, an entry for any color blaster serves it too, and the
  // first match in the list wins.
  const bool isRainbow = RemoteConfigs::RainbowBlasterIsActive && type == PieceType::RainbowBlaster;
  for (const SpecialPieceTutorialInfo& info : TutorialManager::Instance()->ForcedSpecialMechanicsInfos->infos)
    if (info.cellId == type || (isRainbow && BoardUtils::IsAnyColorBlasterPieceType(info.cellId))) return &info;
  return nullptr;
}

const SpecialComboPieceInfo* FindComboInfo(Game::SpecialPiece::SpecialComboPieceType type) {
  return FindTutorialInfo(TutorialManager::Instance()->ForcedSpecialComboMechanicsInfos->infos,
                          &SpecialComboPieceInfo::type, type);
}

// Works out which special piece a link over these cells would make. A cell without a piece is left
// out of the list but still counts towards the link length.
PieceType SpecialPieceMadeBy(const std::vector<Vec2Int>& locations) {
  BoardUtils::Pieces pieces;
  for (const Vec2Int location : locations)
    if (Piece* piece = TutorialBoardUtils::PieceAt(location)) pieces.emplace_back(piece);
  // Must come before front(), which is undefined on an empty vector.
  if (pieces.empty()) return PieceType::None;
  return BoardUtils::GetSpecialPieceTypeForCurrentLinkCount(static_cast<int>(locations.size()), *pieces.front(), -1,
                                                            pieces);
}

std::shared_ptr<ForcedMechanicProperties> MakeForcedProperties(std::vector<Vec2Int> locations, bool showsTap,
                                                               std::string description, std::string key) {
  auto properties = std::make_shared<ForcedMechanicProperties>();
  properties->Locations = std::move(locations);
  properties->ShowSingleTapWidget = showsTap;
  properties->Description = std::move(description);
  properties->TranslationKey = std::move(key);
  return properties;
}

}  // namespace

bool ForcedMechanicTutorial::CanShowTutorial(const Meta* meta) {
  const auto* link = dynamic_cast<const ForcedMechanicTM*>(meta);
  // The cast yields null both for a missing meta and for one of another kind, so either is refused
  // here.
  if (!link) return false;
  // A forced link, or any link in a propeller tutorial level, skips the checks on shown tutorials
  // and skip counts.
  if (link->isForced || LevelManager::Instance()->IsCurrentLevelPropellerTutorial()) return true;
  const auto piece = static_cast<PieceType>(link->specialPieceId);
  if (link->specialPieceId != -1 && (DynamicSmartTutorialSave::IsShownTutorialForThisPieceType(piece) ||
                                     DynamicSmartTutorialController::IsSkipCountAboveLimit(piece)))
    return false;
  // An id of -1 leaves out its check, so a link with neither a piece nor a combo id passes.
  return link->specialPieceComboId == -1 || !(DynamicSmartTutorialSave::IsShown(DynamicSmartTutorialType::Combo) ||
                                              DynamicSmartTutorialController::IsSkipCountAboveLimitForCombo());
}

bool ForcedMechanicTutorial::IsPlayable(const Meta* meta) const {
  using namespace TutorialBoardUtils;
  // A cast to a reference throws std::bad_cast for a meta of another kind, and a null meta must
  // not get here. CanShowTutorial turns both away.
  const auto& link = dynamic_cast<const ForcedMechanicTM&>(*meta);
  const std::vector<Vec2Int>& cells = link.tutorialCellLocations;
  // The size is tested first so that both cells exist when they are read.
  if (link.isSpecialPieceComboLink) return cells.size() == 2 && IsCombo({PieceAt(cells[0]), PieceAt(cells[1])});
  return CanBeLinked(cells) || (cells.size() == 1 && CanBeFired(PieceAt(cells[0])));
}

void ForcedMechanicTutorial::StartTutorial(const Meta* meta) {
  // The listener keeps this pointer and reads it again at the finish signal, so the meta has to
  // outlive the running tutorial.
  const auto* link = &dynamic_cast<const ForcedMechanicTM&>(*meta);
  Listen<ForcedTutorialFinishedSignal>([this, link] {
    TutorialManager::Instance()->SetIsActiveForceDynamicSpecialComboCheck(link->isDynamicSpecialComboTutorial);
    // Marked at the finish signal and not at the start, so a step that is never completed leaves
    // the combo tutorials open.
    if (link->specialPieceComboId != -1) DynamicSmartTutorialSave::TutorialShown(DynamicSmartTutorialType::Combo);
    FinishTutorial();
  });
  TutorialManager::Instance()->InitTutorialTargets(meta, link->tutorialCellLocations, GetTutorialType());
}

std::shared_ptr<WindowProperties> ForcedMechanicTutorial::GetWindowProperties(const Meta* meta) const {
  const auto& link = dynamic_cast<const ForcedMechanicTM&>(*meta);
  const ForcedMechanicsTutorialInfos& infos = *TutorialManager::Instance()->ForcedMechanicsInfos;
  const std::string key = link.customTranslationKey.value_or("");
  const auto properties = MakeForcedProperties(link.tutorialCellLocations, false, "", key);
  properties->DescriptionBubblePosition = link.descriptionBubblePosition;
  // Completes the shared properties with the sentence for a piece type. Without an entry for that
  // type it returns null, and so does GetWindowProperties.
  const auto withSentenceFor = [&](PieceType type) -> std::shared_ptr<WindowProperties> {
    const auto* info = FindTutorialInfo(infos.infos, &ForcedMechanicsTutorialInfo::cellId, type);
    if (!info) return nullptr;
    properties->Description = info->descriptionText;
    properties->TranslationKey = info->TranslationKey;
    return properties;
  };

  if (link.isSpecialPieceLink) {
    if (key.empty()) return withSentenceFor(static_cast<PieceType>(link.specialPieceId));
    properties->HighlightLocations = link.highlightCellLocations;
    // A custom key ends up in both Description and TranslationKey, since MakeForcedProperties has
    // already stored it as the latter.
    properties->Description = key;
  } else if (link.isSpecialPieceComboLink) {
    // The sentence and the tap widget follow the same setting: linkable pieces get the link text
    // and no widget, others the tap text with it. A custom key replaces only the translation key,
    // not the widget.
    const bool areLinked = RemoteConfigs::AreSpecialPiecesLinkable;
    if (key.empty())
      properties->TranslationKey = areLinked ? infos.comboLinkTranslationKey : infos.comboTapTranslationKey;
    properties->Description = infos.forcedSpecialComboDescText;
    properties->ShowSingleTapWidget = !areLinked;
  } else {
    // Set before the sentence is looked up, because withSentenceFor returns this same object and
    // ends the method.
    properties->HighlightLocations = link.highlightCellLocations;
    if (!IsCustomTranslationKey(key)) return withSentenceFor(SpecialPieceMadeBy(link.tutorialCellLocations));
  }
  return properties;
}

void ForcedSpecialPieceTutorial::OnSpecialPieceCreated(const Ref<Piece>& piece) {
  _currentPiece = piece;
  // The type is copied now because pieces are pooled, and the finish listener must still know the
  // type after the piece is used up.
  _currentPieceType = piece->GetPieceType();
}

bool ForcedSpecialPieceTutorial::CanShowTutorial(const Meta*) {
  if (!_currentPiece) return false;
  // With the meter in use, propellers follow their own rule: a completed tutorial blocks them
  // except in a propeller tutorial level, and the lists of shown ids are not asked.
  if (_currentPieceType == PieceType::Propeller && PropellerSpawnController::IsMeterUsed()) {
    if (TutorialSaveData::IsPropellerTutorialCompleted && !LevelManager::Instance()->IsCurrentLevelPropellerTutorial())
      return false;
    // The first call answers true, and later ones answer false until OnLevelFinished clears the
    // flag.
    return !std::exchange(_isPropellerTutorialShownInThisLevel, true);
  }
  const int id = static_cast<int>(_currentPieceType);
  if (DynamicSmartTutorialSave::IsShownTutorialForThisPieceType(_currentPieceType) ||
      Contains(TutorialSaveData::ShownSpecialPieces, id) || Contains(ShownIds, id) ||
      !TutorialManager::Instance()->HasAnyForcedTutorialInThisLevel(id) || !FindSpecialPieceInfo(_currentPieceType))
    return false;
  // A true answer has a side effect: it records the type and its similar types, so asking again in
  // the same level gives false. The checks come first so that a refused piece is not used up.
  AddRangeIfNotExists(ShownIds, TutorialManager::GetSimilarSpecialPieceTypes(id));
  return true;
}

void ForcedSpecialPieceTutorial::StartTutorial(const Meta* meta) {
  Listen<ForcedTutorialFinishedSignal>([this] {
    DynamicSmartTutorialSave::TutorialShown(GetDynamicSmartTutorialTypeFromPieceType(_currentPieceType));
    if (_currentPieceType == PieceType::Propeller) TutorialSaveData::SetPropellerTutorialCompleted();
    FinishTutorial();
  });
  TutorialManager::Instance()->InitTutorialTargets(meta, {_currentPiece->Location}, GetTutorialType());
}

std::shared_ptr<WindowProperties> ForcedSpecialPieceTutorial::GetWindowProperties(const Meta*) const {
  const SpecialPieceTutorialInfo* info = FindSpecialPieceInfo(_currentPieceType);
  // The null case can occur even after CanShowTutorial said yes, because its propeller branch
  // returns before looking for an entry.
  return info ? MakeForcedProperties({_currentPiece->Location}, true, info->descriptionText, info->TranslationKey)
              : nullptr;
}

void ForcedSpecialPieceTutorial::OnLevelFinished(bool isWon) {
  // Only a win makes this level's ids permanent, and they must be copied before the clear below.
  // After a loss they no longer block, though a tutorial that was finished stays blocked through
  // DynamicSmartTutorialSave.
  if (isWon) AddRangeIfNotExists(TutorialSaveData::ShownSpecialPieces, ShownIds);
  ShownIds.clear();
  _currentPiece = nullptr;
  _isPropellerTutorialShownInThisLevel = false;
}

void ForcedSpecialComboPieceTutorial::OnComboFound(const SpecialPiecePair& pieces, ComboType type) {
  _pieces = pieces;
  _pieceType = type;
  // This flag tells whether the pair is current. OnLevelFinished resets it but leaves the old pair
  // and type in place.
  _isSpecialComboFound = true;
}

bool ForcedSpecialComboPieceTutorial::CanShowTutorial(const Meta*) {
  const int id = static_cast<int>(_pieceType);
  if (!_isSpecialComboFound || Contains(TutorialSaveData::ShownSpecialComboPieces, id) || Contains(ShownIds, id) ||
      DynamicSmartTutorialSave::IsShown(DynamicSmartTutorialType::Combo) ||
      !TutorialManager::Instance()->HasAnyForcedTutorialInThisLevel(id) || !FindComboInfo(_pieceType))
    return false;
  // Here too a true answer uses up the id for this level, but only this one combo type.
  ShownIds.push_back(id);
  return true;
}

std::vector<Vec2Int> ForcedSpecialComboPieceTutorial::Locations() const {
  // Both pieces are dereferenced, so OnComboFound must have supplied them before the tutorial
  // starts.
  return {_pieces[0]->Location, _pieces[1]->Location};
}

void ForcedSpecialComboPieceTutorial::StartTutorial(const Meta* meta) {
  Listen<ForcedTutorialFinishedSignal>([this] {
    // This marks combos as a whole, so after one finished tutorial CanShowTutorial refuses every
    // other combo type as well.
    DynamicSmartTutorialSave::TutorialShown(DynamicSmartTutorialType::Combo);
    TutorialManager::Instance()->SetIsActiveForceDynamicSpecialComboCheck(false);
    FinishTutorial();
  });
  TutorialManager::Instance()->InitTutorialTargets(meta, Locations(), GetTutorialType());
}

std::shared_ptr<WindowProperties> ForcedSpecialComboPieceTutorial::GetWindowProperties(const Meta*) const {
  const SpecialComboPieceInfo* info = FindComboInfo(_pieceType);
  if (!info) return nullptr;
  return MakeForcedProperties(Locations(), !RemoteConfigs::AreSpecialPiecesLinkable, info->description,
                              info->TranslationKey);
}

void ForcedSpecialComboPieceTutorial::OnLevelFinished(bool isWon) {
  // After a loss the ids are dropped unsaved, so a combo type whose tutorial was not finished can
  // come up again.
  if (isWon) AddRangeIfNotExists(TutorialSaveData::ShownSpecialComboPieces, ShownIds);
  ShownIds.clear();
  _isSpecialComboFound = false;
}
