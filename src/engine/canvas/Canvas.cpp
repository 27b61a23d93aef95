/*
 * Flattens the object hierarchy below a canvas into a list of drawing steps and runs through that
 * list on each draw. Refresh rebuilds the list, with the groups and masks its items point to by
 * index, when the hierarchy version has changed; code that affects what is listed must therefore
 * call Layouts::MarkHierarchyChanged. A nested canvas that does not override sorting keeps an
 * empty list, because its graphics are listed by a canvas further out. FitToCamera works apart
 * from this and needs a camera set on the canvas itself.
 */
#include "engine/canvas/Canvas.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Canvases.h"
#include "engine/canvas/CutOut.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/Layouts.h"
#include "engine/canvas/RectMask.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/Screen.h"

namespace Engine {

void Canvas::SetCamera(Ref<Camera> camera) {
  _camera = camera;
  FitToCamera();
}

void Canvas::OnSwitched(bool enabled) {
  Renderer::OnSwitched(enabled);
  auto& canvases = Canvases::Current()._canvases;
  // The list holds plain pointers, so a canvas must leave it when it is switched off.
  enabled ? canvases.push_back(this) : (void)std::erase(canvases, this);
  Layouts::MarkHierarchyChanged();
  if (enabled) FitToCamera();
}

void Canvas::SetOverridesSorting(bool overrides) {
  if (overrides == _overridesSorting) return;
  _overridesSorting = overrides;
  Layouts::MarkHierarchyChanged();
}

Canvas* Canvas::Outer() const {
  const Object* parent = GetObject().Parent();
  return parent ? parent->GetInParents<Canvas>() : nullptr;
}

Camera* Canvas::GetCamera() const {
  // _outermost is a cached result of Refresh and may be outdated or null before it.
  Refresh();
  return _outermost->_camera.Get();
}

void Canvas::FitToCamera() {
  RectTransform& rect = RectTransform::Of(GetObject());
  Camera* own = _camera.Get();
  if (!own) return;
  const Vec2 screen = Screen::Current().Size();
  rect.SetAnchor({0.5f, 0.5f});
  rect.SetPivot({0.5f, 0.5f});
  rect.SetSize(screen);
  const Transform& cameraTransform = own->GetTransform();
  // World units per canvas unit: with a half width of 5.4 and a screen width of 1080, the scale is
  // 10.8 / 1080 = 0.01.
  const float scale = 2 * own->HalfSize().x / screen.x;
  const Transform* parent = rect.Parent();
  const float outer = parent ? parent->WorldScale().x : 1;
  // The parent's scale is divided out, so under a parent scaled by 2 the local scale becomes
  // 0.005. A parent scale of zero is left out to avoid dividing by it.
  rect.SetLocalScale(outer > 0 ? scale / outer : scale);
  rect.SetRotation(cameraTransform.Rotation());
  rect.SetPosition(cameraTransform.Position() + cameraTransform.Rotation() * Vec3(0, 0, distance));
}

Rect Canvas::Bounds() const {
  return {-1e9f, -1e9f, 2e9f, 2e9f};  // graphics may extend beyond the rectangle and are culled individually
}

bool Canvas::IsSeenBy(const Camera& by) const {
  Refresh();
  if (_isHidden || IsPartOfOuter()) return false;
  const Camera* own = _outermost->_camera.Get();
  // A canvas with a camera is seen by that one only; without one, the layer of the object decides.
  return own ? own == &by : by.Shows(GetObject().Layer());
}

void Canvas::Refresh() const {
  if (_listedVersion == Layouts::HierarchyVersion()) return;
  _listedVersion = Layouts::HierarchyVersion();
  _items.clear();
  _groups.clear();
  _masks.clear();
  _outermost = this;
  _outer = nullptr;
  _isHidden = !IsEnabled();
  // The alpha of enclosing groups applies too, starting with the outermost.
  std::vector<const CanvasGroup*> around;
  // The walk goes from the inside out: the first canvas found is the direct outer one, and the
  // last one found remains as the outermost.
  for (const Object* at = GetObject().Parent(); at; at = at->Parent()) {
    const Canvas* canvas = at->Get<Canvas>();
    if (canvas) {
      if (!_outer) _outer = canvas;
      _outermost = canvas;
      _isHidden |= !canvas->IsEnabled();
    }
    const CanvasGroup* group = at->Get<CanvasGroup>();
    if (group && group->IsEnabled()) around.push_back(group);
  }
  if (IsPartOfOuter() || _isHidden) return;
  // Group 0 has no source and a fixed alpha of 1, so that graphics without any group still have a
  // valid index.
  _groups.push_back({nullptr, -1, 1});
  // Running backwards puts the outermost group first. With A inside B, B gets index 1 with outer
  // 0, and A gets index 2 with outer 1. Draw needs outer groups to come before inner ones.
  for (std::size_t i = around.size(); i-- > 0;) _groups.push_back({around[i], static_cast<int>(_groups.size()) - 1, 1});
  List(GetObject(), static_cast<int>(_groups.size()) - 1, -1, this);
}

void Canvas::List(const Object& object, int group, int mask, const Canvas* nearest) const {
  if (!object.IsActive()) return;
  bool isLayer = false, hasGraphics = false;
  int innerMask = mask;
  for (const auto& component : object.Components()) {
    if (dynamic_cast<const Graphic*>(component.get())) {
      // Graphics are only noted here and listed after the loop, since a group that comes later
      // among the components still applies to them.
      hasGraphics = true;
      continue;
    }
    const auto* canvas = dynamic_cast<const Canvas*>(component.get());
    if (canvas && canvas != this) {
      // Leaves out the whole subtree: a canvas that overrides sorting lists it itself, and a
      // disabled one must not show it.
      if (canvas->_overridesSorting || !canvas->IsEnabled()) return;
      nearest = canvas;
    }
    if (!component->IsEnabled()) continue;
    if (const auto* found = dynamic_cast<const CanvasGroup*>(component.get())) {
      _groups.push_back({found, group, 1});
      group = static_cast<int>(_groups.size()) - 1;
    } else if (const auto* cuts = dynamic_cast<const RectMask*>(component.get())) {
      _masks.push_back({cuts, mask});
      // Only the children get the new mask; graphics on the same object keep the outer one.
      innerMask = static_cast<int>(_masks.size()) - 1;
    } else if (dynamic_cast<const CutOutLayer*>(component.get())) {
      isLayer = true;
    }
  }
  // The layer encloses the object's own graphics and all its descendants, so its end is added
  // after the children.
  if (isLayer) _items.push_back({Item::BeginsLayer, group, mask});
  if (hasGraphics)
    for (const auto& component : object.Components())
      if (auto* graphic = dynamic_cast<Graphic*>(component.get()); graphic && graphic->IsEnabled())
        _items.push_back({Item::Draws, group, mask, graphic, nearest});
  if (object.ChildCount() > 0) {
    if (innerMask != mask) _items.push_back({Item::BeginsMask, group, innerMask});
    for (int i = 0; i < object.ChildCount(); ++i) List(object.Child(i), group, innerMask, nearest);
    if (innerMask != mask) _items.push_back({Item::EndsMask, group, innerMask});
  }
  if (isLayer) _items.push_back({Item::EndsLayer, group, mask});
}

void Canvas::Draw(DrawList& list) {
  Refresh();
  // One pass is enough because an outer group has the lower index and is already computed. Alphas
  // are read on each draw, so changing one needs no rebuild. Two nested groups at 0.5 give 0.25.
  for (Group& group : _groups)
    if (group.Source)
      group.Alpha = Clamp01(group.Source->alpha) *
                    (group.Source->ignoresOuterGroups ? 1 : _groups[static_cast<std::size_t>(group.Outer)].Alpha);
  for (const Item& item : _items) {
    switch (item.What) {
      case Item::BeginsMask:
        list.PushClip(_masks[static_cast<std::size_t>(item.Mask)].Source->GetRect().WorldBounds());
        break;
      case Item::EndsMask: list.PopClip(); break;
      case Item::BeginsLayer: list.BeginLayer(); break;
      case Item::EndsLayer: list.EndLayer(); break;
      case Item::Draws: {
        Color tint = item.Drawn->color;
        tint.a *= _groups[static_cast<std::size_t>(item.Group)].Alpha;
        if (tint.a > 0) Guarded([&] { item.Drawn->Draw(list, tint); });
      }
    }
  }
}

}  // namespace Engine
