#include <vector>

#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/utils/Looks.h"
#include "guidance/audio/AudioManager.h"
#include "meta/rewards/DoubleRewardsManager.h"
#include "meta/rewards/MenuRewardControllerBase.h"
#include "meta/rewards/floating/AFloatingRewardControllerBase.h"
#include "meta/rewards/items/MenuParticleManager.h"
#include "ui/menu/home/DoubleBoostMenuItemAnimator.h"
#include "ui/menu/home/MainMenuPanel.h"

namespace {

// Starts the floating reward controllers of the event buttons one after the other, and waits for all of them. Under
// the double-rewards boost it sends a trail from the boost's indicator to each event that is doubled.
class FloatingRewardsMenuController : public MenuRewardControllerBase {
 public:
  Ref<Object> particlesParent;
  std::vector<MenuRewardsType> showingOrderList;

  void ToggleInterrupted(bool toggle) override;

 protected:
  void OnShow() override;
  void OnHide() override;

 private:
  using Controller = AFloatingRewardControllerBase;

  std::vector<Controller*> Controllers() const;
  void Start(Controller& controller, int place, bool isSingle);
  void FireDoubleBoosterParticleToTarget(Controller& controller);
  void OnFloatingRewardsCompleted(Controller& controller, const Controller::Data&);

  static constexpr Vec3 ParticleStartOffset{0.2f, -0.4f};
  std::vector<Ref<Engine::ParticleGraphic>> _cachedTrailParticles;
  int _runningControllers = 0;

  BOOST_DESCRIBE_CLASS(FloatingRewardsMenuController, (MenuRewardControllerBase), (particlesParent, showingOrderList),
                       (), ())
};
ENGINE_COMPONENT(FloatingRewardsMenuController);

// Event buttons are created later than this component, so their controllers are looked up at each use.
std::vector<AFloatingRewardControllerBase*> FloatingRewardsMenuController::Controllers() const {
  std::vector<Controller*> controllers;
  for (const MenuRewardsType type : showingOrderList)
    if (Controller* controller = Controller::Find(type)) controllers.push_back(controller);
  return controllers;
}

void FloatingRewardsMenuController::ToggleInterrupted(bool toggle) {
  for (Controller* controller : Controllers()) controller->ToggleInterrupted(toggle);
  MenuRewardControllerBase::ToggleInterrupted(toggle);
}

void FloatingRewardsMenuController::OnShow() {
  const MenuRewardsType type = DataAs<FloatingRewardsData>().MenuRewardsType;
  const bool isSingle = type != MenuRewardsType::FloatingRewards;
  std::vector<Controller*> controllers = Controllers();
  std::erase_if(controllers, [&](const Controller* each) {
    return (isSingle && each->FloatingRewardType() != type) || !each->GetObject().IsActive() || !each->CanShowRewards();
  });
  _runningControllers = std::ssize(controllers);
  if (controllers.empty()) return FinishController();
  int place = 0;
  for (Controller* controller : controllers) Start(*controller, ++place, isSingle);
}

void FloatingRewardsMenuController::Start(Controller& controller, int place, bool isSingle) {
  controller.ControllerCompleteCallback.Add(this, &FloatingRewardsMenuController::OnFloatingRewardsCompleted);
  const auto data = std::static_pointer_cast<FloatingRewardsData>(cachedData);
  const bool isDoubled = controller.CanBeAffectedFromDoubleBoost() && DoubleRewardsManager::WasLastLevelDoubled() &&
                         MainMenuPanel::GetDoubleBoosterMenuItem() && data->LastLevelSuccess;
  if (isSingle && !isDoubled) return controller.Show(data);
  const Action<> start(&controller, [this, &controller, data, isDoubled] {
    if (!isDoubled) return controller.Show(data);
    controller.ShowBeforeDoublingFadeInAnimation(
        data, WhileShown([this, &controller] { FireDoubleBoosterParticleToTarget(controller); }));
  });
  const float gap = ConstantsManager::UIAnimationConstants().floatingRewardsParallelBeginGap;
  Game::Common::Utils::DelayedCall(static_cast<float>(place) * gap, start, GroupId(), false);
}

void FloatingRewardsMenuController::FireDoubleBoosterParticleToTarget(Controller& controller) {
  const Object* indicator = MainMenuPanel::GetDoubleBoosterMenuItem();
  if (!indicator) return controller.ShowAfterDoublingFadeInAnimation();
  const Game::Common::UIAnimationConstants& constants = ConstantsManager::UIAnimationConstants();
  const Ref<Engine::Label>& text = controller.RewardAmountText();
  const Vec3 start = indicator->GetTransform().Position() + ParticleStartOffset;
  const Vec3 end = (text ? text->GetTransform() : controller.GetTransform()).Position();
  const Vec2 way = end - start;
  const Vec2 side = Normalized(Vec2(-way.y, way.x)) * (start.x > end.x ? -1.0f : 1.0f);
  const Vec3 middle = (start + end) / 2 + Vec3(side * constants.doubleBoostProjectileArcRadius);

  const auto burst = [this](Vec3 position, Game::Audio::AudioEnum sound) {
    MenuParticleManager::PlayParticleAtPosition(MenuParticleType::Star_Burst_Small, *particlesParent, position, -1, {},
                                                GroupId());
    AudioManager::Play(sound);
  };
  burst(start, Game::Audio::AudioEnum::DoubleBoosterOut);
  if (DoubleBoostMenuItemAnimator* animator = MainMenuPanel::GetDoubleBoostMenuItemAnimator()) animator->PunchScale();

  const Ref<Engine::ParticleGraphic> trail = _cachedTrailParticles.emplace_back(
      MenuParticleManager::GetUIParticleFromPool(MenuParticleType::Star_Rod_Heavy, *particlesParent));
  Game::Common::PlayAtPosition(*trail, start);
  Engine::Tweens::NewSequence()
      .Append(Engine::Tweens::Path(trail->GetObject(), {{0, -4.5f, start.z}, middle, end},
                                   Length(way) / constants.doubleBoostProjectileSpeed, Engine::PathShape::Smooth, 10)
                  .SetEase(Engine::Ease::InOutSine))
      .AppendCall(&controller,
                  [&controller, burst, trail, end] {
                    trail->Stop();
                    burst(end, Game::Audio::AudioEnum::DoubleBoosterIn);
                    controller.ShowAfterDoublingFadeInAnimation();
                  })
      .AppendInterval(0.4f)
      .OnComplete(this,
                  [this, trail] {
                    std::erase(_cachedTrailParticles, trail);
                    MenuParticleManager::ReturnUIParticleToPool(trail);
                  })
      .SetId(this);
}

void FloatingRewardsMenuController::OnFloatingRewardsCompleted(Controller& controller, const Controller::Data&) {
  controller.ControllerCompleteCallback.Remove(this, &FloatingRewardsMenuController::OnFloatingRewardsCompleted);
  if (--_runningControllers == 0) FinishController();
}

void FloatingRewardsMenuController::OnHide() {
  Engine::Tweens::Kill(this);
  MicroDelayedCall::FinishGroupInstantly(GroupId());
  for (const auto& trail : std::exchange(_cachedTrailParticles, {})) MenuParticleManager::ReturnUIParticleToPool(trail);
  for (Controller* controller : Controllers()) {
    controller->ControllerCompleteCallback.Remove(this, &FloatingRewardsMenuController::OnFloatingRewardsCompleted);
    controller->Hide();
  }
}

}  // namespace
