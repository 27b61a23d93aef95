#pragma once
#include <functional>
#include <vector>

#include "board/effects/skeletons/SpineTypes.h"
#include "foundation/Names.h"

class ColorBlasterSpineController;
class ComboSpineController;
class MissionElementSpineController;
class SpineController;
class WinStreakSpineController;

// One pool for each skeleton of the board. Its template has the skeleton's name: "figures/Bomb".
class SpinePools {
 public:
  static SpineController& GetSpineController(SpineAnimationType spineAnimationType);
  static void ReturnSpineControllerToPool(SpineController& spineController);

  // Skeletons of effects. Those of blasters are returned when their level ends, and the board waits for two propellers.
  static ::ColorBlasterSpineController& ColorBlasterSpineController(SpineAnimationType spineAnimationType);
  static ComboSpineController& GetComboSpineController(SpineAnimationType spineAnimationType);
  static WinStreakSpineController& GetWinStreakSpineController();
  static bool IsAnyPropellerPropellerSpineActive();

  // Skeletons that represent a mission in the UI. Only those with a template exist: "missions/Bird".
  static MissionElementSpineController& GetMissionElementSpineController(SpineAnimationType spineAnimationType);
  static void ReturnMissionElementSpineControllerToPool(MissionElementSpineController& spineController);

  static Object* GetSpineParentTTransform();

  // Skeletons that play like particles and outlive their item.
  static void AddToParticleSpines(SpineController& spineController);
  static void SetParticleSpineReturned(SpineController& spineController);
  static void ReturnParticleSpinesOnLevelStart();

 protected:
  static void SetSpineParent(const Ref<Object>& parent);
  static void QueueSpinePools(std::vector<std::function<void()>>& steps);
  static void FillSpinePools();  // to the sizes that the coming levels need
  static void ReturnActiveSpines();
  static void ClearSpinePools();
};
