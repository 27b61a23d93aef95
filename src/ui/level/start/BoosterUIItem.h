#pragma once
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "player/BoosterData.h"
#include "ui/widgets/controls/GenericButton.h"

// A booster that can be taken along into the next level.
class BoosterUIItem : public Component {
 public:
  Ref<GenericButton> button;
  Ref<Engine::Image> background, badge;
  Engine::Sprite normalSprite, selectedSprite, lockedSprite, countBadge, selectedBadge, emptyBadge;
  Ref<Object> icon, lock;
  Ref<Engine::Label> countText;

  void Initialize(BoosterData& data);
  void UpdateVisual();

  void OnCreated() override;

 private:
  void Toggle();

  BoosterData* _data = nullptr;  // a part of the player's record, which is always there
  BOOST_DESCRIBE_CLASS(BoosterUIItem, (Component),
                       (button, background, badge, normalSprite, selectedSprite, lockedSprite, countBadge,
                        selectedBadge, emptyBadge, icon, lock, countText),
                       (), ())
};
