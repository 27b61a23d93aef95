#pragma once
#include <cstdint>
#include <vector>

#include "engine/canvas/RectTransform.h"
#include "engine/frame/Loop.h"

namespace Engine {

class Layout;

// Runs the layouts that are marked dirty, once per frame before drawing.
class Layouts : public Service {
 public:
  explicit Layouts(Loop& loop);
  static Layouts& Current() { return Loop::Of<Layouts>(); }

  void Mark(RectTransform& rect);
  void MarkContent(RectTransform& rect);  // marks it only if its object has a layout

  // Runs the dirty layouts immediately: all of them, or those of one object and its descendants.
  void Rebuild();
  void Rebuild(Object& object);

  // A counter of changes to the UI hierarchy. Canvases rebuild their item lists only when it changes.
  static std::uint64_t HierarchyVersion();
  static void MarkHierarchyChanged();

 private:
  friend class Layout;

  struct Marked {
    Ref<Object> Target;
    int Depth;
  };
  void MarkChanged(const Object* top);
  void Arrange(const Object* top);

  std::vector<Layout*> _layouts;  // the enabled layouts
  std::vector<Marked> _marked, _arranging;
};

}  // namespace Engine
