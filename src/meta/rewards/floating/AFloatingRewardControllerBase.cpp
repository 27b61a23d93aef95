/*
 * Flies icons of an event's progress into its button on the home page and reports when the button
 * is done. Show does this in one go, while doubled rewards fade in one half, then the other, and
 * finally jump together. Icons come from a shared pool and stay in _cachedItems until they land,
 * and _pendingItems tells when the last one is through. _showId changes whenever a show begins or
 * ends, so that a completion left over from an earlier show does nothing. Early exits report
 * completion too, because the reward flow waits for it.
 */
#include "meta/rewards/floating/AFloatingRewardControllerBase.h"

#include <cmath>

#include "engine/base/Random.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/UIAnimationConstants.h"
#include "foundation/delayed/DelayedCall.h"
#include "guidance/haptics/HapticManager.h"
#include "meta/rewards/MenuRewardControllerBase.h"
#include "meta/rewards/floating/FloatingRewardSource.h"
#include "meta/rewards/items/MenuParticleManager.h"
#include "meta/rewards/items/MenuPoolManager.h"

namespace {
// Ten steps or fewer count for 0.3 seconds, eleven or more for 0.5.
float DoublingCountDuration(int steps) { return steps < 11 ? 0.3f : 0.5f; }
}  // namespace

// The list runs from the newest controller to the oldest, so the newest of a type wins. References
// to controllers that are gone are skipped.
AFloatingRewardControllerBase* AFloatingRewardControllerBase::Find(MenuRewardsType type) {
  for (const Ref<AFloatingRewardControllerBase>& controller : _all)
    if (controller && controller->FloatingRewardType() == type) return controller.Get();
  return nullptr;
}

Game::Audio::AudioEnum AFloatingRewardControllerBase::FloatingRewardTypeToAudioEnum(MenuRewardsType type) {
  using Game::Audio::AudioEnum;
  switch (type) {
    case MenuRewardsType::RushEventProgress: return AudioEnum::RushEventFloating;
    case MenuRewardsType::BadgeRaceEventProgress: return AudioEnum::BadgeRaceFloating;
    case MenuRewardsType::TeamProgressiveEventProgress: return AudioEnum::TeamProgressiveFloating;
    case MenuRewardsType::PiggyBank: return AudioEnum::PiggyBankFloating;
    case MenuRewardsType::TeamBattleEventProgress: return AudioEnum::TeamBattleFloating;
    case MenuRewardsType::JourneyPassEvent: return AudioEnum::JourneyPassFloating;
    case MenuRewardsType::WinStreakEvent: return AudioEnum::WinStreakFloating;
    case MenuRewardsType::DoubleColorBlasterEvent: return AudioEnum::DoubleWindmillFloating;
    case MenuRewardsType::TriplePlaneEvent: return AudioEnum::TriplePlaneFloating;
    case MenuRewardsType::LevelRace: return AudioEnum::LevelRaceFloating;
    default: return AudioEnum::None;
  }
}

void AFloatingRewardControllerBase::OnCreated() {
  std::erase(_all, nullptr);
  _all.insert(_all.begin(), this);
  // Must be settled before the scale is read. That scale is the resting size each bump starts
  // from.
  if (!bumpTarget) bumpTarget = GetObject();
  _originalLocalScale = bumpTarget->GetTransform().LocalScale();
  _amountLabel.Bind(amountText);
}

// The reward flow listens only during a show. It would wait for this button for ever.
void AFloatingRewardControllerBase::OnDestroyed() { ReportCompletion(); }

bool AFloatingRewardControllerBase::CanShowRewards() const {
  // A source may leave this function unset, which counts as nothing earned.
  const auto hasEarned = FloatingRewardSource::Of(FloatingRewardType()).CanPlayEarnAnimationAfterLevelFinished;
  return hasEarned && hasEarned();
}

int AFloatingRewardControllerBase::GroupId() const { return MenuRewardControllerBase::GroupIdOf(GetObject()); }

// The new id cuts off completions handed out earlier, and icons of the last show return to the
// pool before new ones are taken.
void AFloatingRewardControllerBase::Begin(const Data& data) {
  cachedData = data;
  ++_showId;
  ReturnAllCachedItemsToPool();
}

