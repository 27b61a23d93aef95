/*
 * Shows the daily gift, counts down to the next one and plays the claim animations. It holds no
 * gift state of its own: the gift and the time left come from DailyRewardManager and the claimed
 * flag from the saved data, read again about once a second, on a click and after a claim. Its
 * requests go out as two signals, one for a finished countdown and one for a taken gift. Show must
 * have found a gift before the other steps run, because they call value() on CurrentGift, which
 * throws when there is none.
 */
#include "store/retention/DailyRewardWidget.h"

#include <cmath>
#include <numbers>

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/canvas/CanvasTweens.h"
#include "foundation/signals/OfferSignals.h"
#include "foundation/utils/DisplayTexts.h"
#include "guidance/audio/AudioManager.h"
#include "meta/rewards/items/PooledCopy.h"
#include "store/retention/DailyRewardManager.h"

ENGINE_COMPONENT(DailyRewardWidget);

namespace {

constexpr int DailyCoinPoolSize = 10;

}  // namespace

void DailyRewardWidget::OnCreated() {
  Signals::Get<DailyRewardIsTakenSignal>().AddListener(this, &DailyRewardWidget::Show);
  dailyRewardButton->Clicked.Add(this, &DailyRewardWidget::OnClaimClicked);
  for (int i = 0; i < DailyCoinPoolSize; ++i)
    _goldItemPool.emplace_back(MakePooledCopy(*hudRewardAnimationUIItem, *goldItemPoolParent));
  _goldItemTargetTransformInitialScale = goldTarget->GetTransform().LocalScale();
}

// Runs also on the signal of a taken gift, so it has to draw both the claimed and the open state.
// The widget hides when the feature is off or there is no usable gift.
void DailyRewardWidget::Show() {
  const std::optional<Game::MenuRewards::EventTypeAmount> gift = DailyRewardManager::CurrentGift();
  if (!DailyRewardRemoteConfigs::IsDailyRewardActive || !gift) return Hide();
  _timeCounter = 0;
  ShowClaimState(DailyRewardSaveData::IsDailyRewardClaimed);
  dailyRewardRemainingTime->text = Game::Common::ToDisplayTime(DailyRewardManager::RemainingTime());
  const bool isRocket = gift->EventRewardType == EventRewardType::RocketBooster ||
                        gift->EventRewardType == EventRewardType::RocketBoosterTimed;
  dailyRewardIcon->GetTransform().SetLocalAngle(isRocket ? -45 : 0);
  ShowGift("x{0}");
  GetObject().SetActive(true);
}

void DailyRewardWidget::Animate(float extraTime) {
  if (itemAnimator) itemAnimator->Animate(extraTime);
}

void DailyRewardWidget::ShowClaimState(bool isClaimed) {
  claimedAreaGo->SetActive(isClaimed);
  claimButtonHolder->SetActive(!isClaimed);
  notifier->SetActive(!isClaimed);
}

// amountFormat holds {0} for the amount: "x{0}" with 250 gives "x250".
void DailyRewardWidget::ShowGift(const char* amountFormat) {
  const auto [type, amount] = DailyRewardManager::CurrentGift().value();
  dailyRewardIcon->sprite =
      rewardSprites.contains(type) ? rewardSprites.at(type) : RewardSpriteManager::GetRewardSprite(type);
  dailyRewardAmount->text = Format(amountFormat, amount);
}

void DailyRewardWidget::OnFrame() {
  _timeCounter += Time::Delta();
  if (_timeCounter < 1) return;
  // The overshoot is dropped, which costs no accuracy, as the text is computed from the clock and
  // not from this counter.
  _timeCounter = 0;
  UpdateRemainingTime();
}

// A gift that was not taken in time is lost, and another device may have taken the one that is shown.
void DailyRewardWidget::UpdateRemainingTime() {
  if (DailyRewardManager::IsNextGiftDue()) {
    // The manager moves on to the next gift in response, so the signal must come before ShowGift,
    // which would otherwise draw the old one.
    Signals::Get<DailyRewardCountdownFinishedSignal>().Dispatch();
    ShowGift("{0}");
  }
  ShowClaimState(DailyRewardSaveData::IsDailyRewardClaimed);
  dailyRewardRemainingTime->text = Game::Common::ToDisplayTime(DailyRewardManager::RemainingTime());
}

void DailyRewardWidget::OnClaimClicked() {
  // About a second may have passed since the last refresh, and the gift may have changed in that
  // time.
  UpdateRemainingTime();
  if (DailyRewardSaveData::IsDailyRewardClaimed) return;
  const auto [type, amount] = DailyRewardManager::CurrentGift().value();
  // The last text animation has to end first: AnimateIcon stores the label's present place to
  // return to, and a label still on its way would be stored out of place.
  _textSequence.Complete();
  AudioManager::Play(Game::Audio::AudioEnum::RewardInstantCollect);
  if (type == EventRewardType::Gold) {
    AnimateGoldText(amount);
    AnimateCoins();
  } else {
    AnimateIcon(amount);
  }
  Signals::Get<DailyRewardIsTakenSignal>().Dispatch();
  // Both the manager and Show listen to the signal. Refreshing once more makes the state right in
  // whichever order they heard it.
  UpdateRemainingTime();
}

