/*
 * Maps piece and combo types to controllers that live as long as the program. Every lookup ends in
 * SharedController, which creates one object per controller class on first use and returns the
 * same one afterwards. Callers therefore share it and must not keep the state of an activation in
 * it. Fetching also clears the propeller flag, so the flag has to be set between the fetch and the
 * activation.
 */
#include "board/specials/SpecialPieceControllerFactory.h"

#include "board/grid/LinkRules.h"
#include "board/specials/BombController.h"
#include "board/specials/ColorBlasterController.h"
#include "board/specials/RocketController.h"
#include "board/specials/combos/ColorBlasterWithColorBlasterController.h"
#include "board/specials/combos/ComboColorBlasterController.h"
#include "board/specials/combos/RainbowBlasterWithBasicPieceController.h"
#include "board/specials/combos/RocketAndBombCombos.h"
#include "board/specials/combos/SpecialComboPieceController.h"
#include "board/specials/combos/SpecialComboPropellerPieceController.h"
#include "board/specials/propeller/PropellerController.h"
#include "foundation/enums/EnumExtensions.h"

namespace {

// The static is separate for each Kind, and is built on the first request for it. Clearing the
// flag on every fetch keeps a value set for one activation from reaching the next.
template <class Kind>
Kind& SharedController() {
  static Kind controller;
  controller.SetTriggeredFromPropellerProjectile(false);
  return controller;
}

}  // namespace

SpecialPieceController& SpecialPieceControllerFactory::GetController(PieceType specialPieceType) {
  // Checked ahead of the switch because several piece types count as color blasters and share one
  // controller.
  if (BoardUtils::IsAnyColorBlasterPieceType(specialPieceType)) return SharedController<ColorBlasterController>();
  switch (specialPieceType) {
    case PieceType::Propeller: return GetPropellerController();
    case PieceType::RocketVertical: return SharedController<RocketVerticalController>();
    case PieceType::RocketHorizontal: return SharedController<RocketHorizontalController>();
    case PieceType::Bomb: return SharedController<BombController>();
    // A reference has to be returned, so an unmapped type is logged and then acts as a bomb.
    default:
      Log::Error("Unmapped BoosterController in Factory for : {}", Game::Enum::ToStringFast(specialPieceType));
      return SharedController<BombController>();
  }
}

SpecialComboPieceController& SpecialPieceControllerFactory::GetController(ComboType specialComboPieceType) {
  switch (specialComboPieceType) {
    case ComboType::PropellerWithColorBlaster: return SharedController<PropellerWithColorBlasterController>();
    case ComboType::RocketWithRocket: return SharedController<RocketWithRocketController>();
    case ComboType::RocketWithColorBlaster: return SharedController<RocketWithColorBlasterController>();
    case ComboType::BombWithBomb: return SharedController<BombWithBombController>();
    case ComboType::BombWithColorBlaster: return SharedController<BombWithColorBlasterController>();
    case ComboType::ColorBlasterWithColorBlaster: return SharedController<ColorBlasterWithColorBlasterController>();
    case ComboType::RainbowBlasterWithNonSpecialPiece:
      return SharedController<RainbowBlasterWithBasicPieceController>();
    // Catches every combo not named above without a log entry, so a new combo type without a case
    // silently plays as rocket with bomb.
    default: return SharedController<RocketWithBombController>();
  }
}

// The type is ignored because one controller serves all these combos; the caller tells them apart
// by the animation type it passes to Activate.
SpecialComboPropellerPieceController& SpecialPieceControllerFactory::GetPropellerComboController(ComboType) {
  return SharedController<PropellerWithOtherSpecialPieceController>();
}

PropellerController& SpecialPieceControllerFactory::GetPropellerController() {
  return SharedController<PropellerController>();
}
