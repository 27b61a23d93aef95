#pragma once

// A tutorial of a level.
class TutorialBase {
 public:
  // One step as the level describes it.
  struct Meta {
    virtual ~Meta() = 0;
  };
};

inline TutorialBase::Meta::~Meta() = default;
