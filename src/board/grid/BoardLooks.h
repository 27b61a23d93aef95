#pragma once
#include "board/effects/skeletons/SpineTypes.h"
#include "foundation/Names.h"
#include "foundation/enums/ItemTypes.h"

// The skeleton and animations of each item, and two flying effects.
namespace Game::Common::BoardUtils {

SpineAnimationType GetSpineAnimationForCellType(int cellID);  // None: the item has a sprite only
SpinePlayAnimationType GetCorrespondingSpineIdleType(int currentHealth);
SpinePlayAnimationType GetCorrespondingSpineTakeDamageType(int currentHealth);
SpinePlayAnimationType GetColorBlasterSpinePlayAnimationType(PieceType pieceType);
SpinePlayAnimationType GetColorBlasterSpinePlayAnimationTypeFromBasicPiece(PieceType pieceType);

// Points on a curve from start to end. It bulges to the left of its direction by `offset` times half its length.
std::vector<Vec3> GetArcPoints(Vec2 start, Vec2 end, float offset, int points);
void FireColorBlasterParticleToTarget(PieceType pieceType, Vec3 startPosition, Vec3 endPosition,
                                      const Action<>& completedCallback);
void FireRocketAnimationParts(Vec3 position, PieceType pieceType, bool isFiredByRocketSpawner);

}  // namespace Game::Common::BoardUtils

namespace BoardUtils = Game::Common::BoardUtils;
