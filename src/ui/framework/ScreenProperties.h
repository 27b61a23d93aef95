#pragma once

// What a screen is opened with. It travels by shared pointer to this base, since only the opener and the screen know
// its kind.
class ScreenProperties {
 public:
  virtual ~ScreenProperties() = default;
};
