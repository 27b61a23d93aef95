#pragma once
#include <memory>

#include "engine/base/Describe.h"
#include "engine/draw/SpriteRenderer.h"
#include "foundation/Names.h"
#include "foundation/enums/ItemTypes.h"
#include "foundation/records/SerializedDictionary.h"

// The sprite of one HintFx icon and its placement.
struct HintVisualSpriteInformation {
  Engine::Sprite sprite;
  float scale = 1;
  Vec2 offSet;

  BOOST_DESCRIBE_CLASS(HintVisualSpriteInformation, (), (sprite, scale, offSet), (), ())
};
using HintVisualSpriteInfoDictionary = SerializedDictionary<PieceType, HintVisualSpriteInformation>;
using HintVisualThemeTypeDictionary = SerializedDictionary<int, HintVisualSpriteInfoDictionary>;

// A glowing icon on a piece that shows which special piece its link would make. The default theme does not use it.
class HintFx : public Component {
 public:
  // When it is shown: with the hint icon, only on linked pieces, or dimmed until the piece is linked. At most one is
  // set.
  static inline bool IsAdvancedHintFxActive = true;
  static inline bool IsAdvancedLinkFxActive = false;
  static inline bool IsAdvancedMixedFxActive = false;

  Ref<Engine::SpriteRenderer> frontSpriteRenderer, backSpriteRenderer;
  std::shared_ptr<Engine::Material> frontGlowMaterial, backGlowMaterial;
  HintVisualThemeTypeDictionary themeTypeToHintVisualDict;

  void SetVisualActiveStatus(bool isShown);
  void SetSprites(PieceType pieceType, PieceType iconPieceType);
  void SetSortingOrders(int pieceSortingOrder);
  void SetColor(Color color);
  void ResetVisuals();
  void SetMaskInteraction(Engine::MaskMode maskMode);

  void OnCreated() override;

 private:
  std::shared_ptr<Engine::Material> _backGlowMaterialInstance, _backGlowMaterialInstancePurple;
  Vec3 _initialFrontScale;

  BOOST_DESCRIBE_CLASS(HintFx, (Component),
                       (frontSpriteRenderer, backSpriteRenderer, frontGlowMaterial, backGlowMaterial,
                        themeTypeToHintVisualDict),
                       (), ())
};
