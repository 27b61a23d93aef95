/*
 * Applies the record macro to LevelJson in this one source file.
 */
#include "board/level/LevelJson.h"

#include "engine/data/Record.h"

ENGINE_RECORD(LevelJson);
