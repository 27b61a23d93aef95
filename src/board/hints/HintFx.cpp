/*
 * Drives a two-layer glow icon on a piece: a front sprite chosen by theme and special piece type,
 * and a glow behind it. OnCreated makes the material copies and stores the start scale that
 * SetSprites relies on, so it must run first. In theme 0 this code does not switch the icon on.
 */
#include "board/hints/HintFx.h"

#include "board/items/ThemeManager.h"
#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(HintFx);

namespace {

int HintFxThemeId() { return ThemeManager::Instance() ? ThemeManager::Instance()->ThemeId() : 0; }

}  // namespace

void HintFx::OnCreated() {
  if (frontGlowMaterial) frontSpriteRenderer->material = frontGlowMaterial->Copy();
  if (backGlowMaterial) {
    // SetSprites swaps between these two copies, so a change to one reaches neither the other nor
    // the configured material.
    backSpriteRenderer->material = _backGlowMaterialInstance = backGlowMaterial->Copy();
    _backGlowMaterialInstancePurple = backGlowMaterial->Copy();
  }
  _initialFrontScale = GetTransform().LocalScale();
}

void HintFx::SetVisualActiveStatus(bool isShown) {
  if (HintFxThemeId() != 0) GetObject().SetActive(isShown);
}

void HintFx::SetSprites(PieceType pieceType, PieceType iconPieceType) {
  backSpriteRenderer->material =
      pieceType == PieceType::Purple ? _backGlowMaterialInstancePurple : _backGlowMaterialInstance;
  const auto theme = themeTypeToHintVisualDict.find(HintFxThemeId());
  if (theme == themeTypeToHintVisualDict.end()) return;
  const auto icon = theme->second.find(iconPieceType);
  if (icon == theme->second.end()) return;
  frontSpriteRenderer->sprite = icon->second.sprite;
  // Scaling from the stored start value keeps repeated calls from compounding: a start of 2 and a
  // factor of 0.5 give 1 each time.
  frontSpriteRenderer->GetTransform().SetLocalScale(_initialFrontScale * icon->second.scale);
  frontSpriteRenderer->GetTransform().SetLocalPosition(Vec3(icon->second.offSet));
}

void HintFx::SetSortingOrders(int pieceSortingOrder) {
  // Piece order 10 gives 11 for the back and 13 for the front, which leaves 12 free between them.
  backSpriteRenderer->order = pieceSortingOrder + 1;
  frontSpriteRenderer->order = pieceSortingOrder + 3;
}

void HintFx::SetColor(Color color) { frontSpriteRenderer->color = backSpriteRenderer->color = color; }

void HintFx::ResetVisuals() {
  GetObject().SetActive(false);
  backSpriteRenderer->SetOn(HintFxThemeId() == 0);
  SetColor(Color::White);
  SetMaskInteraction(Engine::MaskMode::VisibleOutside);
}

void HintFx::SetMaskInteraction(Engine::MaskMode maskMode) {
  frontSpriteRenderer->maskMode = backSpriteRenderer->maskMode = maskMode;
}
