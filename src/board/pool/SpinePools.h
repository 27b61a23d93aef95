#pragma once
#include <functional>
#include <vector>

#include "board/effects/SpineTypes.h"
#include "foundation/Names.h"

class ColorBlasterSpineController;
class ComboSpineController;
class SpineController;
class WinStreakSpineController;

// One pool for each figure of the board. Its template is named like the figure: "figures/Bomb".
class SpinePools {
 public:
  static SpineController& GetSpineController(SpineAnimationType spineAnimationType);
  static void ReturnSpineControllerToPool(SpineController& spineController);

  // Figures of effects; those of blasters and of two propellers go back when their level ends.
  static ::ColorBlasterSpineController& ColorBlasterSpineController(SpineAnimationType spineAnimationType);
  static ComboSpineController& GetComboSpineController(SpineAnimationType spineAnimationType);
  static WinStreakSpineController& GetWinStreakSpineController();
  static bool IsAnyPropellerPropellerSpineActive();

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
