#pragma once
#include <precompiled.h>

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Describe.h"
#include "engine/base/Event.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Math.h"
#include "engine/base/OrderedMap.h"
#include "engine/frame/Loop.h"
#include "engine/frame/Time.h"
#include "engine/objects/Objects.h"
