/*
 * Stores the level's gold as the base for later additions and shows it.
 */
#include "ui/hud/InGameGoldCollectibleHud.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(InGameGoldCollectibleHud);

void InGameGoldCollectibleHud::SetCurrentAmount(long long amount) {
  _currentAmount = amount;
  totalAmountText->text = Engine::ToText(amount);
}
