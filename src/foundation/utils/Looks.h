#pragma once
#include <vector>

#include "engine/objects/Object.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

namespace Engine {
class CanvasGroup;
class Graphic;
class ParticleGraphic;
class RectTransform;
}  // namespace Engine

// Helpers for UI transforms, fades and particle effects.
namespace Game::Common {
inline namespace Extensions {

void SetPivot(Engine::RectTransform& rect, Vec2 pivot);  // without moving it
std::vector<Transform*> GetAllChildTransforms(const Transform& transform);

void SetFade(Engine::Graphic& graphic, float fade);
constexpr Color GetWithAlpha(Color color, float alpha) { return color.WithAlpha(alpha); }
Engine::Tween DOColorAlpha(Engine::Graphic& image, float alpha, float duration);
void ChangeFadeValue(Engine::CanvasGroup& group, float endValue, float duration, const Action<>& onComplete = {});

float GetLongestLifetime(const Engine::ParticleGraphic& effect);

// Moves a canvas particle effect to a position, activates it and plays it.
template <class Effect>
void PlayAtPosition(Effect& effect, Vec3 worldPosition) {
  effect.GetTransform().SetPosition(worldPosition);
  effect.GetObject().SetActive(true);
  effect.Play();
}

}  // namespace Extensions
}  // namespace Game::Common
