#pragma once
#include <vector>

#include "ui/widgets/motion/FireworkSystem.h"

// The fireworks of a celebration screen: three bursts at once, then single ones at random for as long as it is shown.
class FireworkShow : public Component {
 public:
  Ref<FireworkSystem> fireworksSystemTemplate;  // its copies are pooled below this object
  float initialFireDelay = 0.8f;
  float fireworksFireMinInterval = 0.5f, fireworksFireMaxInterval = 1.2f;
  int fireworksPoolSize = 4;

  void Restart();

  void OnStarted() override;

 private:
  Engine::Task<> FireworksThread();
  FireworkSystem& GetFireworkSystemFromPool();
  FireworkSystem& AddNewItemToFireworksPool();

  std::vector<Ref<FireworkSystem>> _fireworksSystemPool;

  BOOST_DESCRIBE_CLASS(FireworkShow, (Component),
                       (fireworksSystemTemplate, initialFireDelay, fireworksFireMinInterval, fireworksFireMaxInterval,
                        fireworksPoolSize),
                       (), ())
};
