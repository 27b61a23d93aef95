/*
 * Derives two board settings from other state: tester moves need the debug flag and a loaded,
 * non-bonus level.
 */
#include "board/grid/BoardSettings.h"

#include "board/level/LevelManager.h"
#include "foundation/config/RemoteConfigs.h"

bool BoardSettings::GetTesterMoveActiveStatus() {
  if (!IsTesterModeActive || !LevelManager::Instance()) return false;
  const Ref<Level> level = LevelManager::Instance()->CurrentLevel();
  return level && !level->IsBonus();
}

// A remote weight of 10 gives 5 degrees.
float BoardSettings::GetNonDiagonalAngleWeight() {
  return static_cast<float>(RemoteConfigs::SmartLinkNonDiagonalAngleWeight) * 0.5f;
}
