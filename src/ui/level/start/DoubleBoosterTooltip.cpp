#include "ui/level/start/DoubleBoosterTooltip.h"

#include <algorithm>

#include "board/effects/camera/BoardCameraSettings.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/RectTransform.h"
#include "engine/data/CurveOf.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Tweens.h"
#include "events/progressive/popup/DoubleRewardToolTip.h"
#include "foundation/signals/LevelStartSignals.h"
#include "guidance/audio/TuneManager.h"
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
    Engine::Tweens::Kill(rewardContainerContainerTransform.Get());
    rewardContainerContainerTransform->GetTransform().SetLocalScale(0.97f);
    Engine::Tweens::Scale(rewardContainerContainerTransform, 1, 0.5f).SetEase(ease);
  }

 private:
  // Shifts the bubble, but not its pointer, away from the edge of the screen.
  void KeepOnScreen() {
    Engine::RectTransform& bubble = rewardContainerContainerTransform->GetRect();
    const float x = GetTransform().LocalPosition().x;
    const float room = std::max(0.0f, (UIFrameHelper::GetUIFrameCanvasWidth() - bubble.Width()) / 2);
    bubble.SetAnchoredX(std::clamp(x, -room, room) - x);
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
