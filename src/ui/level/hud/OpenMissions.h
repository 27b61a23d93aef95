#pragma once
#include "foundation/Names.h"

// Shows what the current level still needs, on one tile for each mission.
class OpenMissions : public Component {
 public:
  std::vector<Ref<Object>> tiles;  // those without a mission are hidden

  void Show();

 private:
  BOOST_DESCRIBE_CLASS(OpenMissions, (Component), (tiles), (), ())
};
