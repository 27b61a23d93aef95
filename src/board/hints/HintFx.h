#pragma once
#include "engine/base/Describe.h"
#include "engine/draw/Renderer.h"
#include "foundation/Names.h"
#include "foundation/enums/ItemTypes.h"

// Shows on a piece what a hinted link would make. Nothing as yet.
class HintFx : public Component {
 public:
  static inline bool IsAdvancedHintFxActive = false;
  static inline bool IsAdvancedLinkFxActive = false;
  static inline bool IsAdvancedMixedFxActive = false;

  void ResetVisuals() {}
  void SetColor(Color /*color*/) {}
  void SetSprites(PieceType /*pieceType*/, PieceType /*hintedSpecialPieceType*/) {}
  void SetVisualActiveStatus(bool /*isShown*/) {}
  void SetSortingOrders(int /*sortingOrder*/) {}
  void SetMaskInteraction(Engine::MaskMode /*maskMode*/) {}

  BOOST_DESCRIBE_CLASS(HintFx, (Component), (), (), ())
};
