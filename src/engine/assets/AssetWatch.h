#pragma once
#include "engine/frame/Loop.h"

namespace Engine {

// For development: looks once a second for changed templates and art, and uses them in the running game.
class AssetWatch : public Service {
 public:
  explicit AssetWatch(Loop& loop);

 private:
  void Check();

  double _nextCheck = 0;
};

}  // namespace Engine
