#pragma once

enum class HapticPreset { Success, Failure };

// What the hand feels. The game asks for it everywhere, and no device gives it.
class HapticManager {
 public:
  static void PlayEmphasisHaptic(float /*amplitude*/, float /*frequency*/, int /*count*/ = 1, float /*delay*/ = 0) {}
  static void PlayPreset(HapticPreset /*preset*/) {}
};
