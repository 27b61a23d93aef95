/*
 * Turns a finger going down into a signal: one handler sends along the button it got from
 * Initialize, the other sends no data. Neither touches a tooltip itself.
 */
#include "ui/popups/TooltipPointerHandler.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/SpecialPieceSignals.h"

ENGINE_COMPONENT(TooltipPointerHandler);
ENGINE_COMPONENT(PropellerTooltipPointerHandler);

void TooltipPointerHandler::OnPointerDown(Engine::PointerEvent&) {
  Signals::Get<TooltipPopupRequestingButtonClickedDown>().Dispatch(_button);
}

void PropellerTooltipPointerHandler::OnPointerDown(Engine::PointerEvent&) {
  Signals::Get<PropellerTooltipBgClicked>().Dispatch();
}