// The id changes before the callback is raised, so a completion from this show cannot report a
// second time, even if the callback begins another show.
void AFloatingRewardControllerBase::ReportCompletion() {
  ++_showId;
  ControllerCompleteCallback.Raise(*this, cachedData);
}

// Remembers the id of the current show. If it was made under id 4 and the id has since become 5,
// calling it does nothing.
Action<> AFloatingRewardControllerBase::Completion() {
  return {this, [this, showId = _showId] {
            if (showId == _showId) ReportCompletion();
          }};
}

void AFloatingRewardControllerBase::Show(const Data& data) {
  Begin(data);
  // Reading the flag also clears it, so one interruption skips one show.
  if (std::exchange(_isInterrupted, false)) return ReportCompletion();
  const int amount = GetItemsToTweenAmount();
  // Tested before the check for zero or less, so that a blocking kind can do its own work without
  // any icons. Reporting is then up to that kind.
  if (amount == NoFlight && IsOnAnimCompletedBlocking()) return OnAnimCompleted(*data);
  if (amount <= 0) return ReportCompletion();
  ShowTextAnimation();
  // The cap limits only the icons. With an amount of 40 and a maximum of 10, ten icons fly while
  // the text still counts to 40.
  ScheduleLaunches(std::min(amount, maxItemsToTween),
                   {this, [this](int index) {
                      TakeItem().PlayTween(StartPoint(index > 0), LocalPoint(peakOffset), LocalPoint(targetOffset),
                                           FloatingRewardTypeToAudioEnum(FloatingRewardType()), index == 0,
                                           *itemsParent, GetObject(),
                                           {this, &AFloatingRewardControllerBase::OnItemAnimationCompleted});
                    }});
}

void AFloatingRewardControllerBase::ShowTextAnimation() {
  _amountLabel.CountAndRise(1, GetItemsToTweenAmount(), 0.85f, 1);
}

void AFloatingRewardControllerBase::ScheduleLaunches(int count, const Action<int>& launch) {
  // Set in full before the first launch, so an early landing cannot bring it to zero while other
  // icons still wait.
  _pendingItems = count;
  const float step = ConstantsManager::UIAnimationConstants().floatingRewardsDelayPerRewardItem;
  for (int index = 0; index < count; ++index) {
    // The power draws later icons closer together. With a step of 0.1 seconds, icon 0 leaves after
    // 0.1, icon 1 after 0.194 and icon 10 after about 0.81 instead of 1.1.
    const float delay = std::pow(0.97f, static_cast<float>(index)) * (step * static_cast<float>(index) + 0.1f);
    Game::Common::Utils::DelayedCall(delay, {this, [launch, index] { launch(index); }}, GroupId(), false);
  }
}

FloatingRewardItem& AFloatingRewardControllerBase::TakeItem() {
  return *_cachedItems.emplace_back(
      MenuPoolManager::Instance()->GetFloatingRewardsItemFromPool(FloatingRewardType(), GetObject()));
}

// Offsets are in world units from the controller, and the result is local to itemsParent, where
// the icons move.
Vec2 AFloatingRewardControllerBase::LocalPoint(Vec2 worldOffset) const {
  return itemsParent->GetTransform().PointToLocal(GetTransform().Position() + Vec3(worldOffset));
}

Vec2 AFloatingRewardControllerBase::StartPoint(bool isScattered) const {
  if (!isScattered) return LocalPoint(initialOffset);
  const float angle = Engine::VisualRandom().Range(0.0f, 2 * Engine::Pi);
  // Evenly drawn radii place the icons more densely near the middle than at the rim.
  const float radius = Engine::VisualRandom().Range(0.0f, maxRandomRadius);
  return LocalPoint(initialOffset + Vec2(std::cos(angle), std::sin(angle)) * radius);
}

