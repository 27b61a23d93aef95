/*
 * Registers DestroyableCollectionTarget as an engine component; its behaviour all comes from
 * Obstacle.
 */
#include "board/obstacles/DestroyableCollectionTarget.h"

#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(DestroyableCollectionTarget);
