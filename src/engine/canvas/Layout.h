#pragma once
#include "engine/base/Describe.h"
#include "engine/canvas/ContentSize.h"
#include "engine/canvas/RectTransform.h"

namespace Engine {

// Base of what places or sizes rectangles by itself. It does so again when its fields, its size, its children or their
// sizes have changed.
class Layout : public Component, public ContentSize {
 public:
  RectTransform& GetRect() const { return GetObject().GetRect(); }

  // Now, with everything below it, instead of before the next drawing.
  void Rebuild();
  void Mark();

 protected:
  friend class Layouts;
  virtual void Arrange() = 0;
  // Whether a field has another value than when it last arranged.
  virtual bool HasChanged() { return false; }
  void OnSwitched(bool enabled) override;

 private:
  BOOST_DESCRIBE_CLASS(Layout, (Component), (), (), ())
};

}  // namespace Engine
