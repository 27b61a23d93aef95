/*
 * Draws the explanation tooltip from its properties and ties it to the signals that open and close
 * it. UpdateDisplay sets text, place and touch behaviour, picks two sprites by outline and
 * direction, and then dresses all three alignment containers but activates only the matching one.
 */
#include "ui/popups/ExplanationMiniPopup.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/ScreenSignals.h"
#include "ui/framework/ScreenRoute.h"

ENGINE_COMPONENT(ExplanationMiniPopup);

const ScreenRoute OpenExplanationRoute = ScreenRoute::Open<RequestShowExplanationMiniPopup>("ExplanationMiniPopup");
const ScreenRoute CloseExplanationRoute = ScreenRoute::Close<RequestHideExplanationMiniPopup>("ExplanationMiniPopup");

void ExplanationMiniPopup::UpdateDisplay() {
  const ExplanationMiniPopupProperties& shown = Properties();
  explanationText->text = shown.text;
  GetTransform().SetPosition(shown.position);
  canvas->SetOverridesSorting(shown.canvasOverrideSorting);
  graphicRaycaster->takesTouches = !shown.disableInputReceive;

  const bool gold = shown.useGoldOutline, flipped = shown.isFlipped;
  // Gold is tested first and the direction second. For example, gold and flipped gives
  // goldOutlineFlippedBg0 here and goldOutlineFlippedBg1 for the pointer.
  const Engine::Sprite& body = gold      ? flipped ? goldOutlineFlippedBg0 : goldOutlineBg0
                               : flipped ? purpleOutlineFlippedBg0
                                         : purpleOutlineBg0;
  const Engine::Sprite& pointer = gold      ? flipped ? goldOutlineFlippedBg1 : goldOutlineBg1
                                  : flipped ? purpleOutlineFlippedBg1
                                            : purpleOutlineBg1;
  const float textY = flipped ? flippedDefaultYPos : explanationDefaultYPos;

  struct Side {
    int Alignment;
    const Ref<Object>& Container;
    std::array<Ref<Engine::Image>, 3> Images;
  };
  const Side sides[] = {{-1, leftAlignedContainerGo, {leftAlignedImage1, leftAlignedImage2, leftAlignedImage3}},
                        {0, centerAlignedContainerGo, {centerAlignedImage1, centerAlignedImage2, centerAlignedImage3}},
                        {1, rightAlignedContainerGo, {rightAlignedImage1, rightAlignedImage2, rightAlignedImage3}}};
  for (const Side& side : sides) {
    side.Images[0]->sprite = side.Images[1]->sprite = body;
    side.Images[2]->sprite = pointer;
    // An alignment of 1 activates the right container alone. A value outside -1 to 1 matches no
    // side, so all three go off and the text is not moved.
    side.Container->SetActive(side.Alignment == shown.alignmentPosType);
    // Half a turn about the x axis puts the container upside down. The zero must be set as well,
    // to undo an earlier flip.
    side.Container->GetTransform().SetLocalEuler({flipped ? 180.0f : 0.0f, 0, 0});
    if (side.Alignment == shown.alignmentPosType)
      explanationRectTransform->GetRect().SetAnchoredPosition({side.Images[0]->GetRect().AnchoredX(), textY});
  }
}
