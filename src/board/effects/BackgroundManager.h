#pragma once
#include <vector>

#include "engine/base/Describe.h"
#include "engine/objects/Component.h"
#include "foundation/Names.h"

// The tiles under the pieces; none as yet.
class BackgroundManager : public Component {
 public:
  void CreateBackground(const std::vector<std::vector<bool>>& /*isActiveMatrix*/, Object* /*parent*/) {}
  void ChangeDarkeningState(bool /*isDark*/) {}
  void ChangeBackgroundColorToDefault() {}

  BOOST_DESCRIBE_CLASS(BackgroundManager, (Component), (), (), ())
};