void AFloatingRewardControllerBase::OnItemAnimationCompleted(FloatingRewardItem& item) {
  // Removed before it goes back, so that a later ReturnAllCachedItemsToPool does not return it
  // twice.
  std::erase(_cachedItems, &item);
  MenuPoolManager::Instance()->ReturnFloatingRewardsItemToPool(item);
  HapticManager::PlayEmphasisHaptic(0.2704f, 0.85f);
  _buttonBump.Play(bumpTarget.Get(), _originalLocalScale, 0.1f, 0.1f, 1, 0.5f);
  if (--_pendingItems > 0) return;
  MenuParticleManager::PlayParticleAtPosition(MenuParticleType::Star_Burst_Medium, GetObject(), -1, {}, GroupId());
  OnAnimCompleted(*cachedData);
  // A blocking kind goes on after OnAnimCompleted and reports later. The others are done here.
  if (!IsOnAnimCompletedBlocking()) ReportCompletion();
}

void AFloatingRewardControllerBase::ShowBeforeDoublingFadeInAnimation(const Data& data, const Action<>& onComplete) {
  Begin(data);
  // The amount already includes the doubling. For 9, this stage shows 4 and the next one counts
  // from 4 to 9.
  const int half = GetItemsToTweenAmount() / 2;
  if (_isInterrupted || half < 1) return ReportCompletion();
  // Counting from 1 to 4 takes three steps, hence the minus one.
  _amountLabel.CountAndStay(1, half, DoublingCountDuration(half - 1));
  FadeInHalf(false, onComplete);
}

// Does not call Begin, which would send the icons of the first half back to the pool. They must
// stay until both halves jump.
void AFloatingRewardControllerBase::ShowAfterDoublingFadeInAnimation() {
  const int amount = GetItemsToTweenAmount(), half = amount / 2;
  // Naming the class calls this version of Hide, even where a derived class has its own.
  if (_isInterrupted || half < 1) return AFloatingRewardControllerBase::Hide();
  _amountLabel.CountDoubledAndRise(half, amount, DoublingCountDuration(amount - half));
  FadeInHalf(true, {this, &AFloatingRewardControllerBase::ShowAfterDoublingJumpAnimation});
}

void AFloatingRewardControllerBase::FadeInHalf(bool scattersFirst, const Action<>& onComplete) {
  // Shared by all icons of this half, and the last one to fade in moves on to the next stage.
  const Action<> onFadedIn(this, [this, onComplete] {
    if (--_pendingItems == 0) onComplete();
  });
  ScheduleLaunches(std::min(GetItemsToTweenAmount() / 2, maxItemsToTween),
                   {this, [this, scattersFirst, onFadedIn](int index) {
                      // In the first half one icon sits exactly on the start point. The second
                      // half scatters all of its icons, so that none is placed on top of it.
                      TakeItem().PlayFadeInTween(StartPoint(scattersFirst || index > 0), index == 0, *itemsParent,
                                                 GetObject(), onFadedIn);
                    }});
}

void AFloatingRewardControllerBase::ShowAfterDoublingJumpAnimation() {
  if (_isInterrupted) return AFloatingRewardControllerBase::Hide();
  // Each icon jumps from where it appeared.
  ScheduleLaunches(std::ssize(_cachedItems),
                   {this, [this, items = _cachedItems](int index) {
                      FloatingRewardItem& item = *items[index];
                      item.PlayJumpTween(item.GetTransform().LocalPosition(), LocalPoint(peakOffset),
                                         LocalPoint(targetOffset), FloatingRewardTypeToAudioEnum(FloatingRewardType()),
                                         *itemsParent, GetObject(),
                                         {this, &AFloatingRewardControllerBase::OnItemAnimationCompleted});
                    }});
}

void AFloatingRewardControllerBase::ReturnAllCachedItemsToPool() {
  for (const Ref<FloatingRewardItem>& item : std::exchange(_cachedItems, {}))
    MenuPoolManager::Instance()->ReturnFloatingRewardsItemToPool(*item);
}

void AFloatingRewardControllerBase::Hide() {
  ReturnAllCachedItemsToPool();
  ++_showId;  // Finishing the group may run the completion of a blocking kind.
  MicroDelayedCall::FinishGroupInstantly(GroupId());
  _buttonBump.Stop();
  _amountLabel.Hide();
  // Reported however far the show got, so that the reward flow does not keep waiting for a hidden
  // button.
  ReportCompletion();
}
