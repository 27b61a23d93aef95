#pragma once
#include <cstdint>
#include <vector>

#include "engine/canvas/RectTransform.h"
#include "engine/frame/Loop.h"

namespace Engine {

class Layout;

// Arranges what was marked, once a frame before drawing.
class Layouts : public Service {
 public:
  explicit Layouts(Loop& loop);
  static Layouts& Current() { return Loop::Of<Layouts>(); }

  void Mark(RectTransform& rect);
  void MarkContent(RectTransform& rect);  // when a layout stands on it

  // Now instead of before drawing: everything, or one object with all below it.
  void Rebuild();
  void Rebuild(Object& object);

  // Counts the changes of what stands below rectangles, so that canvases list their graphics anew only then.
  static std::uint64_t Order();
  static void NoteNewOrder();

 private:
  friend class Layout;

  struct Marked {
    Ref<Object> Target;
    int Depth;
  };
  void MarkChanged(const Object* top);
  void Arrange(const Object* top);

  std::vector<Layout*> _layouts;  // those that are enabled
  std::vector<Marked> _marked, _arranging;
};

}  // namespace Engine
