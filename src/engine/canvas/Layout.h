#pragma once
#include "engine/base/Describe.h"
#include "engine/canvas/ContentSize.h"
#include "engine/canvas/RectTransform.h"

namespace Engine {

// The base class of components that position or size rectangles. A layout runs again when its fields, its size, its
// children or their sizes change.
class Layout : public Component, public ContentSize {
 public:
  RectTransform& GetRect() const { return GetObject().GetRect(); }

  // Lays out this object and its descendants immediately instead of before the next draw.
  void Rebuild();
  void Mark();

 protected:
  friend class Layouts;
  virtual void Arrange() = 0;
  // Returns whether a field has changed since the last call.
  virtual bool HasChanged() { return false; }
  void OnSwitched(bool enabled) override;

 private:
  BOOST_DESCRIBE_CLASS(Layout, (Component), (), (), ())
};

}  // namespace Engine
