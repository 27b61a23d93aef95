/*
 * Flies gold, stars and hearts to their counters in the currency bar. Each OnShow places the local
 * target on the counter's icon, takes items from the pool of the base class, plays them and
 * subscribes to their landing. The landing punches the icon, dispatches the signals for particles
 * and counters, and finishes the controller. Each OnHide also updates its counter, so the number
 * catches up when a flight is cut short, and then lets the base class reset the items.
 */
#include "meta/rewards/controllers/HudRewardControllers.h"

#include <cmath>

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/CurrencyHudSignals.h"
#include "foundation/signals/RewardSignals.h"
#include "guidance/audio/AudioManager.h"
#include "meta/rewards/MenuRewardsManager.h"
#include "meta/rewards/items/StarHudRewardAnimationUIItem.h"
#include "ui/menu/home/MainMenuPanel.h"

ENGINE_COMPONENT(GoldRewardController);
ENGINE_COMPONENT(StarRewardController);
ENGINE_COMPONENT(HealthRewardController);

using Game::Audio::AudioEnum;

namespace {
constexpr int FewestCoins = 6;
constexpr float CoinsLeadTime = 0.1f, SingleItemLeadTime = 0.5f;
constexpr float CoinsBelowController = 3.25f;  // world units
}  // namespace

Object* GoldRewardController::TargetTransformRef() const { return MainMenuPanel::GetGoldIconTransform(); }

void GoldRewardController::OnShow() {
  const HudRewardData& data = DataAs<HudRewardData>();
  // The target is a child of poolParent and moves along with it. This comes before the target and
  // the coins are placed, so that their positions are worked out under the parent they fly in.
  if (data.TempPoolParent) poolParent->SetParent(data.TempPoolParent.Get());
  localTargetTransform->GetTransform().SetPosition(MenuRewardsManager::GoldImagePos);
  AudioManager::Play(AudioEnum::GoldSpawn);
  ShowTextAnimation(data.Amount);

  Engine::RandomSource& random = Engine::VisualRandom();
  // The number of coins is only for show and does not depend on the amount, which the text tells.
  // The pool size is the other bound, so it should not lie below FewestCoins.
  _animItemCount = random.Range(FewestCoins, hudRewardItemPoolSize);
  _completedAnimItemCount = 0;
  for (int i = 0; i < _animItemCount; ++i) {
    HudRewardAnimationUIItemBase& coin = TakeItem();
    coin.Initialize(EventRewardType(), 1, false);
    coin.ToggleAmount(false);
    // The random sign keeps coins at least 0.1 units off the middle on either side, so they start
    // in two loose groups below the controller.
    const Vec3 scatter{(random.Chance(0.5f) ? 1 : -1) * random.Range(0.1f, 0.6f), random.Range(-0.15f, 0.15f)};
    coin.GetTransform().SetPosition(GetTransform().Position() + scatter - Vec3(0, CoinsBelowController));
    const float index = static_cast<float>(i);
    const float multiplier = Engine::Lerp(startMultiplier, endMultiplier, index / static_cast<float>(_animItemCount));
    // The factor shrinks as the index grows, so later coins follow a little closer. With the
    // default multipliers and ten coins, the first leaves after 0.1 seconds, the second after
    // about 0.25 and the last after about 1.19.
    coin.Play(coin.GetTransform().LocalPosition(), *localTargetTransform,
              CoinsLeadTime + std::sin(multiplier * Engine::Pi / 2) * index);
    coin.OnReachedTarget.Add(this, &GoldRewardController::OnCoinLanded);
  }
}

void GoldRewardController::OnCoinLanded() {
  PunchTargetTransform();
  // The first landing starts the counter, with a quarter of a second per coin: eight coins let it
  // count for 2 seconds. Later landings must not start it again.
  if (++_completedAnimItemCount == 1)
    Signals::Get<UpdateGoldWidgetWithDuration>().Dispatch(static_cast<float>(_animItemCount) * 0.25f);
  Signals::Get<RequestPlayGoldHudParticle>().Dispatch();
  // Only the last coin goes on to report the reward and finish.
  if (_completedAnimItemCount < _animItemCount) return;
  Signals::Get<RewardVisuallyFinished>().Dispatch();
  RestorePoolParent();
  FinishController();
}

