/*
 * Decides whether an object may react or be touched by walking from it to the root, where the
 * first enabled group that forbids it settles the answer.
 */
#include "engine/canvas/CanvasGroup.h"

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layouts.h"

namespace Engine {

namespace {
template <class Test>
bool HoldsForAll(const Object& object, Test test) {
  for (const Object* at = &object; at; at = at->Parent()) {
    const CanvasGroup* group = at->Get<CanvasGroup>();
    if (group && group->IsEnabled()) {
      if (!test(*group)) return false;
      if (group->ignoresOuterGroups) return true;
    }
    // Tested after the group, so a group on the same object as the canvas still counts.
    const Canvas* canvas = at->Get<Canvas>();
    if (canvas && canvas->OverridesSorting()) return true;
  }
  return true;
}
}  // namespace

bool CanvasGroup::AreInteractable(const Object& object) {
  return HoldsForAll(object, [](const CanvasGroup& group) { return group.interactable; });
}
bool CanvasGroup::TakeTouches(const Object& object) {
  return HoldsForAll(object, [](const CanvasGroup& group) { return group.takesTouches; });
}

// Canvases list only enabled groups, so switching one must trigger a rebuild.
void CanvasGroup::OnSwitched(bool) { Layouts::MarkHierarchyChanged(); }

}  // namespace Engine
