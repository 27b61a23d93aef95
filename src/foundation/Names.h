#pragma once
// Makes the most common engine names available without the Engine:: prefix.
#include "engine/base/Action.h"
#include "engine/base/Event.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Math.h"
#include "engine/base/Ref.h"
#include "engine/frame/Time.h"

namespace Engine {
class Component;
class Object;
class Transform;
}  // namespace Engine

using Engine::Action;
using Engine::Color;
using Engine::Component;
using Engine::DateTime;
using Engine::Event;
using Engine::Format;
using Engine::Log;
using Engine::Object;
using Engine::Quaternion;
using Engine::Rect;
using Engine::Ref;
using Engine::Time;
using Engine::Tracked;
using Engine::Transform;
using Engine::Vec2;
using Engine::Vec2Int;
using Engine::Vec3;

// The game's enums, such as PieceType and BoardState, are used everywhere.
namespace Game::Enum {}
using namespace Game::Enum;
