#pragma once
#include "engine/base/Describe.h"
#include "engine/base/Random.h"
#include "engine/objects/Objects.h"
#include "foundation/Names.h"
#include "precompiled.h"
