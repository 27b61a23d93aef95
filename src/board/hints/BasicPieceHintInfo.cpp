/*
 * Finds the icon that a hint puts on a basic piece. The colour of the linked piece selects a
 * position and three sprites, and the special piece selects one of these: Green with Bomb gives
 * the green bomb sprite at the green position.
 */
#include "board/hints/BasicPieceHintInfo.h"

namespace Game::HintSystem {

std::optional<HintIcon> BasicPieceHintInfo::GetIcon(PieceType pieceTypeInLink, PieceType specialPieceType) const {
  const auto choose = [specialPieceType](Vec2 position, const Engine::Sprite& rocket, const Engine::Sprite& bomb,
                                         const Engine::Sprite& blaster) -> std::optional<HintIcon> {
    // Each family is known here by one exact type. RocketVertical or ColorBlasterBlue gets no
    // icon, whatever the colour of the link.
    switch (specialPieceType) {
      case PieceType::RocketHorizontal: return HintIcon{rocket, position};
      case PieceType::Bomb: return HintIcon{bomb, position};
      case PieceType::ColorBlasterRed: return HintIcon{blaster, position};
      default: return std::nullopt;
    }
  };
  switch (pieceTypeInLink) {
    case PieceType::Red:
      return choose(redPositionForHintSpriteOnBasicPiece, redRocketHintSpriteOnBasicPiece,
                    redBombHintSpriteOnBasicPiece, redColorBlasterHintSpriteOnBasicPiece);
    case PieceType::Green:
      return choose(greenPositionForHintSpriteOnBasicPiece, greenRocketHintSpriteOnBasicPiece,
                    greenBombHintSpriteOnBasicPiece, greenColorBlasterHintSpriteOnBasicPiece);
    case PieceType::Blue:
      return choose(bluePositionForHintSpriteOnBasicPiece, blueRocketHintSpriteOnBasicPiece,
                    blueBombHintSpriteOnBasicPiece, blueColorBlasterHintSpriteOnBasicPiece);
    case PieceType::Purple:
      return choose(purplePositionForHintSpriteOnBasicPiece, purpleRocketHintSpriteOnBasicPiece,
                    purpleBombHintSpriteOnBasicPiece, purpleColorBlasterHintSpriteOnBasicPiece);
    case PieceType::Yellow:
      return choose(yellowPositionForHintSpriteOnBasicPiece, yellowRocketHintSpriteOnBasicPiece,
                    yellowBombHintSpriteOnBasicPiece, yellowColorBlasterHintSpriteOnBasicPiece);
    // Pieces without a colour of their own, such as coins, have no icon, so a caller must be ready
    // for an empty result.
    default: return std::nullopt;
  }
}

}  // namespace Game::HintSystem
