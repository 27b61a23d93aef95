/*
 * Declares the link badge component. OnCreated connects it to the link signals, after which
 * UpdateView and HideView drive it and the private methods choose its sprite, place and sparkles.
 * It stores no copy of the link: each update receives the pieces anew.
 */
#pragma once
#include <vector>

#include "engine/draw/SpriteRenderer.h"
#include "engine/objects/Object.h"
#include "engine/particles/ParticleSystem.h"
#include "foundation/Names.h"
#include "foundation/enums/ItemTypes.h"

class Piece;

// The badge beside the end of the link: it shows the special piece or the combo that releasing the link would make.
class ComboIndicatorOnBoard : public Component {
 public:
  using Pieces = std::vector<Ref<Piece>>;

  // Switching this on or off shows or hides the badge, while the component itself stays subscribed
  // to the signals.
  Ref<Object> container;
  Ref<Engine::SpriteRenderer> specialComboBgSpriteRenderer, specialComboSpriteRenderer;
  Engine::Sprite specialComboBgSilverSprite, specialComboBgGoldSprite;
  Engine::Sprite bomb_bomb_comboSprite, bomb_propeller_comboSprite, bomb_rocket_comboSprite,
      propeller_propeller_comboSprite, rocket_propeller_comboSprite, rocket_rocket_comboSprite,
      rocket_rainbowBlaster_comboSprite, rainbowBlaster_bomb_comboSprite, rainbowBlaster_propeller_comboSprite,
      rainbowBlaster_rainbowBlaster_comboSprite;
  Ref<Object> fxContainer;
  Ref<Engine::ParticleSystem> fx, fx_2, fx_3;

  void OnCreated() override;
  void UpdateView(const Pieces& pieces, bool isSuperpowerSelection);
  void HideView();

 private:
  void ShowSpecialPiece(const Pieces& pieces);
  void ShowCombo(Pieces pieces);
  void SetComboSpriteForPieceTypes(PieceType firstSpecialPieceType, PieceType secondSpecialPieceType);
  void UpdatePosition(const Pieces& pieces);
  void UpdateFx(int linkStackCount);

  // World-space offsets from the last piece, the positive one for column 0 and the negative one
  // for the other columns. They differ only in the sign of x.
  Vec3 _positiveRelativePosition{0.78f, 0.78f, -0.1f}, _negativeRelativePosition{-0.78f, 0.78f, -0.1f};

  // Describes the public fields by name, so one that is renamed or removed has to be changed here
  // too, or the macro no longer compiles.
  BOOST_DESCRIBE_CLASS(ComboIndicatorOnBoard, (Component),
                       (container, specialComboBgSpriteRenderer, specialComboSpriteRenderer, specialComboBgSilverSprite,
                        specialComboBgGoldSprite, bomb_bomb_comboSprite, bomb_propeller_comboSprite,
                        bomb_rocket_comboSprite, propeller_propeller_comboSprite, rocket_propeller_comboSprite,
                        rocket_rocket_comboSprite, rocket_rainbowBlaster_comboSprite, rainbowBlaster_bomb_comboSprite,
                        rainbowBlaster_propeller_comboSprite, rainbowBlaster_rainbowBlaster_comboSprite, fxContainer,
                        fx, fx_2, fx_3),
                       (), ())
};
