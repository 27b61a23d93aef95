#pragma once
#include "board/pool/APoolable.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/tween/Tween.h"
#include "foundation/enums/GameTypes.h"
#include "foundation/enums/ItemTypes.h"

class Item;

// Plays the take-over of a cell: the spreading invader lights up, then the new one grows over the piece.
class InvaderAnimController : public APoolable {
 public:
  static constexpr std::string_view ShineAmount = "_ShineAmount";

  // Set by the template.
  Ref<Engine::SpriteRenderer> targetInvaderSpriteRenderer, targetPieceSpriteRenderer;

  static float GetDuration();
  // The piece type is None when the target cell is empty.
  void StartInvaderAnim(Item& parent, Direction invadeDirection, PieceType pieceType);
  void Reset();

  void InitializeForPool() override;
  void OnSentBackToPool() override { Reset(); }

 private:
  void ApplyAmounts();
  bool IsParentShining() const;

  std::shared_ptr<Engine::Material> _dissolveMaterial, _shineMaterial;
  float _dissolveAmount = 0, _shineAmount = 0, _parentScale = 1;
  Ref<Item> _parent;
  Engine::Tween _sequence;

  BOOST_DESCRIBE_CLASS(InvaderAnimController, (APoolable), (targetInvaderSpriteRenderer, targetPieceSpriteRenderer), (),
                       ())
};
