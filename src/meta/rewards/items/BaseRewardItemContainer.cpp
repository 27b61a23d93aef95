#include "meta/rewards/items/BaseRewardItemContainer.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/canvas/CanvasTweens.h"
#include "foundation/utils/DisplayTexts.h"
#include "meta/rewards/RewardSpriteManager.h"

ENGINE_COMPONENT(BaseRewardItemContainer);

namespace {

std::string RewardAmountText(EventRewardType type, int amount, bool isTimed) {
  if (isTimed) {
    const std::chrono::minutes time(amount);
    return amount > 59 ? Game::Common::ToDisplayTimeWithMaximumHour(time) : Game::Common::ToDisplayTimeWithDay(time, 1);
  }
  const bool isBare = type == EventRewardType::Gold || type == EventRewardType::MaxHealth;
  return isBare ? Game::Common::ToStoreAmountDisplayString(amount) : Format("x{0}", amount);
}

}  // namespace

void BaseRewardItemContainer::Initialize() {
  const Engine::RectTransform& icon = image->GetRect();
  _imageInitialOffsetMin = icon.OffsetMin();
  _imageInitialOffsetMax = icon.OffsetMax();
  _imageInitialAnchorMin = icon.AnchorMin();
  _imageInitialAnchorMax = icon.AnchorMax();
}

void BaseRewardItemContainer::Configure(EventRewardType rewardType, int amount, bool isTimed) {
  _eventRewardType = rewardType;
  _amount = amount;
  _isTimed = isTimed;
  image->sprite = RewardSpriteManager::GetRewardSprite(rewardType);
  countTextWithoutBanner->GetObject().SetActive(false);
  GetObject().GetRect().Fill();
  infIcon->GetObject().SetActive(isTimed && rewardType != EventRewardType::DoubleBoosterTimed &&
                                 rewardType != EventRewardType::UnlimitedHealthBooster);
  amountText->text = RewardAmountText(rewardType, amount, isTimed);
  _isInUse = true;
  GetObject().SetActive(true);
}

void BaseRewardItemContainer::ResetItem() {
  _isInUse = false;
  _fadeSequence.Kill();
  _fadeInfosSequence.Kill();
  _scaleTween.Kill();
  GetTransform().SetLocalScale(1);
  GetTransform().SetLocalAngle(0);
  ToggleAmount(true);
  GetObject().SetActive(false);
  image->SetAlpha(1);
  SetInfoAlpha(1);
  image->GetRect().SetAnchors(_imageInitialAnchorMin, _imageInitialAnchorMax);
  image->GetRect().SetOffsets(_imageInitialOffsetMin, _imageInitialOffsetMax);
  amountBottomDisplayContainer->SetActive(false);
  ToggleRays(false);
}

std::array<Engine::Graphic*, 7> BaseRewardItemContainer::InfoElements() const {
  return {amountText.Get(),
          countTextWithoutBanner.Get(),
          amountBg.Get(),
          amountFront.Get(),
          infIcon.Get(),
          amountBottomDisplayAmountText.Get(),
          amountBottomDisplayInfinityImageGo->Get<Engine::Graphic>()};
}

void BaseRewardItemContainer::SetInfoAlpha(float alpha) {
  for (Engine::Graphic* element : InfoElements()) element->SetAlpha(alpha);
}

Engine::Sequence BaseRewardItemContainer::FadeInfos(float endValue, float duration) {
  const Engine::Sequence fade = Engine::Tweens::NewSequence();
  for (Engine::Graphic* element : InfoElements()) fade.Insert(0, Engine::Tweens::Fade(*element, endValue, duration));
  return fade.OnKill(this, [this] { SetInfoAlpha(1); });
}

Engine::Tween BaseRewardItemContainer::FadeAll(float endValue, float duration) {
  _fadeSequence.Kill();
  return _fadeSequence = FadeInfos(endValue, duration).Insert(0, Engine::Tweens::Fade(*image, endValue, duration));
}

Engine::Tween BaseRewardItemContainer::Fade(bool fadesIn, float duration) {
  return fadesIn ? FadeAll(1, duration) : Fade(0.0f, duration);
}

Engine::Tween BaseRewardItemContainer::Fade(float endValue, float duration) {
  _scaleTween.Kill();
  return FadeAll(endValue, duration);
}

Engine::Tween BaseRewardItemContainer::FadeInfosOut(float duration) {
  _fadeInfosSequence.Kill();
  return _fadeInfosSequence = FadeInfos(0, duration);
}

void BaseRewardItemContainer::FadeOutInstantly() {
  image->SetAlpha(0);
  SetInfoAlpha(0);
}

Engine::Tween BaseRewardItemContainer::ScaleTween() {
  _scaleTween.Kill();
  return _scaleTween = Engine::Tweens::Scale(GetObject(), 1.1f, 0.75f)
                           .SetEase(Engine::Ease::InOutSine)
                           .SetDelay(Engine::VisualRandom().Range(0.0f, 0.3f))
                           .SetLoops(-1, Engine::LoopType::Yoyo)
                           .OnKill(this, [this] { GetTransform().SetLocalScale(1); });
}

void BaseRewardItemContainer::ToggleAmount(bool isShown) {
  amountBg->SetOn(isShown);
  amountFront->GetObject().SetActive(isShown);
}

void BaseRewardItemContainer::ArrangeRewardVisualWithoutBannerDisplay() {
  ToggleAmount(false);
  countTextWithoutBanner->GetObject().SetActive(false);
  amountBottomDisplayContainer->SetActive(true);
  amountBottomDisplayInfinityImageGo->SetActive(_isTimed);
  const bool keepsBannerText = _isTimed || _eventRewardType == EventRewardType::Gold;
  SetAmountBottomDisplayAmountText(keepsBannerText ? amountText->text : Format("x{0}", _amount));
  if (!overrideRewardIconPositionForBottomDisplay) return;
  image->GetRect().SetTop(rewardIconTopOffset);
  image->GetRect().SetBottom(rewardIconBottomOffset);
}

void BaseRewardItemContainer::ArrangeRewardVisualWithoutBannerDisplayAndInfinitySymbol() {
  ArrangeRewardVisualWithoutBannerDisplay();
  amountBottomDisplayInfinityImageGo->SetActive(false);
}
