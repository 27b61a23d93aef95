/*
 * Holds the scene references and the running animations of the daily gift panel. The described
 * members are set from outside the class, while those with an underscore are its own working
 * state. Show draws the panel and makes it active, and OnFrame then keeps it current.
 */
#pragma once
#include <vector>

#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "meta/rewards/RewardSpriteManager.h"
#include "meta/rewards/items/GoldHudRewardAnimationUIItem.h"
#include "store/shop/ItemAnimator.h"
#include "ui/widgets/controls/GenericButton.h"

// Offers today's free gift on the store page, and counts down to the next one after it was taken.
class DailyRewardWidget : public Component {
 public:
  Ref<Engine::Image> dailyRewardIcon, dailyRewardAnimImage;
  Ref<Engine::Label> dailyRewardAmount, dailyRewardRemainingTime, dailyRewardAnimAmountText;
  Ref<GenericButton> dailyRewardButton;
  Ref<Object> claimedAreaGo, claimButtonHolder, notifier;
  Ref<GoldHudRewardAnimationUIItem> hudRewardAnimationUIItem;  // the template of the coins
  // goldItemPoolParent holds the pooled coins and marks where the gold animations start. The coins
  // fly to goldTarget, whose scale is punched when one lands.
  Ref<Object> goldItemPoolParent, goldTarget, widgetRect;
  RewardSpriteDatabase rewardSprites;  // A kind that is not listed has its usual reward sprite.
  // Optional: Animate does nothing without it.
  Ref<ItemAnimator> itemAnimator;

  void Show();
  void Hide() { GetObject().SetActive(false); }
  void Animate(float extraTime);
  Engine::RectTransform& WidgetRect() const { return widgetRect->GetRect(); }

  void OnCreated() override;
  void OnFrame() override;

 private:
  void ShowClaimState(bool isClaimed);
  void ShowGift(const char* amountFormat);
  void UpdateRemainingTime();
  void OnClaimClicked();
  void AnimateCoins();
  void OnCoinArrived();
  void AnimateGoldText(int amount);
  void AnimateIcon(int amount);

  float _timeCounter = 0;
  std::vector<Ref<GoldHudRewardAnimationUIItem>> _goldItemPool;
  // _textSequence serves both AnimateGoldText and AnimateIcon, which move the same label and so
  // must not overlap.
  Engine::Sequence _animSequence, _textSequence;
  Engine::Tween _targetPunch;
  // The scale of goldTarget at creation, restored before and after a punch.
  Vec3 _goldItemTargetTransformInitialScale;

  BOOST_DESCRIBE_CLASS(DailyRewardWidget, (Component),
                       (dailyRewardIcon, dailyRewardAmount, dailyRewardButton, dailyRewardRemainingTime, claimedAreaGo,
                        claimButtonHolder, notifier, dailyRewardAnimImage, dailyRewardAnimAmountText,
                        hudRewardAnimationUIItem, goldItemPoolParent, goldTarget, rewardSprites, itemAnimator,
                        widgetRect),
                       (), ())
};
