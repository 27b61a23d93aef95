/*
 * Sweeps a band of light over a graphic by writing its centre and strength into the graphic's
 * material. Enabling finds the graphic and resets the clock; OnLate() then moves the band for the
 * duration, switches it off and waits for the rest of the interval. Disabling switches it off at
 * once.
 */
#include "ui/widgets/images/UIImageShineScroller.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/Canvas.h"
#include "engine/draw/Screen.h"

ENGINE_COMPONENT(UIImageShineScroller);

void UIImageShineScroller::OnEnabled() {
  _time = 0;
  _target = GetObject().GetInParents<Engine::Graphic>();
  if (_target && !_target->material) _target->material = Engine::Material::Find("Light");
}

void UIImageShineScroller::OnDisabled() {
  // A text may have gone back to its font's own material meanwhile.
  if (_target && _target->material) Shine(0, 0);
}

void UIImageShineScroller::OnLate() {
  const Engine::Canvas* canvas = _target ? _target->GetCanvas() : nullptr;
  const Engine::Camera* camera = canvas ? canvas->GetCamera() : nullptr;
  // Without a camera the clock stands still too, so a sweep goes on later from where it was.
  if (!camera) return;
  const bool runs = _time < duration;
  if (runs) {
    // The shine is slanted, so its start moves sideways with the height of the graphic.
    const Engine::Rect place = _target->GetRect().WorldBounds();
    const Vec2 low = camera->WorldToViewport(place.Min()), high = camera->WorldToViewport(place.Max());
    const float margin = width / Engine::Screen::Width;
    Shine(Engine::Lerp(low.x + 0.25f * low.y - margin, high.x + 0.25f * high.y + margin, _time / duration), strength);
  }
  _time += Time::Delta();
  // Runs once a sweep, in the frame that passes the duration; the material is then left alone
  // until the next start.
  if (runs && _time >= duration) Shine(0, 0);
  if (_time >= interval) _time = 0;
}

void UIImageShineScroller::Shine(float center, float amount) {
  _target->OwnMaterial().SetVector("_Light", {center, width / Engine::Screen::Width, amount, 0});
}
