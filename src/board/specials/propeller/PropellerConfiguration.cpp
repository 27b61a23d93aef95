/*
 * Fills the static propeller settings by applying presets on top of each other. A later preset
 * overwrites an earlier one, so triple settings win over weak ones.
 */
#include "board/specials/propeller/PropellerConfiguration.h"

#include "board/grid/BoardSettings.h"
#include "board/specials/SpecialsUtils.h"
#include "foundation/config/RemoteConfigs.h"

// With one projectile the radius follows remote config, 1 when nerfed and 2 otherwise; with three
// it is the fixed 1 set by the preset.
int PropellerConfiguration::ProjectileComboWithBombConfigurationMeta::GetBombRadius() const {
  if (!UseRemoteConfigBombSizeConfiguration) return BombExplosionRadius;
  return RemoteConfigs::BombExplosionNerfActive ? 1 : 2;
}

void PropellerConfiguration::InitWithConfiguration() {
  auto& bomb = ComboWithBombConfigurationMeta;
  auto& converted = ComboWithColorBlasterConfigurationMeta;
  auto& pair = ComboWithPropellerConfigurationMeta;
  const auto applyPreset = [&](int projectileCount, bool isStrong, bool isPairStrong) {
    PropellerTakeOffdamageNearbyOnStart = true;
    SinglePropeller = {projectileCount, isStrong};
    ComboWithRocketConfiguration = {projectileCount, isStrong};
    bomb.ProjectileCount = projectileCount;
    bomb.UseRemoteConfigBombSizeConfiguration = projectileCount == 1;
    if (projectileCount > 1) bomb.BombExplosionRadius = 1;
    converted = {false, isStrong};
    pair.PlayDefaultAnimation = pair.GeneratedProjectileHitsNearby = isPairStrong;
  };

  applyPreset(1, true, true);
  pair.PropellerPropellerFireMultiplier = BoardSettings::PropellerPropellerFireMultiplier;
  const int comboType = RemoteConfigs::PropellerBlasterComboType;
  // Type 1 gives {false, false}, type 2 gives {false, true} and other values {true, true}. This
  // must follow the first preset, which writes the same field; any preset applied below replaces
  // it.
  converted = {comboType != 1 && comboType != 2, comboType != 1};

  if (RemoteConfigs::WeakPropellerIsActive) {
    applyPreset(1, false, RemoteConfigs::WeakPropellerBigDoubleCombo);
    pair.GeneratedProjectileCount = 3;
  }
  if (RemoteConfigs::TripleWeakPropellerIsActive) applyPreset(3, false, true);
  // Comes last so that its strong values replace those of the weak presets when several switches
  // are on.
  if (RemoteConfigs::TriplePropellerIsActive || SpecialsUtils::IsTriplePlaneLevel()) {
    applyPreset(3, true, true);
    pair.PropellerPropellerFireMultiplier = BoardSettings::PropellerPropellerFireMultiplierForTriplePropeller;
  }
}
