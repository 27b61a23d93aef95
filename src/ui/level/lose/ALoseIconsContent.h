#pragma once
#include <vector>

#include "engine/canvas/Image.h"
#include "engine/data/CurveOf.h"
#include "engine/tween/Ease.h"
#include "engine/tween/Tween.h"
#include "ui/level/lose/ALoseContent.h"

// Base of the lose contents that show a row of up to three pulsing icons.
class ALoseIconsContent : public ALoseContent {
 public:
  std::vector<Ref<Engine::Image>> childrenImages;  // a single icon stays where the template has it
  std::vector<Ref<Object>> twoPiecePositions, threePiecePositions;
  float duration = 0.3f, delay = 0.2f;
  Engine::Ease ease = Engine::Ease::OutBack;

  void OnCreated() override;

 protected:
  Engine::Sequence Show(int count) override;

 private:
  void StartIdleLoop(int count);

  std::vector<Vec3> _initialPositions;

  BOOST_DESCRIBE_CLASS(ALoseIconsContent, (ALoseContent),
                       (childrenImages, twoPiecePositions, threePiecePositions, duration, delay, ease), (), ())
};
