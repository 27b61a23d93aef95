/*
 * Writes one multiplier into every label of a strip cell, so 3 shows as x3.
 */
#include "events/races/BadgeRaceEventPopupMultiplierVisual.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(BadgeRaceEventPopupMultiplierVisual);

void BadgeRaceEventPopupMultiplierVisual::SetMultiplierValue(int value) {
  for (const Ref<Engine::Label>& label : multiplierTexts) label->text = Format("x{0}", value);
}
