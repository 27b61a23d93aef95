#pragma once
#include "engine/draw/SpriteRenderer.h"
#include "foundation/Names.h"
#include "foundation/enums/GameTypes.h"
#include "foundation/records/SerializedDictionary.h"

// The shape of the two ends of a border strip. A strip has one Right and one Left value: flat where the next tile
// continues it, up or down where the outline turns. The combinations in use are named by their left and right end.
enum class BorderType {
  None = 0,
  RightFlat = 1,
  RightDown = 2,
  RightUp = 4,
  LeftFlat = 8,
  LeftDown = 16,
  LeftUp = 32,
  FlatFlat = LeftFlat | RightFlat,
  FlatDown = LeftFlat | RightDown,
  FlatUp = LeftFlat | RightUp,
  DownFlat = LeftDown | RightFlat,
  DownDown = LeftDown | RightDown,
  DownUp = LeftDown | RightUp,
  UpFlat = LeftUp | RightFlat,
  UpDown = LeftUp | RightDown,
  UpUp = LeftUp | RightUp
};
BOOST_DESCRIBE_ENUM(BorderType, None, RightFlat, RightDown, RightUp, LeftFlat, LeftDown, LeftUp, FlatFlat, FlatDown,
                    FlatUp, DownFlat, DownDown, DownUp, UpFlat, UpDown, UpUp)
constexpr BorderType operator|(BorderType a, BorderType b) {
  return static_cast<BorderType>(static_cast<int>(a) | static_cast<int>(b));
}

struct BorderTypes {
  BorderType Top = {}, Down = {}, Right = {}, Left = {};
  bool operator==(const BorderTypes&) const = default;
};

using BorderSpriteTypeDictionary = SerializedDictionary<BorderType, Engine::Sprite>;

// One background tile of the board, with a border on the sides where the board ends.
class BackgroundCell : public Component {
 public:
  // Set by its template.
  Ref<Engine::SpriteRenderer> background;
  Ref<Engine::SpriteRenderer> checkerSpriteRenderer;  // darkens every second tile a little
  Ref<Engine::SpriteRenderer> topEdgeBorderSpriteRenderer, downEdgeBorderSpriteRenderer, rightEdgeBorderSpriteRenderer,
      leftEdgeBorderSpriteRenderer;
  Ref<Engine::SpriteRenderer> fadeOutSpriteRenderer;  // dims the tile while a link is drawn
  BorderSpriteTypeDictionary topPartBorderSpriteTypeDictionary, bottomPartBorderSpriteTypeDictionary,
      rightPartBorderSpriteTypeDictionary, leftPartBorderSpriteTypeDictionary;

  static Color DarkeningColor();

  void Initialize(Vec3 localPosition, const Engine::Sprite& backgroundSprite, const BorderTypes& borderTypes,
                  bool isTopCell);
  Engine::Sprite GetSpriteForBorderType(Direction direction, BorderType borderType) const;
  void UpdateBackgroundColor(Color color) { background->color = color; }
  void EnableDarkBg();
  void DisableDarkBg();

  void OnStarted() override;

  BOOST_DESCRIBE_CLASS(BackgroundCell, (Component),
                       (background, checkerSpriteRenderer, topEdgeBorderSpriteRenderer, downEdgeBorderSpriteRenderer,
                        rightEdgeBorderSpriteRenderer, leftEdgeBorderSpriteRenderer, fadeOutSpriteRenderer,
                        topPartBorderSpriteTypeDictionary, bottomPartBorderSpriteTypeDictionary,
                        rightPartBorderSpriteTypeDictionary, leftPartBorderSpriteTypeDictionary),
                       (), ())
};

// Fills a corner where the outline turns inwards.
class CornerBackgroundCell : public Component {
 public:
  Ref<Engine::SpriteRenderer> spriteRenderer;

  void Initialize(Vec3 center, Vec3 offset, Color color);

  BOOST_DESCRIBE_CLASS(CornerBackgroundCell, (Component), (spriteRenderer), (), ())
};
