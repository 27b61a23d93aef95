/*
 * Compares a price with the player's gold or stars and swaps sprite and materials to match. The
 * comparison runs again whenever either balance changes.
 */
#include "ui/widgets/controls/PriceLook.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/ResourceSignals.h"
#include "player/GlobalSaveData.h"

ENGINE_COMPONENT(PriceLook);

void PriceLook::Show(Engine::Label& label, int price) {
  label.text = Engine::ToText(price);
  // The label must have a PriceLook on its object or above, since the result is dereferenced
  // unchecked.
  PriceLook& look = *label.GetObject().GetInParents<PriceLook>();
  look._price = price;
  look.Update();
}

void PriceLook::OnCreated() {
  _sprite = button->sprite;
  // Needs at least one label; its material becomes the normal one for all.
  _material = labels.front()->material;
  Signals::Get<PlayerGoldChanged>().AddListener(this, &PriceLook::Update);
  Signals::Get<PlayerStarChanged>().AddListener(this, &PriceLook::Update);
}

void PriceLook::Update() {
  const bool isPayable = (isInStars ? GlobalSaveData::PlayerStar() : GlobalSaveData::PlayerGold()) >= _price;
  button->sprite = isPayable ? _sprite : greySprite;
  for (const Ref<Engine::Label>& label : labels) label->material = isPayable ? _material : greyMaterial;
}
