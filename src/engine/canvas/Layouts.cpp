/*
 * Keeps a list of marked rectangles and arranges them until no marks are left or the round limit
 * is reached. Before each rebuild, the enabled layouts are asked whether their fields changed. A
 * layout registers itself here when it is switched on, and the static version counter tells
 * canvases when the hierarchy differs.
 */
#include "engine/canvas/Layouts.h"

#include <algorithm>

#include "engine/canvas/Layout.h"

namespace Engine {

namespace {
std::uint64_t hierarchyVersion = 1;

int DepthOf(const Object& object) {
  int depth = 0;
  for (const Object* at = object.Parent(); at; at = at->Parent()) ++depth;
  return depth;
}
}  // namespace

std::uint64_t Layouts::HierarchyVersion() { return hierarchyVersion; }
void Layouts::MarkHierarchyChanged() { ++hierarchyVersion; }

Layouts::Layouts(Loop& loop) : Service(loop) {
  loop.In(Phase::Layout).Add(this, [this] { Rebuild(); });
}

void Layouts::Mark(RectTransform& rect) {
  // The flag keeps a rectangle from being queued twice; Arrange clears it.
  if (rect._isMarked) return;
  rect._isMarked = true;
  _marked.push_back({rect.GetObject(), DepthOf(rect.GetObject())});
}

void Layouts::MarkContent(RectTransform& rect) {
  if (rect._isLaidOut) Mark(rect);
}

void Layouts::Rebuild() {
  MarkChanged(nullptr);
  Arrange(nullptr);
}

void Layouts::Rebuild(Object& object) {
  MarkChanged(&object);
  Arrange(&object);
}

void Layouts::MarkChanged(const Object* top) {
  for (std::size_t i = 0; i < _layouts.size(); ++i) {
    Layout& layout = *_layouts[i];
    if (top && &layout.GetObject() != top && !layout.GetObject().IsBelow(*top)) continue;
    // The mark must follow at once: HasChanged may already have taken a new snapshot and will then
    // not report this change again.
    if (layout.HasChanged()) Mark(layout.GetRect());
  }
}

// The innermost layouts run first, because outer ones depend on their sizes. A change marks other layouts dirty, so
// this repeats until all are stable; the round limit stops layouts that contradict each other.
void Layouts::Arrange(const Object* top) {
  for (int round = 0; round < 16 && !_marked.empty(); ++round) {
    _arranging.clear();
    const auto isInScope = [top](const Marked& m) {
      // Entries whose object is gone count as in scope, so any rebuild drops them.
      return !m.Target || !top || m.Target.Get() == top || m.Target->IsBelow(*top);
    };
    const auto rest =
        std::stable_partition(_marked.begin(), _marked.end(), [&](const Marked& m) { return !isInScope(m); });
    // Moved to a list of their own, since arranging can add new marks to _marked. Those out of
    // scope stay there for a later rebuild.
    _arranging.assign(rest, _marked.end());
    _marked.erase(rest, _marked.end());
    if (_arranging.empty()) return;
    std::stable_sort(_arranging.begin(), _arranging.end(),
                     [](const Marked& a, const Marked& b) { return a.Depth > b.Depth; });
    for (const Marked& marked : _arranging) {
      Object* object = marked.Target.Get();
      if (!object) continue;
      // Cleared before arranging, so that a change made by Arrange itself can queue the rectangle
      // again.
      object->GetRect()._isMarked = false;
      for (std::size_t i = 0; i < object->Components().size(); ++i)
        if (auto* layout = dynamic_cast<Layout*>(object->Components()[i].get()); layout && layout->IsEnabled())
          Guarded([layout] { layout->Arrange(); });
    }
  }
}

void Layout::Mark() {
  if (IsEnabled()) Layouts::Current().Mark(GetRect());
}

void Layout::Rebuild() {
  if (!IsEnabled()) return;
  Mark();
  Layouts::Current().Rebuild(GetObject());
}

void Layout::OnSwitched(bool enabled) {
  Layouts& layouts = Layouts::Current();
  RectTransform& rect = RectTransform::Of(GetObject());
  if (enabled) {
    layouts._layouts.push_back(this);
    rect._isLaidOut = true;
    layouts.Mark(rect);
  } else {
    std::erase(layouts._layouts, this);
    // Another enabled layout on the same object keeps the flag set; this one has already left the
    // list.
    rect._isLaidOut = std::any_of(layouts._layouts.begin(), layouts._layouts.end(),
                                  [this](Layout* other) { return &other->GetObject() == &GetObject(); });
  }
}

}  // namespace Engine
