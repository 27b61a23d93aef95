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

// One pool for each figure of the board. Its template is named like the figure: "figures/Bomb".
class SpinePools {
 public:
  static SpineController& GetSpineController(SpineAnimationType spineAnimationType);
  static void ReturnSpineControllerToPool(SpineController& spineController);

  // Figures of effects; those of blasters go back when their level ends, and the board waits for two propellers.
  static ::ColorBlasterSpineController& ColorBlasterSpineController(SpineAnimationType spineAnimationType);
  static ComboSpineController& GetComboSpineController(SpineAnimationType spineAnimationType);
  static WinStreakSpineController& GetWinStreakSpineController();
  static bool IsAnyPropellerPropellerSpineActive();

  // Figures that stand for a mission on the screens. Only those exist that have a template: "missions/Bird".
  static MissionElementSpineController& GetMissionElementSpineController(SpineAnimationType spineAnimationType);
  static void ReturnMissionElementSpineControllerToPool(MissionElementSpineController& spineController);

  static Object* GetSpineParentTTransform();
  static int IdleSpineCount(SpineAnimationType spineAnimationType);

  // Figures that play like particles and outlast what they were made for.
  static void AddToParticleSpines(SpineController& spineController);
  static void SetParticleSpineReturned(SpineController& spineController);
  static void ReturnParticleSpinesOnLevelStart();

 protected:
  static void SetSpineParent(const Ref<Object>& parent);
  static void QueueSpinePools(std::vector<std::function<void()>>& steps);
  static void FillSpinePools();  // to what the coming levels need
  static void ReturnActiveSpines();
  static void ClearSpinePools();
};
