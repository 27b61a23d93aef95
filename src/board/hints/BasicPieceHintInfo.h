#pragma once
#include <optional>

#include "engine/base/Describe.h"
#include "engine/draw/Sprite.h"
#include "foundation/Names.h"
#include "foundation/enums/ItemTypes.h"
#include "foundation/records/SerializedDictionary.h"

namespace Game::HintSystem {

// The icon that shows on a basic piece which special piece its link would make.
struct HintIcon {
  Engine::Sprite Sprite;
  Vec2 Position;
};

// The hint icons of one board theme, and their positions on the pieces.
struct BasicPieceHintInfo {
  Vec2 redPositionForHintSpriteOnBasicPiece, greenPositionForHintSpriteOnBasicPiece,
      bluePositionForHintSpriteOnBasicPiece, purplePositionForHintSpriteOnBasicPiece,
      yellowPositionForHintSpriteOnBasicPiece;
  Engine::Sprite redRocketHintSpriteOnBasicPiece, greenRocketHintSpriteOnBasicPiece, blueRocketHintSpriteOnBasicPiece,
      purpleRocketHintSpriteOnBasicPiece, yellowRocketHintSpriteOnBasicPiece;
  Engine::Sprite redBombHintSpriteOnBasicPiece, greenBombHintSpriteOnBasicPiece, blueBombHintSpriteOnBasicPiece,
      purpleBombHintSpriteOnBasicPiece, yellowBombHintSpriteOnBasicPiece;
  Engine::Sprite redColorBlasterHintSpriteOnBasicPiece, greenColorBlasterHintSpriteOnBasicPiece,
      blueColorBlasterHintSpriteOnBasicPiece, purpleColorBlasterHintSpriteOnBasicPiece,
      yellowColorBlasterHintSpriteOnBasicPiece;

  // Empty for a piece that is not basic or a type that is no rocket, bomb or colour blaster.
  std::optional<HintIcon> GetIcon(PieceType pieceTypeInLink, PieceType specialPieceType) const;

  BOOST_DESCRIBE_CLASS(BasicPieceHintInfo, (),
                       (redPositionForHintSpriteOnBasicPiece, greenPositionForHintSpriteOnBasicPiece,
                        bluePositionForHintSpriteOnBasicPiece, purplePositionForHintSpriteOnBasicPiece,
                        yellowPositionForHintSpriteOnBasicPiece, redRocketHintSpriteOnBasicPiece,
                        greenRocketHintSpriteOnBasicPiece, blueRocketHintSpriteOnBasicPiece,
                        purpleRocketHintSpriteOnBasicPiece, yellowRocketHintSpriteOnBasicPiece,
                        redBombHintSpriteOnBasicPiece, greenBombHintSpriteOnBasicPiece, blueBombHintSpriteOnBasicPiece,
                        purpleBombHintSpriteOnBasicPiece, yellowBombHintSpriteOnBasicPiece,
                        redColorBlasterHintSpriteOnBasicPiece, greenColorBlasterHintSpriteOnBasicPiece,
                        blueColorBlasterHintSpriteOnBasicPiece, purpleColorBlasterHintSpriteOnBasicPiece,
                        yellowColorBlasterHintSpriteOnBasicPiece),
                       (), ())
};

using ThemeBasicPieceHintDictionary = SerializedDictionary<int, BasicPieceHintInfo>;

}  // namespace Game::HintSystem
