#pragma once
#include "engine/tween/Tween.h"
#include "meta/rewards/items/BaseRewardItemContainer.h"

// Carries one reward across the screen. It borrows its picture from the menu pool and gives it back when it lands or
// is reset. Screens also use it as a static reward display: put "rewards/RewardItem" into a template and initialize it.
class BaseRewardAnimationUIItem : public Component {
 public:
  Event<BaseRewardAnimationUIItem&> OnReachedTarget;  // cleared by ResetItem
  Ref<BaseRewardItemContainer> RewardVisual;
  Engine::Sequence MoveSequence;
  bool IsInUse = false;
  bool IsFirstCreated = false;  // for callers that treat the first item of a batch differently

  ::EventRewardType EventRewardType() const { return _eventRewardType; }
  int Amount() const { return _amount; }
  bool IsTimed() const { return _isTimed; }
  bool HasRewardVisual() const { return static_cast<bool>(RewardVisual); }

  virtual void Initialize(::EventRewardType rewardType, int amount, bool isTimed);
  virtual void FireReachedTargetEvent();
  virtual Engine::Tween FloatAroundTween();  // an endless drift; none while the flow blocks idle animations
  virtual void ResetItem();
  virtual void ResetItemCompleted();
  void StopIdleAnimations();

  Engine::Tween Fade(bool fadesIn, float duration) { return RewardVisual->Fade(fadesIn, duration); }
  Engine::Tween Fade(float endValue, float duration) { return RewardVisual->Fade(endValue, duration); }
  Engine::Tween FadeInfosOut(float duration) { return RewardVisual->FadeInfosOut(duration); }
  void FadeOutInstantly() { RewardVisual->FadeOutInstantly(); }
  Engine::Tween ScaleTween() { return RewardVisual->ScaleTween(); }
  void ToggleAmount(bool isShown) { RewardVisual->ToggleAmount(isShown); }
  void ArrangeRewardVisualWithoutBannerDisplay() { RewardVisual->ArrangeRewardVisualWithoutBannerDisplay(); }
  void ArrangeRewardVisualWithoutBannerDisplayForNonTimedReward() {
    if (!RewardVisual->IsTimed()) ArrangeRewardVisualWithoutBannerDisplay();
  }
  void ArrangeRewardVisualWithoutBannerDisplayAndInfinitySymbol() {
    RewardVisual->ArrangeRewardVisualWithoutBannerDisplayAndInfinitySymbol();
  }
  void SetAmountBottomDisplayAmountText(const std::string& text) {
    RewardVisual->SetAmountBottomDisplayAmountText(text);
  }
  void ArrangeAsLivesRefill() {  // A lives reward is always presented as a full set of five.
    ArrangeRewardVisualWithoutBannerDisplay();
    SetAmountBottomDisplayAmountText("5");
  }

  void OnCreated() override { _initialScale = GetTransform().LocalScale(); }
  void OnDisabled() override { _floatAroundTween.Kill(); }

 protected:
  float disableInterval = 0;  // Seconds that a reset item stays active, so that its trail can fade.

 private:
  void ReturnVisual();

  ::EventRewardType _eventRewardType = ::EventRewardType::None;
  int _amount = 0;
  bool _isTimed = false;
  Engine::Tween _floatAroundTween, _disableCall;
  Vec3 _initialScale{1, 1, 1};

  BOOST_DESCRIBE_CLASS(BaseRewardAnimationUIItem, (Component), (), (), ())
};

using RewardAnimationItems = std::vector<Ref<BaseRewardAnimationUIItem>>;
