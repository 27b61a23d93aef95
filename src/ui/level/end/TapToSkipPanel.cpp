/*
 * Pulses the hint while the panel is open and restores its scale on closing.
 */
#include "ui/level/end/TapToSkipPanel.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/LevelScreenSignals.h"
#include "player/GlobalSaveData.h"
#include "ui/framework/ScreenRoute.h"

ENGINE_COMPONENT(TapToSkipPanel);

const ScreenRoute TapToSkipRoute = ScreenRoute::Open<BoardManagerRequestTapToSkipPanel>("TapToSkipPanel");

void TapToSkipPanel::On_UIOPen() {
  APanelController::On_UIOPen();
  const int offLevel = RemoteConfigs::TapToSkipOffLevel;
  // With -1 or 0 there is no limit and the hint shows at every level. With 20, level 20 still
  // shows it and level 21 does not.
  tapToSkipT->SetActive(offLevel == -1 || offLevel == 0 || GlobalSaveData::Level() <= offLevel);
  _tapToSkipTween.Kill();
  _tapToSkipTween = Engine::Tweens::Scale(tapToSkipT, 1.12f, 0.44f).SetLoops(-1, Engine::LoopType::Yoyo);
}

void TapToSkipPanel::On_UIClose() {
  _tapToSkipTween.Kill();
  // The pulse may have been stopped at a larger scale, from which the next one would start.
  tapToSkipT->GetTransform().SetLocalScale(1);
}
