// The stars that fly from the currency bar to a task that is being bought.
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/particles/ParticleGraphic.h"
#include "engine/tween/Tweens.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/utils/Looks.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"
#include "meta/rewards/items/MenuParticleManager.h"
#include "ui/hud/CurrencyHudWidget.h"

using UI::FX::MetaStarForUseAnimation;

ENGINE_COMPONENT(MetaStarForUseAnimation);

namespace {

constexpr float StarFlightSeconds = 0.5f, StarLaunchInterval = 0.2f, StarLingerSeconds = 0.25f;
constexpr float StarShrinkScale = 0.72f, StarShrinkSeconds = 0.45f;
constexpr int StarsWithSound = 3;

// The first three points lie at quarters of the straight line and are moved sideways by the whole
// horizontal distance and a little more. From (0, 0) to (4, 8) the middle one is (2 - 4 - 0.4, 4),
// which is (-2.4, 4), so the star swings out before it turns to the target.
std::vector<Vec3> StarPath(Vec3 from, Vec3 to) {
  const auto bulge = [&](float part, float left) {
    return from + (to - from) * part + Vec3(from.x - to.x - left, 0, 0);
  };
  return {bulge(0.25f, 0.15f), bulge(0.5f, 0.4f), bulge(0.75f, 0.15f), to};
}

}  // namespace

void CurrencyHudWidget::PlayStarUseAnimation(int starCount, const Ref<Object>& target, const Action<>& onStep,
                                             const Action<>& onComplete) {
  // Each widget of this type listens to the request, and without this check each of them would fly
  // stars and call back.
  if (!useAsMenuRewardsAnimationReference) return;
  // The pool keeps its stars between requests and grows only when more are needed than ever
  // before.
  while (std::ssize(_metaStarForUseAnimations) < starCount) {
    Object& copy = useAnimationStartImageTemplate->GetObject().Copy(useAnimationStartImageContainer.Get());
    _metaStarForUseAnimations.push_back(copy.Get<MetaStarForUseAnimation>());
  }
  for (const Ref<MetaStarForUseAnimation>& star : _metaStarForUseAnimations) star->GetObject().SetActive(false);
  if (starCount < 1) return onComplete();  // the requester blocks input until it is called back
  // A count that still runs would write over the numbers that LowerStarText sets.
  _stars.FinishCounting();
  // Stars are taken from the end of the pool. The last to launch carries `onComplete`: of three,
  // it starts after 0.4 seconds, lands at 0.9 and is cleaned up at 1.15.
  for (int i = 0; i < starCount; ++i)
    FlyStar(*_metaStarForUseAnimations.rbegin()[i], i, target->GetTransform().Position(), onStep,
            i == starCount - 1 ? onComplete : Action<>());
}

void CurrencyHudWidget::FlyStar(MetaStarForUseAnimation& star, int number, Vec3 target, const Action<>& onArrived,
                                const Action<>& onGone) {
  Object& object = star.GetObject();
  Engine::Image& image = star.GetStarImage();
  // A star that has flown before is still at its old target and shrunken, so both are reset before
  // the path is computed from its position.
  object.GetTransform().SetLocalPosition({});
  image.GetTransform().SetLocalScale(1);
  object.SetActive(true);
  const Vec3 start = object.GetTransform().Position();
  const auto trail = MenuParticleManager::GetUIParticleFromPool(MenuParticleType::Star_Rod_Heavy, object);
  if (trail) Game::Common::PlayAtPosition(*trail, start);

  // Runs when the star's delay is over, so the number drops by one with each departure and not all
  // at once.
  const auto launch = [this, &image, number] {
    Engine::Tweens::Scale(image.GetObject(), StarShrinkScale, StarShrinkSeconds);
    LowerStarText();
    if (number < StarsWithSound) AudioManager::Play(Game::Audio::AudioEnum::StarSwoosh);
  };
  // Undoes what `arrive` did to the image, so that the star can be used again. `onGone` is an
  // empty action for all but the last star.
  const Action<> cleanUp(this, [&object, &image, trail, onGone] {
    MenuParticleManager::ReturnUIParticleToPool(trail);
    image.SetOn(true);
    object.SetActive(false);
    onGone();
  });
  const auto arrive = [this, &image, onArrived, cleanUp] {
    HapticManager::PlayEmphasisHaptic(0.2704f, 0.3181f);
    image.SetOn(false);
    onArrived();
    Game::Common::Utils::DelayedCall(StarLingerSeconds, cleanUp, DelayedCallGroup());
  };
  Engine::Tweens::Path(object, StarPath(start, target), StarFlightSeconds, Engine::PathShape::Smooth, 5)
      .SetDelay(static_cast<float>(number) * StarLaunchInterval)
      .OnStart(this, launch)
      .OnComplete(this, arrive);
}

// Works on the shown text, since the AmountCounter is not told of it. When the saved amount is
// lower than the counter's last one, its next step writes the saved amount. A text that is no
// number is left alone.
void CurrencyHudWidget::LowerStarText() {
  std::string& text = starAmount->text;
  if (const std::optional<int> shown = Engine::ParseNumber(text)) text = Engine::ToText(*shown - 1);
}
