/*
 * Registers the five kinds of tutorial step as TutorialBase::Meta records, each under its type
 * name, and lists the piece and combo names that a forced link can refer to.
 */
#include "guidance/tutorials/TutorialMetas.h"

#include "board/grid/LinkRules.h"
#include "engine/data/Record.h"

namespace {
using Engine::RegisterKind;
const RegisterKind<TutorialBase::Meta, ForcedMechanicTM> forcedMechanic("ForcedMechanicTM");
const RegisterKind<TutorialBase::Meta, PropellerTM> propeller("PropellerTM");
const RegisterKind<TutorialBase::Meta, SuperPowerTM> superPower("SuperPowerTM");
const RegisterKind<TutorialBase::Meta, TargetPanelTM> targetPanel("TargetPanelTM");
const RegisterKind<TutorialBase::Meta, Game::LevelElement::LevelElementTM> levelElement("LevelElementTM");
}  // namespace

NamedIds ForcedMechanicTM::GetCellNames() {
  NamedIds ids = NamedIdsOf<PieceType>();
  // Only special pieces stay in the list, since specialPieceId names the piece that a link makes.
  std::erase_if(ids, [](const auto& named) { return !BoardUtils::IsSpecialPiece(named.second); });
  return ids;
}

NamedIds ForcedMechanicTM::GetComboNames() { return NamedIdsOf<Game::SpecialPiece::SpecialComboPieceType>(); }
