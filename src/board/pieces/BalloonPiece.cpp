/*
 * Registers the two balloon classes as engine components.
 */
#include "board/pieces/BalloonPiece.h"

#include "board/grid/BoardCell.h"
#include "board/hints/HintFx.h"
#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(BalloonPiece);
ENGINE_COMPONENT(ColoredPiece);
