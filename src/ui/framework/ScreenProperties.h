#pragma once

// Base of the data that a screen is opened with. It is passed as a shared pointer to this base, because only the opener
// and the screen know the actual type.
class ScreenProperties {
 public:
  virtual ~ScreenProperties() = default;
};
