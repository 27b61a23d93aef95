#include "ui/level/start/BoosterUIItem.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(BoosterUIItem);

void BoosterUIItem::OnCreated() { button->Clicked.Add(this, &BoosterUIItem::Toggle); }

void BoosterUIItem::Initialize(BoosterData& data) {
  _data = &data;
  UpdateVisual();
}

void BoosterUIItem::Toggle() {
  const bool canTake = _data && _data->isUnlocked && (_data->boosterCount > 0 || _data->IsInsideUnlimitedTime());
  if (!canTake) return;
  _data->isSelected = !_data->isSelected;
  UpdateVisual();
}

void BoosterUIItem::UpdateVisual() {
  const bool isOpen = _data->isUnlocked, isTaken = isOpen && _data->isSelected;
  const bool hasSome = _data->boosterCount > 0;
  background->sprite = isTaken ? selectedSprite : isOpen ? normalSprite : lockedSprite;
  icon->SetActive(isOpen);
  lock->SetActive(!isOpen);
  badge->GetObject().SetActive(isOpen);
  badge->sprite = isTaken ? selectedBadge : hasSome ? countBadge : emptyBadge;
  countText->text = !isTaken && hasSome ? Engine::ToText(_data->boosterCount) : std::string();
}
