#include "board/specials/SpecialPieceControllerFactory.h"

#include "board/grid/LinkRules.h"
#include "board/specials/BombController.h"
#include "board/specials/ColorBlasterController.h"
#include "board/specials/PropellerController.h"
#include "board/specials/RocketController.h"
#include "foundation/enums/EnumExtensions.h"

namespace {

template <class Kind>
SpecialPieceController& The() {
  static Kind controller;
  controller.SetTriggeredFromPropellerProjectile(false);
  return controller;
}

}  // namespace

SpecialPieceController& SpecialPieceControllerFactory::GetController(PieceType specialPieceType) {
  if (BoardUtils::IsAnyColorBlasterPieceType(specialPieceType)) return The<ColorBlasterController>();
  switch (specialPieceType) {
    case PieceType::Propeller: return The<PropellerController>();
    case PieceType::RocketVertical: return The<RocketVerticalController>();
    case PieceType::RocketHorizontal: return The<RocketHorizontalController>();
    case PieceType::Bomb: return The<BombController>();
    default:
      Log::Error("Unmapped BoosterController in Factory for : {}", Game::Enum::ToStringFast(specialPieceType));
      return The<BombController>();
  }
}
