/*
 * Recolours shared materials rather than single objects, so one tween reaches everything drawn
 * with that material. A change of the coming special piece is turned into a step from 0 to 3,
 * which selects the colours for the line and for the glow. Both running animations are killed
 * before new ones start, so that they never compete for the same colour.
 */
#include "board/effects/link/LinkTint.h"

#include "board/effects/link/BoardLinkLine.h"
#include "board/grid/LinkRules.h"
#include "engine/data/Record.h"
#include "engine/draw/DrawTweens.h"

ENGINE_RECORD(std::shared_ptr<SpecialPieceLinkVariables>);

namespace Tweens = Engine::Tweens;

namespace {

constexpr const char* ColorId = "_Color";
constexpr float TintDuration = 0.35f;
constexpr std::size_t LastStep = 3;

// Types other than none, bomb and the colour blasters share step 1.
std::size_t StepOf(PieceType specialPieceType) {
  if (specialPieceType == PieceType::None) return 0;
  if (BoardUtils::IsAnyColorBlasterPieceType(specialPieceType)) return LastStep;
  return specialPieceType == PieceType::Bomb ? 2 : 1;
}

}  // namespace

void LinkTint::Load() {
  _specialPieceLinkVariables = Engine::Resources::Load<SpecialPieceLinkVariables>("SpecialPieceLinkVariables");
}

void LinkTint::SetSelectedParticleMaterial(int itemId, std::shared_ptr<Engine::Material> material) {
  _selectedParticleMaterials[itemId] = std::move(material);
}

void LinkTint::OnBoardLinkLineIsCalledFromPool(BoardLinkLine& boardLinkLine) {
  Engine::Renderer& line = boardLinkLine.GetChildParticleSystemRenderer();
  // The first line supplies the material to copy, and later lines are given that same copy. A line
  // that joins during a tween therefore has the current colour at once.
  if (!_boardLinkLineMaterial)
    _boardLinkLineMaterial = (line.material ? line.material : Engine::Material::Plain())->Copy();
  line.material = _boardLinkLineMaterial;
  boardLinkLine.SetInitialValues();
  boardLinkLine.UpdateSortingOrder();
}

void LinkTint::OnSpecialPieceTypeChangedForCurrentLink(PieceType pieceType, PieceType specialPieceType, int) {
  _pieceBackgroundSequence.Kill();
  _linkColorTween.Kill();
  if (!_specialPieceLinkVariables || _specialPieceLinkVariables->specialPieceLinkVariables.empty()) return;
  const std::size_t step = StepOf(specialPieceType);
  // With both types known only the glow of that colour changes; if either is None, all glows do.
  const bool isOnlyThisColor = pieceType != PieceType::None && specialPieceType != PieceType::None;
  _pieceBackgroundSequence = Tweens::NewSequence();
  for (const auto& [itemId, material] : _selectedParticleMaterials)
    if (material && (!isOnlyThisColor || itemId == static_cast<int>(pieceType))) TintGlow(*material, step);

  const auto& variables = _specialPieceLinkVariables->specialPieceLinkVariables;
  // The material is missing until a first line has come from the pool. The modulo keeps a short
  // list in range: with 2 entries, step 3 uses entry 1.
  if (_boardLinkLineMaterial)
    _linkColorTween =
        Tweens::Tint(*_boardLinkLineMaterial, ColorId, variables[step % variables.size()].linkColor, TintDuration);
}

void LinkTint::TintGlow(Engine::Material& material, std::size_t step) {
  const SpecialPieceLinkVariables& look = *_specialPieceLinkVariables;
  // Without gradient colours the last step gets a single background colour like the others.
  if (step != LastStep || look.gradientColors.empty()) {
    const auto& variables = look.specialPieceLinkVariables;
    const Color color = variables[step % variables.size()].pieceBackgroundColor;
    _pieceBackgroundSequence.Join(Tweens::Tint(material, ColorId, color, TintDuration));
    return;
  }
  // Appended tweens run one after another: 4 colours at 0.25 seconds make a round of 1 second.
  for (const Color& color : look.gradientColors)
    _pieceBackgroundSequence.Append(
        Tweens::Tint(material, ColorId, color, look.gradientChangeTime).SetEase(Engine::Ease::Linear));
  // The callback refers to the material without owning it; the entry in _selectedParticleMaterials
  // keeps it alive.
  const auto beginAnew = [&material, first = look.gradientColors.front()] { material.SetColor(ColorId, first); };
  _pieceBackgroundSequence.SetLoops(-1);
  _pieceBackgroundSequence.OnStepComplete(&material, beginAnew);
}
