/*
 * Swaps the graphic's material for an erasing one while a cut-out is enabled and puts the old one
 * back afterwards. For touches, it walks up from the hit graphic and checks the enabled filters on
 * the way.
 */
#include "engine/canvas/CutOut.h"

#include <algorithm>

#include "engine/canvas/Layouts.h"

namespace Engine {

void CutOutLayer::OnSwitched(bool) { Layouts::MarkHierarchyChanged(); }

void CutOut::OnSwitched(bool enabled) {
  Graphic* shape = GetObject().Get<Graphic>();
  if (!shape) return;
  if (enabled) {
    if (!_eraseMaterial) _eraseMaterial = Material::Find("Erase")->Copy();
    SetEdgeSmoothing(_edgeSmoothing);
    _originalMaterial = shape->material;
    shape->material = _eraseMaterial;
  } else if (shape->material == _eraseMaterial) {
    // Only if the erase material is still in place; a material assigned in the meantime is kept.
    shape->material = _originalMaterial;
  }
}

void CutOut::SetEdgeSmoothing(float smoothing) {
  _edgeSmoothing = std::clamp(smoothing, 0.01f, 1.0f);
  if (_eraseMaterial) _eraseMaterial->SetFloat("_Smoothing", _edgeSmoothing);
}

bool CutOutTouchFilter::Allow(const Graphic& graphic, Vec2 screen) {
  for (const Object* at = &graphic.GetObject(); at; at = at->Parent())
    for (const auto& component : at->Components()) {
      const auto* filter = dynamic_cast<const CutOutTouchFilter*>(component.get());
      const CutOut* hole = filter && filter->IsEnabled() ? filter->target.Get() : nullptr;
      if (!hole || !hole->IsEnabled()) continue;
      const Object& own = hole->GetObject();
      // The hole's own graphics stay touchable, but filters further up can still reject the touch.
      if (&graphic.GetObject() == &own || graphic.GetObject().IsBelow(own)) continue;
      if (hole->GetRect().ContainsScreenPoint(screen)) return false;
    }
  return true;
}

}  // namespace Engine
