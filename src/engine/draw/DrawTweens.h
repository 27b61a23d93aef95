/*
 * Builds tweens for the color of a renderer and for the properties of a material by handing To a
 * target value and a way to read and write the current one. The tweens refer to the renderer or
 * material by address and don't keep it alive themselves.
 */
#pragma once
#include <string>

#include "engine/draw/LineRenderer.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/tween/Tweens.h"

namespace Engine::Tweens {

template <class Drawn>
requires(std::is_base_of_v<Renderer, Drawn>&& requires(Drawn d) { d.color.a; }) Tween
    Fade(Drawn& renderer, float alpha, float seconds) {
  // The getter and setter run after this function has returned, so they capture the pointer by
  // value.
  Drawn* drawn = &renderer;
  return To(
      drawn, [drawn] { return drawn->color.a; }, [drawn](float a) { drawn->color.a = a; }, alpha, seconds);
}
template <class Drawn>
requires(std::is_base_of_v<Renderer, Drawn>&& requires(Drawn d) { d.color.a; }) Tween
    Tint(Drawn& renderer, Color color, float seconds) {
  return To(&renderer, &Drawn::color, color, seconds);
}

// These tween a material property, which affects everything that shares the material.
inline Tween Tint(Material& material, std::string property, Color color, float seconds) {
  Material* changed = &material;
  // Both functions hold their own copy of the property name, because the parameter is gone once
  // this returns.
  return To(
      changed, [changed, property] { return changed->GetColor(property); },
      [changed, property](Color value) { changed->SetColor(property, value); }, color, seconds);
}
inline Tween Change(Material& material, std::string property, float value, float seconds) {
  Material* changed = &material;
  return To(
      changed, [changed, property] { return changed->GetFloat(property); },
      [changed, property](float now) { changed->SetFloat(property, now); }, value, seconds);
}

}  // namespace Engine::Tweens
