#pragma once

namespace Engine {

// An interface for components with a preferred size: texts, images, layouts. A negative value means no preference.
class ContentSize {
 public:
  virtual ~ContentSize() = default;
  virtual float ContentWidth() { return -1; }
  virtual float ContentHeight() { return -1; }  // at the current width
};

}  // namespace Engine
