#pragma once
#include <memory>
#include <vector>

#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "foundation/Names.h"

// Turns a button with a price grey while the player has less gold or fewer stars than that. The button can still be
// tapped, because the tap shows how to get more.
class PriceLook : public Component {
 public:
  Ref<Engine::Image> button;
  std::vector<Ref<Engine::Label>> labels;
  Engine::Sprite greySprite;
  std::shared_ptr<Engine::Material> greyMaterial;
  bool isInStars = false;

  static void Show(Engine::Label& label, int price);  // `label` is on such a button

  void OnCreated() override;

 private:
  void Update();

  int _price = 0;
  Engine::Sprite _sprite;
  std::shared_ptr<Engine::Material> _material;

  BOOST_DESCRIBE_CLASS(PriceLook, (Component), (button, labels, greySprite, greyMaterial, isInStars), (), ())
};
