#pragma once
#include <array>

#include "board/pool/APoolable.h"
#include "engine/tween/Tween.h"
#include "foundation/enums/ItemTypes.h"

// The visual of a fired rocket: two halves that fly apart.
class RocketSpecialPieceAnimationController : public APoolable {
 public:
  // Set by its template.
  Ref<Object> horizontalPart1Go, horizontalPart2Go, verticalPart1Go, verticalPart2Go;

  // Completes when the first half has arrived.
  void FireParts(Vec3 position, PieceType pieceType, const Action<>& onComplete);
  void ResetPositions();

  void OnCreated() override;
  void OnSentBackToPool() override;

 private:
  std::array<Ref<Object>, 4> Parts() const {
    return {horizontalPart1Go, horizontalPart2Go, verticalPart1Go, verticalPart2Go};
  }
  void FirePart(const Ref<Object>& part, Vec3 way, const Action<>& onArrived);

  std::array<Vec3, 4> _originalLocalPositions;
  std::vector<int> _particleEmitterIds;
  std::vector<Engine::Tween> _partMoveTweens;

  BOOST_DESCRIBE_CLASS(RocketSpecialPieceAnimationController, (APoolable),
                       (horizontalPart1Go, horizontalPart2Go, verticalPart1Go, verticalPart2Go), (), ())
};
