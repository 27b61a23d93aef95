#pragma once

// A tutorial of a level.
class TutorialBase {
 public:
  // One step as the level describes it.
  struct Meta {
    virtual ~Meta() = default;
  };
};
