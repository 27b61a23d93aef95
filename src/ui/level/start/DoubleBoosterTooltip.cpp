/*
 * Shows a tooltip at a requested point and keeps its bubble within the canvas. On each display
 * update it fills in the text and rewards, moves itself to the point, fits the bubble and then
 * plays a short scale-up. The fitting reads the local position, so the move has to come first. The
 * request type at the end is bound to the screen by a route.
 */
#include "ui/level/start/DoubleBoosterTooltip.h"

#include <algorithm>

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/RectTransform.h"
#include "engine/data/CurveOf.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Tweens.h"
#include "events/progressive/popup/DoubleRewardToolTip.h"
#include "foundation/signals/LevelStartSignals.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/popups/BaseTooltipPopup.h"

namespace {

// Lists the event rewards that the double-rewards boost multiplies.
class DoubleBoosterTooltip : public BaseTooltipPopup<DoubleBoosterTooltipProperties> {
 public:
  Engine::Ease ease;
  RewardTypeToUIObjectDictionary rewardsDictionary;
  Ref<Engine::Label> explanationText;
  Engine::LocalisedText explanationLocalizedString;
  Ref<Object> rewardContainerContainerTransform;

 protected:
  void UpdateDisplay() override {
    explanationText->text = explanationLocalizedString;
    ShowDoubledRewards(rewardsDictionary);
    GetTransform().SetPosition(Vec3(Properties().pointerPosition));
    KeepOnScreen();
    rewardContainerContainerTransform->SetActive(true);
    // Stops the scale-up of an earlier display, which would otherwise fight with the new one over
    // the same scale.
    Engine::Tweens::Kill(rewardContainerContainerTransform.Get());
    rewardContainerContainerTransform->GetTransform().SetLocalScale(0.97f);
    Engine::Tweens::Scale(rewardContainerContainerTransform, 1, 0.5f).SetEase(ease);
  }

 private:
  // Shifts the bubble, but not its pointer, away from the edge of the screen. Without room above, it hangs below.
  void KeepOnScreen() {
    Engine::RectTransform& bubble = rewardContainerContainerTransform->GetRect();
    const Vec3 tip = GetTransform().LocalPosition();
    // The reach above the tip is the bubble's offset plus its height. Positions count from the
    // middle of the canvas: at a height of 1920 the top is 960, so a tip at 800 with offset 20 and
    // height 200 reaches 1020 and the bubble goes below.
    const float height = std::abs(bubble.AnchoredY()) + bubble.Height();
    const bool isBelow = tip.y + height > UIFrameHelper::GetUIFrameCanvasHeight() / 2;
    const Quaternion turn = Quaternion::Euler({0, 0, isBelow ? 180.0f : 0.0f});
    container->GetTransform().SetLocalRotation(turn);
    bubble.SetLocalRotation(turn);  // upright again
    bubble.SetPivot({0.5f, isBelow ? 1.0f : 0.0f});

    // The farthest the bubble's centre may lie from the middle. A bubble wider than the canvas
    // gets 0 and is centred, and the clamp keeps a valid range.
    const float room = std::max(0.0f, (UIFrameHelper::GetUIFrameCanvasWidth() - bubble.Width()) / 2);
    const float shift = std::clamp(tip.x, -room, room) - tip.x;
    // On a canvas of 1080, a bubble of 600 has room 240, so a tip at 400 gives a shift of -160.
    // Below the tip the container is turned by 180 degrees and its x axis points the other way, so
    // the sign flips to 160.
    bubble.SetAnchoredX(isBelow ? -shift : shift);
  }

  using Base = BaseTooltipPopup<DoubleBoosterTooltipProperties>;
  BOOST_DESCRIBE_CLASS(DoubleBoosterTooltip, (Base),
                       (ease, rewardsDictionary, explanationText, explanationLocalizedString,
                        rewardContainerContainerTransform),
                       (), ())
};
ENGINE_COMPONENT(DoubleBoosterTooltip);

const ScreenRoute DoubleBoosterRoute = ScreenRoute::Open<RequestShowDoubleBoosterTooltip>("DoubleBoosterTooltip");

}  // namespace
