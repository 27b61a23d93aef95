#include "board/pieces/ObstacleSpawnerPiece.h"

#include "board/grid/BoardCell.h"
#include "board/hints/HintFx.h"
#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(ObstacleSpawnerPiece);
