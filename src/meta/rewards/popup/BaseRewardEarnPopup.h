/*
 * Pairs a reward window with the property object that feeds it. Whoever opens the popup fills the
 * properties once: the close action goes to the base class, and the items, acquire type and texts
 * land in public fields. The window tracks what it is waiting for in a single state value and
 * keeps handles to its sequence and tweens, because the chest and piggy bank paths are split over
 * several callbacks.
 */
#pragma once
#include <string>

#include "engine/base/Curve.h"
#include "engine/text/LocalisedText.h"
#include "meta/rewards/items/BaseRewardAnimationUIItem.h"
#include "meta/rewards/popup/PiggyBreakAnimationPlayer.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/BasicWindowProperties.h"
#include "ui/menu/chest/ChestSpineController.h"
#include "ui/widgets/controls/GenericButton.h"

// What the reward popup shows. The close action takes the items over.
class BaseRewardEarnPopupProperties : public BasicWindowProperties {
 public:
  BaseRewardEarnPopupProperties() = default;
  // The list and the strings are taken by value and moved into place. A caller that moves its list
  // in, as PopupRewardEarnController does, has to read the items through AnimationItems from then
  // on.
  BaseRewardEarnPopupProperties(Action<> closeAction, RewardAnimationItems animationItems,
                                MenuRewardsAcquireType acquireType, std::string title, std::string description,
                                bool animateTitle, bool shouldSkewText)
      : BasicWindowProperties(std::move(closeAction)),
        AnimationItems(std::move(animationItems)),
        AcquireType(acquireType),
        Title(std::move(title)),
        Description(std::move(description)),
        AnimateTitle(animateTitle),
        ShouldSkewText(shouldSkewText) {}

  // PopupRewardEarnController walks this list again when the close action runs, to return each
  // item to the pool or pass it on, so the entries have to stay in it until then.
  RewardAnimationItems AnimationItems;
  MenuRewardsAcquireType AcquireType = MenuRewardsAcquireType::Default;
  std::string Title, Description;
  bool AnimateTitle = false, ShouldSkewText = false;
};

namespace UI::MenuRewards::RewardPopups {

// Presents a bundle of rewards: at once, out of a chest, or out of a piggy bank. Its canvas overrides sorting, so it
// takes touches while the reward flow blocks all other input.
class BaseRewardEarnPopup : public AWindowController<BaseRewardEarnPopupProperties> {
 public:
  // PopupRewardEarnController passes this to CloseWindow when it is hidden early, so it decides
  // which window that call closes.
  static constexpr const char* Id = "BaseRewardEarnPopup";

  Ref<Engine::Image> background;
  Ref<GenericButton> noChestCollectButton, chestButtonAndContainer;
  Ref<Engine::Label> chestTapToOpenText;
  Ref<ChestSpineController> chestSpineController;
  Ref<Engine::Label> titleText, titleTextInner, descriptionText;
  Ref<Object> placesParent;  // where the items start
  Engine::Curve skewCurve, rotCurve;
  Engine::LocalisedText tapToOpenLocalizedString, tapToCollectLocalizedString;
  Ref<Object> piggyBankButtonAndContainer;
  Ref<GenericButton> piggyImage, afterPiggyClaimButton;
  Ref<PiggyBreakAnimationPlayer> piggyBreakAnimationPlayer;
  Ref<Object> piggyBeforeClaimPlatform, piggyAfterClaimPlatform;

 protected:
  void AddListeners() override;
  void On_UIOPen() override;
  void On_UIClose() override;

 private:
  // One value at a time, so the popup cannot wait for a chest tap and a collect tap at once.
  enum class Waiting { ForAnimation, ForChestTap, ForCollect };

  void ShowChest();
  void OnChestEntranceEnded();
  void OnTapToOpenChestButtonClicked();
  void OnChestOpened();
  Engine::Tween PopHint(const Engine::LocalisedText& hint, float duration);

  void ShowPiggyBank();
  void OnTapToCollectPiggyButtonClicked();
  void OnPiggyBroken();

  void RevealItems();
  void PlaceItems();
  Engine::Tween FadeItemsIn();
  Engine::Tween FadeBackgroundIn();
  void EnableCollect();
  void OnCollectClicked();
  void HideButtons();

  Waiting _waiting = Waiting::ForAnimation;
  Engine::Sequence _animSequence;
  Engine::Tween _bgFadeTween, _hintTween;

  using Base = AWindowController<BaseRewardEarnPopupProperties>;
  // Boost.Describe sees only the names listed here, so a new public reference has to be added to
  // the list too. The two empty lists leave the protected and private members undescribed.
  BOOST_DESCRIBE_CLASS(BaseRewardEarnPopup, (Base),
                       (background, noChestCollectButton, chestButtonAndContainer, chestTapToOpenText,
                        chestSpineController, titleText, titleTextInner, descriptionText, placesParent, skewCurve,
                        rotCurve, tapToOpenLocalizedString, tapToCollectLocalizedString, piggyBankButtonAndContainer,
                        piggyImage, afterPiggyClaimButton, piggyBreakAnimationPlayer, piggyBeforeClaimPlatform,
                        piggyAfterClaimPlatform),
                       (), ())
};

}  // namespace UI::MenuRewards::RewardPopups

using UI::MenuRewards::RewardPopups::BaseRewardEarnPopup;