void DailyRewardWidget::AnimateCoins() {
  Engine::RandomSource& random = Engine::VisualRandom();
  // The old tweens are stopped before the coins are reset, or they would go on moving coins that
  // are used again.
  _animSequence.Kill();
  for (const Ref<GoldHudRewardAnimationUIItem>& coin : _goldItemPool) coin->ResetItem();
  _animSequence = Engine::Tweens::NewSequence().SetDelay(0.1f);
  const int count = random.Range(5, 10);
  for (int number = 1; number <= count; ++number) {
    GoldHudRewardAnimationUIItem& coin = TakePooledCopy(_goldItemPool, *hudRewardAnimationUIItem, *goldItemPoolParent);
    coin.Initialize(EventRewardType::Gold, 1, false);
    coin.ToggleAmount(false);
    // The square root spreads the coins evenly over a disc of radius 1: a draw of 0.25 gives
    // radius 0.5, and that inner circle holds a quarter of the area. The centre of the disc lies 3
    // below the pool parent.
    const float angle = random.Range(0.0f, 2 * std::numbers::pi_v<float>), radius = std::sqrt(random.Range(0.0f, 1.0f));
    coin.GetTransform().SetPosition(goldItemPoolParent->GetTransform().Position() +
                                    Vec3(radius * std::cos(angle), radius * std::sin(angle) - 3));
    coin.OnReachedTarget.Add(this, &DailyRewardWidget::OnCoinArrived);
    coin.duration = 0.7f;
    // Every tween is inserted at time 0, so any stagger has to come from the second argument,
    // which grows from 0.05 for the first coin by 0.05 for each further one.
    _animSequence.Insert(0, coin.GoToTarget(*goldTarget, static_cast<float>(number) * 0.05f, 0.7f, true));
  }
}

void DailyRewardWidget::OnCoinArrived() {
  const Action<> restoreScale(
      this, [this] { goldTarget->GetTransform().SetLocalScale(_goldItemTargetTransformInitialScale); });
  AudioManager::Play(Game::Audio::AudioEnum::CoinSingle);
  // A coin can land while the 0.1 second punch of the one before still runs. Restoring the scale
  // first keeps the punches from adding up.
  _targetPunch.Kill();
  restoreScale();
  _targetPunch = Engine::Tweens::PunchScale(goldTarget, {0.4f, 0.4f, 0.4f}, 0.1f, 3, 1).OnComplete(restoreScale);
}

void DailyRewardWidget::AnimateGoldText(int amount) {
  namespace Tweens = Engine::Tweens;
  Engine::Label& label = *dailyRewardAnimAmountText;
  Object& text = label.GetObject();
  const Vec3 start = goldItemPoolParent->GetTransform().Position();
  label.text = "+0";
  label.SetAlpha(0);
  text.GetTransform().SetPosition(start);
  text.SetActive(true);
  const auto write = [&label](int shown) { label.text = Format("+{0}", shown); };
  // After a delay of 0.15 seconds the text fades in while it counts up from 0 (0.2), punches
  // (0.3), rests (0.15), then rises by 2 and fades out (0.75).
  _textSequence = Tweens::NewSequence()
                      .Append(Tweens::Fade(label, 1, 0.05f))
                      .Join(Tweens::To(
                          &label, [] { return 0; }, write, amount, 0.2f))
                      .Append(Tweens::PunchScale(text, {0.5f, 0.5f, 0.5f}, 0.3f, 2, 1))
                      .AppendInterval(0.15f)
                      .Append(Tweens::MoveY(text, start.y + 2, 0.75f))
                      .Join(Tweens::Fade(label, 0, 0.75f))
                      .SetDelay(0.15f)
                      .OnComplete(&text, [&text, start] {
                        text.SetActive(false);
                        text.GetTransform().SetPosition(start);
                      });
}

void DailyRewardWidget::AnimateIcon(int amount) {
  namespace Tweens = Engine::Tweens;
  Engine::Image& image = *dailyRewardAnimImage;
  Engine::Label& label = *dailyRewardAnimAmountText;
  // The label's local place is read before the label is moved beside the icon, so that the end of
  // the animation can put it back.
  const Vec3 start = dailyRewardIcon->GetTransform().Position(), textPlace = label.GetTransform().LocalPosition();
  image.sprite = dailyRewardIcon->sprite;
  image.GetTransform().SetPosition(start);
  label.text = Format("+{0}", amount);
  label.GetTransform().SetPosition(start + Vec3(1.6f, 0));  // beside the icon
  _textSequence = Tweens::NewSequence();
  for (Engine::Graphic* graphic : std::initializer_list<Engine::Graphic*>{&image, &label}) {
    graphic->SetAlpha(0);
    graphic->GetObject().SetActive(true);
    // Each graphic fades in until 0.05, rises from 0.05 to 0.8 and fades out from 0.4 to 0.8. Both
    // heights count from the icon's start, so the label ends 0.5 above the image.
    _textSequence.Insert(0, Tweens::Fade(*graphic, 1, 0.05f))
        .Insert(0.05f, Tweens::MoveY(graphic->GetObject(), start.y + (graphic == &image ? 2 : 2.5f), 0.75f))
        .Insert(0.4f, Tweens::Fade(*graphic, 0, 0.4f));
  }
  _textSequence.OnComplete(this, [this, textPlace] {
    dailyRewardAnimImage->GetObject().SetActive(false);
    dailyRewardAnimAmountText->GetObject().SetActive(false);
    dailyRewardAnimAmountText->GetTransform().SetLocalPosition(textPlace);
  });
}
