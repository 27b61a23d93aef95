/*
 * Picks the carried sprite and shows its object for rocket and bomb types only; other types get
 * the bomb sprite but stay hidden.
 */
#include "board/specials/propeller/PropellerCargo.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(PropellerCargo);

void PropellerCargo::Show(PropellerAnimationType type) {
  const bool isRocket =
      type == PropellerAnimationType::WithVerticalRocket || type == PropellerAnimationType::WithHorizontalRocket;
  spriteRenderer->sprite = isRocket ? rocketSprite : bombSprite;
  GetObject().SetActive(isRocket || type == PropellerAnimationType::WithBomb);
}
