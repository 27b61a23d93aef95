/*
 * Registers the combo visuals as components and times the rocket-with-bomb effect from the moment
 * its object is enabled, with delays taken from Timings().
 */
#include "board/specials/combos/ComboVisuals.h"

#include "board/specials/SpecialsUtils.h"
#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(RocketWithBombAnimController);
ENGINE_COMPONENT(BombWithBombAnimController);
ENGINE_COMPONENT(ComboRocketWithBombFxController);

using namespace SpecialsUtils;

void ComboRocketWithBombFxController::OnEnabled() {
  if (++_callCount == 1) return;  // the pool enables every object once while it is filled
  CallLater(Timings().rocketWithBombFragmentOpenDelay, this, [this] { fragmentGo->SetActive(true); });
  CallLater(Timings().rocketWithBombExplosionOpenDelay, this, [this] { explosionGo->SetActive(true); });
  // Unlike the two calls above, this one also runs when the level ends, so neither object is left
  // switched on.
  CallLaterOrAtLevelEnd(Timings().rocketWithBombFragmentExplosionHideDelay, this, [this] {
    fragmentGo->SetActive(false);
    explosionGo->SetActive(false);
  });
}
