#pragma once
#include <array>

#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "meta/rewards/MenuRewardsData.h"

// The pooled picture of a reward: its icon, with the amount on a banner or as plain text below it.
class BaseRewardItemContainer : public Component {
 public:
  Ref<Engine::Image> image, infIcon, amountBg, amountFront;
  Ref<Engine::Image> japaneseSunImage;  // rays behind the icon, hidden until a caller shows them
  Ref<Engine::Label> amountText, countTextWithoutBanner, amountBottomDisplayAmountText;
  Ref<Object> amountBottomDisplayContainer, amountBottomDisplayInfinityImageGo;
  bool overrideRewardIconPositionForBottomDisplay = false;
  float rewardIconTopOffset = 0, rewardIconBottomOffset = 0;

  bool IsInUse() const { return _isInUse; }
  bool IsTimed() const { return _isTimed; }

  void Initialize();                                                     // once, after creation
  void Configure(EventRewardType rewardType, int amount, bool isTimed);  // a timed amount is in minutes
  void ResetItem();

  // When a fade ends or is killed, everything but the icon is opaque again.
  Engine::Tween Fade(bool fadesIn, float duration);
  Engine::Tween Fade(float endValue, float duration);
  Engine::Tween FadeInfosOut(float duration);
  void FadeOutInstantly();
  Engine::Tween ScaleTween();  // an endless pulse
  void StopScaleTween() { _scaleTween.Kill(); }

  void ToggleRays(bool isShown) { japaneseSunImage->GetObject().SetActive(isShown); }
  void ToggleAmount(bool isShown);
  void ArrangeRewardVisualWithoutBannerDisplay();
  void ArrangeRewardVisualWithoutBannerDisplayAndInfinitySymbol();
  void SetAmountBottomDisplayAmountText(const std::string& text) { amountBottomDisplayAmountText->text = text; }

 private:
  std::array<Engine::Graphic*, 7> InfoElements() const;
  void SetInfoAlpha(float alpha);
  Engine::Sequence FadeInfos(float endValue, float duration);
  Engine::Tween FadeAll(float endValue, float duration);

  Engine::Tween _scaleTween, _fadeSequence, _fadeInfosSequence;
  EventRewardType _eventRewardType = EventRewardType::None;
  int _amount = 0;
  bool _isTimed = false, _isInUse = false;
  Vec2 _imageInitialOffsetMin, _imageInitialOffsetMax, _imageInitialAnchorMin, _imageInitialAnchorMax;

  BOOST_DESCRIBE_CLASS(BaseRewardItemContainer, (Component),
                       (image, infIcon, amountBg, amountFront, japaneseSunImage, amountText, countTextWithoutBanner,
                        amountBottomDisplayAmountText, amountBottomDisplayContainer, amountBottomDisplayInfinityImageGo,
                        overrideRewardIconPositionForBottomDisplay, rewardIconTopOffset, rewardIconBottomOffset),
                       (), ())
};
