#include "board/pieces/LightBulbPiece.h"

#include "board/grid/BoardCell.h"
#include "board/hints/HintFx.h"
#include "engine/data/RegisterComponent.h"

ENGINE_COMPONENT(LightBulbPiece);
ENGINE_COMPONENT(ColoredLightBulbPiece);
