#pragma once
#include "engine/objects/Object.h"
#include "foundation/Names.h"

// The points on the super-power panel at which board effects start and end. They are empty without the panel.
struct SuperPowerPanelAnchors {
  static inline Ref<Object> PassiveAbilityTransform;  // where the trails to the propeller meter end
  static inline Ref<Object> TileBreakerButtonTransform, RowBreakerButtonTransform, ColumnBreakerButtonTransform;

  static Vec3 PositionOf(const Ref<Object>& anchor) { return anchor ? anchor->GetTransform().Position() : Vec3(); }
};
