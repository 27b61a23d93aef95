/*
 * Plays the opening of the rush popup. While a race is active, the base transition starts with an
 * empty callback, and the caller's callback waits for the end of the sequence kept in _slide. With
 * no active race, the base transition gets the callback directly and the rows are not moved.
 */
#include "engine/assets/RegisterComponent.h"
#include "engine/data/CurveOf.h"
#include "engine/tween/Tweens.h"
#include "events/rush/RushEventManager.h"
#include "events/rush/RushEventUIItem.h"
#include "ui/framework/BaseTransitionComponent.h"
#include "ui/framework/UIFrameHelper.h"

namespace {

// Opens the rush popup. During a race the rows slide in one after the other, and then the play button appears.
class RushEventPopupInTransition : public BaseTransitionComponent {
 public:
  Ref<Object> playersParentTransform, jointStatePlayButton;
  Engine::Ease playerMoveAnimationCurve, joinButtonAnimationCurve;

  void Animate(Transform& target, const Action<>& callWhenFinished) override {
    namespace Tweens = Engine::Tweens;
    // Ends a run that is still going before _slide is replaced, so that two sequences do not move
    // the same rows.
    _slide.Kill(true);
    if (!RushEventManager::IsRushEventActive()) return BaseTransitionComponent::Animate(target, callWhenFinished);
    BaseTransitionComponent::Animate(target, {});
    const auto rows = playersParentTransform->GetAllInChildren<RushEventUIItem>(true);
    // No sequence is built without rows, so the callback has to be called here.
    if (rows.empty()) return callWhenFinished();

    _slide = Tweens::NewSequence();
    // Start times grow by 0.05 per row: with five rows the last one starts at 0.4 and arrives at
    // 0.7, and the button then grows until 1.0.
    float delay = 0.2f;
    for (RushEventUIItem* row : rows) {
      Vec3 position = row->GetTransform().LocalPosition();
      position.x = UIFrameHelper::GetUIFrameCanvasWidth();
      row->GetTransform().SetLocalPosition(position);
      _slide.Insert(delay, Tweens::MoveLocalX(row->GetObject(), 0, 0.3f).SetEase(playerMoveAnimationCurve));
      delay += 0.05f;
    }
    jointStatePlayButton->GetTransform().SetLocalScale(0.0f);
    _slide.Append(Tweens::Scale(jointStatePlayButton, 1, 0.3f).SetEase(joinButtonAnimationCurve));
    EndWith(_slide, callWhenFinished);
  }

 private:
  Engine::Sequence _slide;

  BOOST_DESCRIBE_CLASS(RushEventPopupInTransition, (BaseTransitionComponent),
                       (playersParentTransform, jointStatePlayButton, playerMoveAnimationCurve,
                        joinButtonAnimationCurve),
                       (), ())
};
ENGINE_COMPONENT(RushEventPopupInTransition);

}  // namespace
