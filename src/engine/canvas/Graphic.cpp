/*
 * Caches each graphic's mesh for drawing and raises the hierarchy version on every switch, so that
 * canvases collect their items again.
 */
#include "engine/canvas/Graphic.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layouts.h"
#include "engine/draw/DrawList.h"

namespace Engine {

void Graphic::OnSwitched(bool enabled) {
  if (enabled) RectTransform::Of(GetObject());
  Layouts::MarkHierarchyChanged();
}

Canvas* Graphic::GetCanvas() const { return GetObject().GetInParents<Canvas>(); }

Material& Graphic::OwnMaterial() {
  // Assigning another material makes the old copy stale, so the new one is copied in turn.
  if (!_own || material != _own) material = _own = (material ? material : Material::Plain())->Copy();
  return *_own;
}

void Graphic::MarkForLayout() {
  if (IsEnabled()) Layouts::Current().MarkContent(GetRect());
}

const Mesh& Graphic::GetMesh() {
  const Rect rect = GetRect().LocalRect();
  // HasChanged comes first because it may also update a snapshot; skipped, it would force a second
  // rebuild later.
  if (HasChanged() || _needsRedraw || rect != _builtFor) {
    _needsRedraw = false;
    _builtFor = rect;
    _mesh.Clear();
    BuildMesh(_mesh);
  }
  return _mesh;
}

void Graphic::Draw(DrawList& list, Color tint) {
  list.Add(GetMesh(), GetTransform().ToWorld(), GetTexture(), tint, material.get());
}

}  // namespace Engine
