#pragma once
#include "engine/canvas/RectTransform.h"

// These set the distance of one edge of a rectangle from its anchors, measured inwards.
namespace Game::Common::UIRectExtension {

inline void SetLeft(Engine::RectTransform& rect, float left) { rect.SetLeft(left); }
inline void SetRight(Engine::RectTransform& rect, float right) { rect.SetRight(right); }
inline void SetTop(Engine::RectTransform& rect, float top) { rect.SetTop(top); }
inline void SetBottom(Engine::RectTransform& rect, float bottom) { rect.SetBottom(bottom); }

}  // namespace Game::Common::UIRectExtension
