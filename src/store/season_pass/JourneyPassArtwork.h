#pragma once
#include <vector>

#include "engine/particles/ParticleGraphic.h"
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

// The moving part of the season pass's header: a plane flies past the departure boards, which then name the next
// cities.
class JourneyPassArtwork : public Component {
 public:
  Ref<Object> planeImageRectTransform, planeImageStartTransform, planeImageEndTransform;
  std::vector<Ref<Engine::ParticleGraphic>> planeUiParticles;
  Ref<Engine::ParticleGraphic> shineUiParticle;
  std::vector<Ref<Engine::Label>> screenTexts;

  void PlayArtworkAnimations();
  void StopArtworkAnimations();

 private:
  void ChangeCityNames();
  void ShowScrambled(std::size_t screen, const std::string& city, float part);

  Engine::Sequence _planeSequence;
  std::vector<Engine::Tween> _nameTweens;
  std::size_t _nextCity = 0;

  BOOST_DESCRIBE_CLASS(JourneyPassArtwork, (Component),
                       (planeImageRectTransform, planeImageStartTransform, planeImageEndTransform, planeUiParticles,
                        shineUiParticle, screenTexts),
                       (), ())
};
