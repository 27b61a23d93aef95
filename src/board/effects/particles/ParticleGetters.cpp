// The getters of the effects that exist in several colours, sizes or directions.
#include "board/effects/particles/ParticleManager.h"
#include "board/items/ThemeManager.h"

namespace {

// Whether the board uses one common look for all hints and blasts.
bool HasPlainTheme() { return ThemeManager::Instance() && ThemeManager::Instance()->ThemeId() == 1; }

// An empty result means that the type is not one of the five plain colours; colour blaster types
// end up there too.
std::string_view ColorOf(PieceType pieceType) {
  switch (pieceType) {
    case PieceType::Green: return "Green";
    case PieceType::Yellow: return "Yellow";
    case PieceType::Blue: return "Blue";
    case PieceType::Red: return "Red";
    case PieceType::Purple: return "Purple";
    default: return {};
  }
}

// For effects that must show something even when the piece has no colour of its own.
std::string_view ColorOrRed(PieceType pieceType) {
  const std::string_view color = ColorOf(pieceType);
  return color.empty() ? "Red" : color;
}

// The letters are part of the template names, where Top is U: roadBlockTopUDestroyParticle. The 0
// marks a direction without a template.
char LetterOf(Direction direction) {
  switch (direction) {
    case Direction::Right: return 'R';
    case Direction::Left: return 'L';
    case Direction::Top: return 'U';
    case Direction::Down: return 'D';
    default: return 0;
  }
}

}  // namespace

ParticleManager::Group ParticleManager::GetColoredPieceHintParticle(PieceType type) {
  // With the plain theme every type is treated as red, even one that would otherwise get the
  // highlight.
  switch (HasPlainTheme() ? PieceType::Red : type) {
    case PieceType::Green: return Find("greenPieceHintParticle");
    case PieceType::Yellow: return Find("yellowPieceHintParticle");
    case PieceType::Blue: return Find("bluePieceHintParticle");
    case PieceType::Red: return Find("redPieceHintParticle");
    case PieceType::Purple: return Find("purplePieceHintParticle");
    default: return GetHighlightParticle();
  }
}

// Expects the blaster types, not the plain colours: Green gives null, ColorBlasterGreen gives the
// green effect.
ParticleManager::Group ParticleManager::GetPieceColorBlasterParticle(PieceType pieceType) {
  // This answers before the type is looked at, so under the plain theme the result does not depend
  // on it.
  if (HasPlainTheme()) return Find("circularPieceColorBlasterParticleSystem");
  switch (pieceType) {
    case PieceType::ColorBlasterGreen: return Find("greenPieceColorBlasterParticleSystem");
    case PieceType::ColorBlasterYellow: return Find("yellowPieceColorBlasterParticleSystem");
    case PieceType::ColorBlasterBlue: return Find("bluePieceColorBlasterParticleSystem");
    case PieceType::ColorBlasterRed: return Find("redPieceColorBlasterParticleSystem");
    case PieceType::ColorBlasterPurple: return Find("purplePieceColorBlasterParticleSystem");
    case PieceType::ColorBlasterCoin: return Find("coinPieceColorBlasterParticleSystem");
    default: return nullptr;
  }
}

// The colour becomes part of the name, as in paintBucketSplashGreenParticle. A type without a
// colour gets the highlight instead of a lookup with a gap in the name.
ParticleManager::Group ParticleManager::GetPaintBucketSplashParticle(PieceType pieceType) {
  const std::string_view color = ColorOf(pieceType);
  return color.empty() ? GetHighlightParticle() : Find(Format("paintBucketSplash{}Particle", color));
}

ParticleManager::Group ParticleManager::GetBottleHolderBottleExplosionParticle(PieceType pieceType) {
  const std::string_view color = ColorOf(pieceType);
  return color.empty() ? GetHighlightParticle() : Find(Format("bottleHolderBottleExplosion{}Particle", color));
}

// Unlike the paint bucket, a type without a colour falls back to the red variant here.
ParticleManager::Group ParticleManager::GetCurtainPendantParticle(PieceType pieceType) {
  return Find(Format("curtainPendant{}Particle", ColorOrRed(pieceType)));
}

ParticleManager::Group ParticleManager::GetTntObstacleDamageParticle(PieceType pieceType) {
  return Find(Format("tntDynamiteDamage{}Particle", ColorOrRed(pieceType)));
}

ParticleManager::Group ParticleManager::GetTntObstacleDynamiteDestroyParticle(PieceType pieceType) {
  return Find(Format("tntDynamiteDestroy{}Particle", ColorOrRed(pieceType)));
}

ParticleManager::Group ParticleManager::GetLightPanelLightPieceIdleParticle(int currentHealth) {
  // Names exist for 0, 1 and 2 health, and 0 still has an idle effect. Other values return null
  // without a lookup, which would log an error for an effect that was not created.
  if (currentHealth < 0 || currentHealth > 2) return nullptr;
  return Find(Format("lightPanelLightPiece{}HpIdleParticle", currentHealth));
}

ParticleManager::Group ParticleManager::GetDestroyableCollectionTargetDamageParticle(int index) {
  // Every index other than 0 shares the second effect.
  return Find(index == 0 ? "destroyableCollectionTargetDamage101Particle"
                         : "destroyableCollectionTargetDamage102Particle");
}

ParticleManager::Group ParticleManager::GetRoadBlockTopDestroyParticle(Direction direction) {
  const char letter = LetterOf(direction);
  // The view has an explicit length of 1 because a single char has no terminator.
  return letter ? Find(Format("roadBlockTop{}DestroyParticle", std::string_view(&letter, 1))) : nullptr;
}

ParticleManager::Group ParticleManager::GetRoadBlockAdditionalDamageParticle(Direction direction) {
  const char letter = LetterOf(direction);
  return letter ? Find(Format("roadBlock{}AdditionalDamageParticle", std::string_view(&letter, 1))) : nullptr;
}

ParticleManager::Group ParticleManager::GetBombParticle(int radius) {
  // Each call counts as an active bomb, whatever the radius, and has to be matched by one
  // ReturnBombParticle.
  ++_activeBombCount;
  // The name holds the width of the blast in cells: radius 0 gives 1, radius 2 gives 2 * 2 + 1 =
  // 5, and radius 3 gives 7.
  return radius >= 0 && radius <= 3 ? Find(Format("bombSize{}ParticleSystem", 2 * radius + 1)) : nullptr;
}
