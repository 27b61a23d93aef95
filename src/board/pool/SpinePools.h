#pragma once
#include "board/effects/SpineTypes.h"
#include "foundation/Names.h"

class ColorBlasterSpineController;
class ComboSpineController;
class MissionElementSpineController;
class SpineController;
class WinStreakSpineController;

// One pool for each figure of the board.
class SpinePools {
 public:
  static SpineController& GetSpineController(SpineAnimationType spineAnimationType);
  static ::ColorBlasterSpineController& ColorBlasterSpineController(SpineAnimationType spineAnimationType);
  static ComboSpineController& GetComboSpineController(SpineAnimationType spineAnimationType);
  static WinStreakSpineController& GetWinStreakSpineController();
  static void ReturnSpineControllerToPool(SpineController& spineController);

  static MissionElementSpineController& GetMissionElementSpineController(SpineAnimationType spineAnimationType);
  static void ReturnMissionElementSpineControllerToPool(MissionElementSpineController& spineController);

  static bool IsAnyPropellerPropellerSpineActive();
  static Object* GetSpineParentTTransform();

  // Figures that play like particles and outlast what they were made for.
  static void AddToParticleSpines(SpineController& spineController);
  static void SetParticleSpineReturned(SpineController& spineController);
  static void ReturnParticleSpinesOnLevelStart();

 protected:
  static void CreateSpinePools(Object& parent);  // queued, see PoolManager
  static void FillSpinePools();
  static void ReturnActiveSpines();
  static void ClearSpinePools();
};
