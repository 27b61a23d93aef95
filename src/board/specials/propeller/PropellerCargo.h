#pragma once
#include "board/specials/propeller/PropellerAnimationType.h"
#include "engine/draw/SpriteRenderer.h"
#include "foundation/Names.h"

// Shows the rocket or the bomb that a propeller carries, during its lift-off and its flight.
class PropellerCargo : public Component {
 public:
  Ref<Engine::SpriteRenderer> spriteRenderer;
  Engine::Sprite rocketSprite, bombSprite;

  void Show(PropellerAnimationType type);  // nothing for the types that carry nothing

  BOOST_DESCRIBE_CLASS(PropellerCargo, (Component), (spriteRenderer, rocketSprite, bombSprite), (), ())
};
