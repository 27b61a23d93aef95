#pragma once

namespace Engine {

// What knows how large it would like to be: texts, images, layouts. Negative: no wish.
class ContentSize {
 public:
  virtual ~ContentSize() = default;
  virtual float ContentWidth() { return -1; }
  virtual float ContentHeight() { return -1; }  // at the width it has now
};

}  // namespace Engine
