/*
 * Turns the remote link radius setting into the shared amplifier.
 */
#include "foundation/constants/Constants.h"

#include "foundation/config/RemoteConfigs.h"

void Game::Common::Constants::InitWithConfiguration() {
  // The clamp comes before the scaling, so a setting of 10 gives 0.1 and a setting of 50 gives
  // 0.20992.
  LinkCoverageAmplifier = std::clamp(RemoteConfigs::LinkRadiusAmplifier, 0.0f, 20.992f) * 0.01f;
}
