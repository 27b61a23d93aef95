#pragma once
#include <optional>

#include "foundation/Names.h"

// What the board needs to know of the HUD above it. The HUD derives from this class and registers one instance; the
// defaults describe a board without a HUD.
class BoardHud {
 public:
  // Where pieces fly to for the level's mission of that index; none when the HUD does not show it.
  virtual std::optional<Vec3> MissionPosition(std::size_t /*index*/) const { return std::nullopt; }
  // Seconds until the last flying piece has reached its mission.
  virtual float MissionFlightTimeLeft() const { return 0; }
  virtual Vec3 MoveCounterPosition() const { return {}; }

  static const BoardHud& Current() {
    static const BoardHud none;
    return _registered ? *_registered : none;
  }

 protected:
  void Register() { _registered = this; }

 private:
  static inline const BoardHud* _registered = nullptr;
};
