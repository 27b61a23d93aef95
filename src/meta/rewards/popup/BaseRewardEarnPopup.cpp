/*
 * Shows earned rewards in a popup and lets the player collect them. Opening leads to a chest, a
 * piggy bank or straight to the items; the first two wait for a tap and an animation, and all
 * three meet in RevealItems(). `_waiting` records which tap is accepted at the moment, so taps
 * during animations do nothing on the chest and collect buttons. Closing stops the tweens, calms
 * the items and runs the close action that the reward flow waits for. The items belong to the
 * popup's properties and are only moved under the popup, not created here.
 */
#include "meta/rewards/popup/BaseRewardEarnPopup.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "foundation/enums/EnumExtensions.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/utils/TextReveal.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"
#include "meta/rewards/MenuRewardsManager.h"
#include "ui/framework/ScreenRoute.h"

ENGINE_COMPONENT(BaseRewardEarnPopup);

namespace UI::MenuRewards::RewardPopups {

namespace {

const ScreenRoute RewardEarnRoute = ScreenRoute::Open<RequestShowRewardEarnPopup>(BaseRewardEarnPopup::Id);

// The distance by which the items move down when there is a description.
constexpr float RoomForDescription = 199;
constexpr float BackgroundAlpha = 0.1f;

void PopButtonIn(const GenericButton& button) {
  button.GetObject().SetActive(true);
  Engine::Tweens::Scale(button.GetObject(), 1, 0.25f).From(0.5f).SetEase(Engine::Ease::OutBack);
}

}  // namespace

void BaseRewardEarnPopup::AddListeners() {
  noChestCollectButton->Clicked.Add(this, &BaseRewardEarnPopup::OnCollectClicked);
  afterPiggyClaimButton->Clicked.Add(this, &BaseRewardEarnPopup::OnCollectClicked);
  // Both handlers run on each click of the chest, and `_waiting` lets at most one act. The tap
  // that opens the chest changes the state to ForAnimation, so the collect handler ignores that
  // same tap.
  chestButtonAndContainer->Clicked.Add(this, &BaseRewardEarnPopup::OnTapToOpenChestButtonClicked);
  chestButtonAndContainer->Clicked.Add(this, &BaseRewardEarnPopup::OnCollectClicked);
  piggyImage->Clicked.Add(this, &BaseRewardEarnPopup::OnTapToCollectPiggyButtonClicked);
  chestSpineController->OnEntranceCompleted.Add(this, &BaseRewardEarnPopup::OnChestEntranceEnded);
  chestSpineController->OnChestOpened.Add(this, &BaseRewardEarnPopup::OnChestOpened);
  piggyBreakAnimationPlayer->OnBreakAnimationComplete.Add(this, &BaseRewardEarnPopup::OnPiggyBroken);
}

void BaseRewardEarnPopup::On_UIOPen() {
  AWindowController::On_UIOPen();
  // The popup can be opened again, so buttons and state from the last time are cleared before
  // anything is shown.
  HideButtons();
  titleText->text = titleTextInner->text = descriptionText->text = "";
  const MenuRewardsAcquireType acquireType = Properties().AcquireType;
  if (IsChestReward(acquireType)) {
    // The hint stays invisible until PopHint() scales it up after the chest's entrance.
    chestTapToOpenText->GetTransform().SetLocalScale(0);
    AudioManager::Play(Game::Audio::AudioEnum::MetaChestReward);
    FadeBackgroundIn().OnComplete(this, &BaseRewardEarnPopup::ShowChest);
  } else if (acquireType == MenuRewardsAcquireType::PiggyBank) {
    FadeBackgroundIn().OnComplete(this, &BaseRewardEarnPopup::ShowPiggyBank);
  } else {
    RevealItems();  // Also for None: a popup without a button would lock the player in.
  }
}

// The popup may also be closed from outside, and the reward flow waits for the close action in every case.
void BaseRewardEarnPopup::On_UIClose() {
  // Finishing the sequence can still run EnableCollect() and start the idle animations of the
  // items. HideButtons() and StopIdleAnimations() therefore have to come after it.
  _animSequence.Kill(true);
  _bgFadeTween.Kill();
  _hintTween.Kill();
  HideButtons();
  for (const Ref<BaseRewardAnimationUIItem>& item : Properties().AnimationItems) {
    item->RewardVisual->ToggleRays(false);
    item->StopIdleAnimations();
  }
  // The action is taken out of the properties before it is called, so it cannot run a second time,
  // and one that is set during the call is kept.
  std::exchange(Properties().CloseAction, {})();
}

// Also sets the state to ForAnimation, so a click that still arrives is ignored by the chest and
// collect handlers.
void BaseRewardEarnPopup::HideButtons() {
  _waiting = Waiting::ForAnimation;
  noChestCollectButton->GetObject().SetActive(false);
  afterPiggyClaimButton->GetObject().SetActive(false);
  chestButtonAndContainer->GetObject().SetActive(false);
  piggyBankButtonAndContainer->SetActive(false);
}

void BaseRewardEarnPopup::ShowChest() {
  chestButtonAndContainer->GetObject().SetActive(true);
  chestSpineController->PlayChestEntranceAnimation(ToChestRewardType(Properties().AcquireType));
}

// The tween is kept in `_hintTween` as well as returned, so the caller can add a completion step
// while closing can still kill it.
Engine::Tween BaseRewardEarnPopup::PopHint(const Engine::LocalisedText& hint, float duration) {
  chestTapToOpenText->text = hint.Text();
  _hintTween.Kill();
  return _hintTween =
             Engine::Tweens::Scale(chestTapToOpenText->GetObject(), 1, duration).From(0).SetEase(Engine::Ease::OutBack);
}

void BaseRewardEarnPopup::OnChestEntranceEnded() {
  // Taps count only once the hint is fully shown, 0.3 s after the entrance has ended.
  PopHint(tapToOpenLocalizedString, 0.3f).OnComplete(this, [this] { _waiting = Waiting::ForChestTap; });
}

void BaseRewardEarnPopup::OnTapToOpenChestButtonClicked() {
  if (_waiting != Waiting::ForChestTap) return;
  _waiting = Waiting::ForAnimation;
  // The chest opens when the hint has shrunk away. Because this tween is `_hintTween`, closing the
  // popup in between also cancels the opening.
  _hintTween = Engine::Tweens::Scale(chestTapToOpenText->GetObject(), 0, 0.3f)
                   .SetEase(Engine::Ease::InBack)
                   .OnComplete(this, [this] { chestSpineController->PlayChestOpenAnimation(); });
}

void BaseRewardEarnPopup::OnChestOpened() {
  // The chest animation reports by event and may end after the popup was closed. Revealing then
  // would pull the items back under a popup that nobody sees.
  if (!IsVisible()) return;
  PopHint(tapToCollectLocalizedString, 0.5f);
  RevealItems();
}

// Sets every part explicitly, because an earlier piggy bank left the image hidden and the
// platforms swapped.
void BaseRewardEarnPopup::ShowPiggyBank() {
  piggyBankButtonAndContainer->SetActive(true);
  piggyBreakAnimationPlayer->GetObject().SetActive(true);
  piggyBreakAnimationPlayer->Set();
  piggyBeforeClaimPlatform->SetActive(true);
  piggyAfterClaimPlatform->SetActive(false);
  piggyImage->GetObject().SetActive(true);
}

void BaseRewardEarnPopup::OnTapToCollectPiggyButtonClicked() {
  // Hiding the image also removes the button, so the break animation cannot be started twice;
  // `_waiting` is not used for this tap.
  piggyImage->GetObject().SetActive(false);  // with its hint
  piggyBreakAnimationPlayer->PlayBreakAnimation();
}

void BaseRewardEarnPopup::OnPiggyBroken() {
  piggyAfterClaimPlatform->SetActive(true);
  piggyBeforeClaimPlatform->SetActive(false);
  piggyBreakAnimationPlayer->GetObject().SetActive(false);
  RevealItems();
}

void BaseRewardEarnPopup::RevealItems() {
  const BaseRewardEarnPopupProperties& shown = Properties();
  titleText->text = titleTextInner->text = shown.Title;
  descriptionText->text = shown.Description;
  _animSequence.Kill();
  // The new sequence must exist before PlaceItems(), which inserts its moves into it. Everything
  // is inserted at 0 and runs together, and EnableCollect() follows when the longest part is done.
  _animSequence = Engine::Tweens::NewSequence();
  _animSequence.Insert(0, FadeBackgroundIn());
  PlaceItems();
  if (shown.AnimateTitle)
    for (const Ref<Engine::Label>& title : {titleText, titleTextInner})
      _animSequence.Insert(0, Game::Common::AnimateText(*title, skewCurve, rotCurve, shown.ShouldSkewText, false));
  _animSequence.Insert(0, FadeItemsIn()).OnComplete(this, &BaseRewardEarnPopup::EnableCollect);
  AudioManager::Play(Game::Audio::AudioEnum::RewardScreen);
}

void BaseRewardEarnPopup::PlaceItems() {
  const RewardAnimationItems& items = Properties().AnimationItems;
  // The layout depends on the number of items, and both scale and position differ when a chest is
  // shown.
  const MenuRewardsPlacementInformation& layout = MenuRewardsManager::Instance()->GetPlacement(std::ssize(items));
  const bool hasChest = IsChestReward(Properties().AcquireType);
  // With a description, an item placed at height 50 ends at 50 - 199 = -149.
  const Vec2 shift(0, Properties().Description.empty() ? 0 : -RoomForDescription);
  for (std::size_t i = 0; i < items.size(); ++i) {
    Object& item = items[i]->GetObject();
    // Tweens left from an earlier use would otherwise compete with the move that is added below.
    Engine::Tweens::Kill(item);
    item.SetParent(&GetObject(), false);
    // All items start at the same point and spread out to their places.
    item.GetTransform().SetLocalPosition(placesParent->GetTransform().LocalPosition());
    item.GetTransform().SetLocalScale({layout.GetItemScale(hasChest), 1});
    _animSequence.Insert(0, Engine::Tweens::MoveLocal(item, layout.GetItemPosition(i, hasChest) + shift, 0.3f)
                                .SetEase(Engine::Ease::OutBack));
  }
}

Engine::Tween BaseRewardEarnPopup::FadeItemsIn() {
  const Engine::Sequence fade = Engine::Tweens::NewSequence();
  for (const Ref<BaseRewardAnimationUIItem>& item : Properties().AnimationItems) {
    item->RewardVisual->ToggleRays(true);
    // The item is made transparent before it is activated, so it does not flash at full opacity
    // before the fade.
    item->FadeOutInstantly();
    item->GetObject().SetActive(true);
    fade.Insert(0, item->Fade(true, 0.36f));
  }
  // The idle movement waits for the fade to finish, and by then the 0.3 s move to the item's place
  // is over too.
  return fade.OnComplete(this, [this] {
    for (const Ref<BaseRewardAnimationUIItem>& item : Properties().AnimationItems) {
      item->ScaleTween();
      item->FloatAroundTween();
    }
  });
}

// Starts from a clear background each time, so after a chest or piggy bank RevealItems() fades it
// in anew.
Engine::Tween BaseRewardEarnPopup::FadeBackgroundIn() {
  _bgFadeTween.Kill();
  background->color = Color::Clear;
  return _bgFadeTween = Engine::Tweens::Fade(*background, BackgroundAlpha, 0.3f);
}

// A chest gets no extra button, because the chest itself is still there to be tapped and its
// second handler collects.
void BaseRewardEarnPopup::EnableCollect() {
  _waiting = Waiting::ForCollect;
  if (Properties().AcquireType == MenuRewardsAcquireType::PiggyBank)
    PopButtonIn(*afterPiggyClaimButton);
  else if (!IsChestReward(Properties().AcquireType))
    PopButtonIn(*noChestCollectButton);
}

// Shared by all collect buttons. It only asks for the popup to close; the close action runs in
// On_UIClose(), as it does when the popup is closed from outside.
void BaseRewardEarnPopup::OnCollectClicked() {
  if (_waiting != Waiting::ForCollect) return;
  HapticManager::FakeButtonClickRequested(ButtonClickType::ButtonClick);
  UI_Close();
}

}  // namespace UI::MenuRewards::RewardPopups
