/*
 * Loads the settings asset at the first call and keeps it for the process; without the asset, all
 * settings are empty.
 */
#include "analytics/service/TallymetricSettings.h"

#include "engine/assets/Resources.h"
#include "engine/data/Record.h"

const TallymetricSettings& TallymetricSettings::Current() {
  static const auto settings = Engine::Resources::Load<TallymetricSettings>("TallymetricSettings");
  static const TallymetricSettings none;
  return settings ? *settings : none;
}
