/*
 * Turns a tutorial into one analytics event that consists of a step, an index and a name with a
 * running number. The step follows from the tutorial's type, and the name from its meta or from
 * what it showed last, so both can be read while the tutorial still holds them. The two counters
 * live in TutorialSaveData: one for each step, one for each name. SendEventForTutorial joins all
 * this and moves both counters on.
 */
#include "guidance/tutorials/TutorialAnalytics.h"

#include "analytics/TallymetricEventHelper.h"
#include "board/items/NavigationMeta.h"
#include "engine/data/EnumWords.h"
#include "guidance/tutorials/TutorialMetas.h"
#include "guidance/tutorials/TutorialSaveData.h"
#include "guidance/tutorials/kinds/ForcedTutorials.h"
#include "guidance/tutorials/kinds/LevelElementTutorial.h"

namespace TutorialAnalytics {

namespace {

// A value without a snake case form gives an empty name.
template <class Enum>
std::string SnakeCaseNameOf(Enum value) {
  return TallymetricEventHelper::ToSnakeCase(Engine::EnumName(value)).value_or("");
}

// The thousands of the id choose the enum: 2003 is looked up as a ShieldType, 3001 as an
// ObstacleType. Round thousands such as 3000, and ids outside 1001 to 4999, give an empty name.
std::string ElementName(int id) {
  if (id % 1000 == 0) return {};
  switch (id / 1000) {
    case 1: return Engine::EnumName(static_cast<PieceType>(id));
    case 2: return Engine::EnumName(static_cast<ShieldType>(id));
    case 3: return Engine::EnumName(static_cast<ObstacleType>(id));
    case 4: return Engine::EnumName(static_cast<NavigationType>(id));
    default: return {};
  }
}

// TutorialMeta must be set. The cast is to a reference, so a meta of another type throws
// std::bad_cast instead of giving null.
template <class Meta>
const Meta& MetaOf(const TutorialBase& tutorial) {
  return dynamic_cast<const Meta&>(*tutorial.TutorialMeta);
}

PieceType PieceOf(const TutorialBase& tutorial) {
  return dynamic_cast<const ForcedSpecialPieceTutorial&>(tutorial).GetLastShownSpecialPieceType();
}

}  // namespace

// Null counts as TutorialType::None and, like each type without a case here, ends up as booster.
TutorialStep GetTutorialMetaGameStepForTutorialBase(const TutorialBase* tutorial) {
  using enum TutorialStep;
  switch (tutorial ? tutorial->GetTutorialType() : TutorialType::None) {
    case TutorialType::ForcedMechanics:
      // One type can report two steps: a forced link that joins two special pieces shares its step
      // with ForcedSpecialPieceCombo.
      return MetaOf<ForcedMechanicTM>(*tutorial).isSpecialPieceComboLink ? forced_special_combo_piece : forced_mechanic;
    case TutorialType::ForcedSpecialPiece:
      // The propeller piece is reported under the same step as the Propeller tutorial.
      return PieceOf(*tutorial) == PieceType::Propeller ? propeller : forced_special_piece;
    case TutorialType::ForcedSpecialPieceCombo: return forced_special_combo_piece;
    case TutorialType::LevelElement: return level_element;
    case TutorialType::Propeller: return propeller;
    case TutorialType::SuperPower: return superpower;
    case TutorialType::TargetPanel: return target_panel;
    default: return booster;
  }
}

std::string GetTutorialMetaGameStepName(const TutorialBase* tutorial) {
  switch (tutorial ? tutorial->GetTutorialType() : TutorialType::None) {
    case TutorialType::ForcedMechanics: {
      const auto& link = MetaOf<ForcedMechanicTM>(*tutorial);
      // A link over three cells is named link_3_pieces.
      if (!link.isSpecialPieceComboLink) return Format("link_{}_pieces", link.tutorialCellLocations.size());
      return Engine::EnumName(static_cast<Game::SpecialPiece::SpecialComboPieceType>(link.specialPieceComboId));
    }
    case TutorialType::ForcedSpecialPiece: return SnakeCaseNameOf(PieceOf(*tutorial));
    case TutorialType::ForcedSpecialPieceCombo:
      return SnakeCaseNameOf(
          dynamic_cast<const ForcedSpecialComboPieceTutorial&>(*tutorial).GetLastShownSpecialComboPieceType());
    case TutorialType::LevelElement:
      return ElementName(dynamic_cast<const LevelElementTutorial&>(*tutorial).GetShownLevelElementId());
    case TutorialType::Propeller: return "propeller";
    case TutorialType::SuperPower: return SnakeCaseNameOf(MetaOf<SuperPowerTM>(*tutorial).superPowerType);
    case TutorialType::TargetPanel: return "target_panel";
    default: return {};
  }
}

// Both counters are read before they are raised, so the event carries the old values. With 2
// stored for the step and 0 for link_3_pieces, it sends index 2 and link_3_pieces_0, and leaves 3
// and 1 behind. An empty name is counted too and sends just the underscore and its number.
void SendEventForTutorial(const TutorialBase* tutorial) {
  const TutorialStep step = GetTutorialMetaGameStepForTutorialBase(tutorial);
  const std::string name = GetTutorialMetaGameStepName(tutorial);
  const int index = TutorialSaveData::GetTutorialNameValue(step);
  const int occurrence = TutorialSaveData::GetTutorialStepNameValue(name);
  TutorialSaveData::UpdateTutorialNameValue(step, index + 1);
  TutorialSaveData::UpdateTutorialStepNameValue(name, occurrence + 1);
  TallymetricEventHelper::SendTutorialEvent(step, index, Format("{}_{}", name, occurrence));
}

}  // namespace TutorialAnalytics
