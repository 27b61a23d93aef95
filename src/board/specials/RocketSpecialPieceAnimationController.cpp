#include "board/specials/RocketSpecialPieceAnimationController.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(RocketSpecialPieceAnimationController);