// The borrowed parent may have been moved or scaled in the meantime.
void GoldRewardController::RestorePoolParent() {
  poolParent->SetParent(&GetObject());
  poolParent->GetTransform().SetLocalScale(1);
  poolParent->GetTransform().SetLocalAngle(0);
}

// The parent is restored here too, for a flight that ended before its last coin. Doing it twice
// does no harm, since it sets fixed values.
void GoldRewardController::OnHide() {
  Signals::Get<UpdateGoldWidget>().Dispatch();
  SubHudRewardControllerBase::OnHide();
  RestorePoolParent();
}

Object* StarRewardController::TargetTransformRef() const { return MainMenuPanel::GetStarIconTransform(); }

void StarRewardController::OnShow() {
  AudioManager::Play(AudioEnum::StarSpawn);
  Game::Common::Utils::DelayedCall(0.75f, {this, [] { AudioManager::Play(AudioEnum::StarGain); }});
  // The amount text is a child of the controller, and belongs beside the star.
  GetTransform().SetPosition({MenuRewardsManager::MetaRewardBounds.Center(), GetTransform().Position().z});
  localTargetTransform->GetTransform().SetPosition(MenuRewardsManager::StarImagePos);
  ShowTextAnimation(cachedData->Amount);

  // The cast throws if the template is not a star item, so the pool of this controller must be
  // built from one.
  auto& star = dynamic_cast<StarHudRewardAnimationUIItem&>(TakeItem());
  star.Initialize(EventRewardType(), cachedData->Amount, false, MenuRewardsManager::MetaRewardBounds);
  star.GetTransform().SetPosition(GetTransform().Position());
  // The flight starts from a local position, so the world position has to be set before it is read
  // back here.
  star.Play(star.GetTransform().LocalPosition(), *localTargetTransform, SingleItemLeadTime);
  star.OnReachedTarget.Add(this, &StarRewardController::OnStarLanded);
}

void StarRewardController::OnStarLanded() {
  PunchTargetTransform();
  AudioManager::Play(AudioEnum::StarReach);
  Signals::Get<UpdateStarWidget>().Dispatch();
  Signals::Get<RequestPlayStarHudParticle>().Dispatch();
  Signals::Get<RewardVisuallyFinished>().Dispatch();
  FinishController();
}

void StarRewardController::OnHide() {
  Signals::Get<UpdateStarWidget>().Dispatch();
  SubHudRewardControllerBase::OnHide();
}

EventRewardType HealthRewardController::EventRewardType() const {
  // Every kind of record other than the two named counts as unlimited lives, and is then shown
  // with its time.
  switch (cachedData->MenuRewardsType) {
    case MenuRewardsType::MaxHealth: return ::EventRewardType::MaxHealth;
    case MenuRewardsType::Health: return ::EventRewardType::Health;
    default: return ::EventRewardType::UnlimitedHealthBooster;
  }
}

Object* HealthRewardController::TargetTransformRef() const { return MainMenuPanel::GetHealthIconTransform(); }

void HealthRewardController::OnShow() {
  localTargetTransform->GetTransform().SetPosition(MenuRewardsManager::HealthImagePos);
  // Inside the class the method EventRewardType hides the enum of the same name, which is why the
  // enum needs the leading colons.
  const ::EventRewardType type = EventRewardType();
  const bool isTimed = type == ::EventRewardType::UnlimitedHealthBooster;
  HudRewardAnimationUIItemBase& heart = TakeItem();
  heart.Initialize(type, cachedData->Amount, isTimed);
  // Only unlimited lives show their amount. A refill and a higher maximum fly without a number.
  heart.ToggleAmount(isTimed);
  if (type == ::EventRewardType::Health) heart.ArrangeAsLivesRefill();
  // The empty vector starts the heart at its parent's local origin, unlike the coins and the star,
  // which are positioned first.
  heart.Play({}, *localTargetTransform, SingleItemLeadTime);
  heart.OnReachedTarget.Add(this, &HealthRewardController::OnHeartLanded);
}

void HealthRewardController::OnHeartLanded() {
  PunchTargetTransform();
  Signals::Get<RequestPlayHealthHudParticle>().Dispatch();
  Signals::Get<RewardVisuallyFinished>().Dispatch();
  Signals::Get<UpdateHealthWidget>().Dispatch();
  FinishController();
}

void HealthRewardController::OnHide() {
  Signals::Get<UpdateHealthWidget>().Dispatch();
  SubHudRewardControllerBase::OnHide();
}
