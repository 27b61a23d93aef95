/*
 * Drives the frame that popups share: it passes button clicks on as events, fills in the texts,
 * dresses the frame for the level's difficulty and resizes the container. OnCreated wires the
 * buttons and measures the container, and the later layout calls work from those measurements. An
 * owning popup subscribes to the events and calls Show on opening; adjustments to the content text
 * or skin belong after that call, because Show overwrites them.
 */
#include "ui/popups/BasePopupController.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UILevelFontConstants.h"

ENGINE_COMPONENT(BasePopupController);

namespace {

// This helper and the two below skip a null reference, so a popup may do without the part.
void SetActive(const Ref<Object>& object, bool active) {
  if (object) object->SetActive(active);
}

void SetText(const Ref<Engine::Label>& label, const std::string& text) {
  if (label) label->text = text;
}

void SetMaterial(const Ref<Engine::Label>& label, const std::shared_ptr<Engine::Material>& material) {
  // A null material leaves the label with the one it has.
  if (label && material) label->material = material;
}

}  // namespace

void BasePopupController::OnCreated() {
  const auto wire = [this](const Ref<GenericButton>& button, const Event<>& clicked) {
    // The lambda holds a reference to the controller's own event, not a copy, so listeners added
    // after OnCreated are reached too.
    if (button) button->Clicked.Add(this, [&clicked] { clicked.Raise(); });
  };
  wire(confirmButton, ConfirmButtonClicked);
  // The close button raises the decline event, which is why a popup such as ANoticePopup treats
  // closing as declining.
  wire(closeButton, DeclineButtonClicked);
  wire(twoOptionYesButton, YesButtonClicked);
  wire(twoOptionNoButton, NoButtonClicked);
  if (!containerRectTransform) return;
  // Measured before any of the resizing methods has run, so that they can return to this layout.
  // Those methods need a container and do not check for one.
  _containerRectTransformSizeDeltaY = ContainerRectTransform().SizeDelta().y;
  _containerRectTransformAnchorPosY = ContainerRectTransform().AnchoredY();
}

void BasePopupController::Show(bool forceShowNormalLevelDifficulty, const std::string& contentTextString,
                               bool forceDisableHardnessModifications) {
  // An empty term leaves the title or confirm text as it is, so a text set by hand survives. The
  // content text has no such check: an empty string clears it.
  if (!titleTextLocalizationString.term.empty()) UpdateTitleText(titleTextLocalizationString);
  if (!confirmTextLocalizationString.term.empty()) UpdateConfirmText(confirmTextLocalizationString);
  UpdateContentText(contentTextString);
  // This flag wins over forceShowNormalLevelDifficulty: with both set, the skin is not touched at
  // all.
  if (forceDisableHardnessModifications) return;

  const LevelDifficulty difficulty = forceShowNormalLevelDifficulty ? LevelDifficulty::N : CurrentDifficulty();
  if (difficulty != LevelDifficulty::CI) ApplySkin(SkinOf(difficulty));  // that one keeps the present skin
}

void BasePopupController::ApplySkin(LevelSkin skin) {
  ApplySprite(contentBackgroundImage,
              ForSkin(skin, normalLevelContentBgSprite, hardLevelContentBgSprite, veryHardLevelContentBgSprite));
  ApplySprite(popupTitleBgImage, ForSkin(skin, normalLevelPopupTitleBgSprite, hardLevelPopupTitleBgSprite,
                                         veryHardLevelPopupTitleBgSprite));
  ApplySprite(confirmButtonOutImage, ForSkin(skin, normalLevelConfirmButtonOutSprite, hardLevelConfirmButtonOutSprite,
                                             veryHardLevelConfirmButtonOutSprite));
  const Engine::Sprite& border = ForSkin(skin, normalLevelBgSprite, hardLevelBgSprite, veryHardLevelBgSprite);
  // The border sprite goes on the separate border image if there is one, and otherwise on the
  // background.
  ApplySprite(borderImage ? borderImage : backgroundImage, border);
  if (solidColorBgImage)
    solidColorBgImage->color = ForSkin(skin, normalLevelSolidColor, hardLevelSolidColor, veryHardLevelSolidColor);
  if (textureImage) textureImage->GetObject().SetActive(skin != LevelSkin::Normal);

  const Game::Common::UILevelFontConstants& fonts = ConstantsManager::UILevelFontConstants();
  SetMaterial(titleInnerText,
              ForSkin(skin, fonts.titleInnerNormalLevelFontMaterial, fonts.titleInnerHardLevelFontMaterial,
                      fonts.titleInnerVeryHardLevelFontMaterial));
  SetMaterial(titleText, ForSkin(skin, fonts.titleNormalLevelFontMaterial, fonts.titleHardLevelFontMaterial,
                                 fonts.titleVeryHardLevelFontMaterial));
  SetMaterial(titleOuterText,
              ForSkin(skin, fonts.titleOuterNormalLevelFontMaterial, fonts.titleOuterHardLevelFontMaterial,
                      fonts.titleOuterVeryHardLevelFontMaterial));
}

// Swaps the single confirm button for the yes and no pair. ShowConfirmButton brings back only the
// confirm button and does not hide the pair.
void BasePopupController::ShowTwoOption() {
  HideConfirmButton();
  SetActive(twoOptionContainer, true);
}

// The title consists of three labels with a material each, so they must carry the same text.
void BasePopupController::UpdateTitleText(const std::string& text) {
  SetText(titleText, text);
  SetText(titleInnerText, text);
  SetText(titleOuterText, text);
}
void BasePopupController::UpdateConfirmText(const std::string& text) { SetText(confirmText, text); }
void BasePopupController::UpdateContentText(const std::string& text) { SetText(contentText, text); }

// Covers the confirm and close buttons only; the yes and no buttons keep their state.
void BasePopupController::ChangeButtonInteractableStates(bool interactable) {
  if (confirmButton) confirmButton->interactable = interactable;
  if (closeButton) closeButton->interactable = interactable;
}
void BasePopupController::HideConfirmButton() { SetActive(confirmButtonContainer, false); }
void BasePopupController::ShowConfirmButton() { SetActive(confirmButtonContainer, true); }
void BasePopupController::ChangeCloseButtonActiveState(bool active) { SetActive(closeButtonContainer, active); }

void BasePopupController::UpdateContainerRect(float yPos, float sizeY) {
  UpdateContainerHeight(sizeY);
  UpdateContainerYPos(yPos);
}
void BasePopupController::UpdateContainerYPos(float yPos) { ContainerRectTransform().SetAnchoredY(yPos); }
void BasePopupController::UpdateContainerHeight(float sizeY) {
  // The width part of the size is passed back unchanged.
  ContainerRectTransform().SetSizeDelta({ContainerRectTransform().SizeDelta().x, sizeY});
}
void BasePopupController::UpdateContentRectToDefault() {
  UpdateContainerRect(_containerRectTransformAnchorPosY, _containerRectTransformSizeDeltaY);
}
// Starts from the measured layout, not the present one, so repeated calls do not add up. With a
// default y of 100 and height of 600, an addition of 80 gives 60 and 680. If the pivot is centred,
// the top edge stays at 400 and the container grows downwards only.
void BasePopupController::ArrangeContainerLengthForDoubleButton(float additionAmount) {
  UpdateContainerRect(_containerRectTransformAnchorPosY - additionAmount * 0.5f,
                      _containerRectTransformSizeDeltaY + additionAmount);
}
