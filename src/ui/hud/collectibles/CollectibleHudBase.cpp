#include "ui/hud/collectibles/CollectibleHudBase.h"

#include <cmath>
#include <utility>

#include "engine/tween/Tweens.h"
#include "foundation/extensions/DisplayTexts.h"
#include "guidance/audio/AudioManager.h"
#include "ui/framework/UIFrameHelper.h"

namespace {

// `amount` in units of `unit`, rounded half away from zero to 1 / `steps`, without trailing zeros.
std::string Abbreviate(long long amount, long long unit, long long steps, const char* suffix) {
  const long long step = unit / steps, rounded = (std::abs(amount) + step / 2) / step;
  std::string decimals = Engine::ToText(steps + rounded % steps).substr(1);
  decimals.erase(decimals.find_last_not_of('0') + 1);
  return Format("{}{}{}{}{}", amount < 0 ? "-" : "", rounded / steps, decimals.empty() ? "" : ".", decimals, suffix);
}

}  // namespace

std::string CollectibleHudBase::FormatAmount(long long amount, DisplayOption option) {
  const long long size = std::abs(amount);
  if (option == DisplayOption::None || size < 1000) return Engine::ToText(amount);
  if (option != DisplayOption::Abbreviation)
    return Game::Common::ToDisplayString(static_cast<std::int64_t>(amount), option == DisplayOption::Comma
                                                                                ? DisplayStringType::Comma
                                                                                : DisplayStringType::Dot);
  if (size >= 1'000'000'000) return Abbreviate(amount, 1'000'000'000, 1000, "B");
  return size >= 1'000'000 ? Abbreviate(amount, 1'000'000, 100, "M") : Abbreviate(amount, 1000, 100, "K");
}

void CollectibleHudBase::OnCreated() {
  pool.emplace(collectibleHudItemTemplate, UIFrameHelper::GetUIFrameGoldAnimContainer(), poolSize, maxPoolSize);
}

long long CollectibleHudBase::CurrentAmount() const { return std::llrint(currentAmount); }  // halves go to even

void CollectibleHudBase::UpdateCurrentAmount(double value) {
  currentAmount = value;
  if (value == 0 || std::abs(value) >= 0.0001) totalAmountText->text = FormatAmount(CurrentAmount(), displayOption);
}

void CollectibleHudBase::SetCurrentAmount(long long amount) {
  UpdateCurrentAmount(currentAmountTarget = static_cast<double>(amount));
}

void CollectibleHudBase::Add(long long amount) {
  UpdateCurrentAmount(currentAmountTarget += static_cast<double>(amount));
}

void CollectibleHudBase::AddWithTextAnim(long long amount) {
  currentAmountTarget += static_cast<double>(amount);
  SetAmountWithAnim();
}

void CollectibleHudBase::SetAmountWithAnim() {
  if (currentAmount == currentAmountTarget) return;
  increaseAmountTween.Kill();
  // The tween runs from 0 to 1, because a float cannot hold large amounts exactly.
  const auto show = [this, from = currentAmount, to = currentAmountTarget](float part) {
    UpdateCurrentAmount(std::lerp(from, to, part));
  };
  increaseAmountTween = Engine::Tweens::To(
      this, [] { return 0.0f; }, show, 1.0f, increaseAmountTweenDuration);
}

void CollectibleHudBase::AddWithItemAnim(const std::string& animId, int amount, Vec3 position,
                                         const ItemCounts& datas) {
  if (animationInfoDict.contains(animId)) return Log::Error("The collectible animation {} is running already", animId);
  OnAnimStart.Raise(animId);
  AnimationInfo animation;
  for (const auto& [count, data] : datas)
    for (int i = 0; i < count; ++i) {
      const int id = ++animation.UnpaidItemCount;
      animation.ItemDict[id] = CreateItem(animId, id, position, data, 0);
    }
  if (animation.ItemDict.empty()) {  // no item could carry the amount
    AddWithTextAnim(amount);
    return OnAnimComplete.Raise(animId);
  }
  animation.AmountPerItem = static_cast<float>(amount) / static_cast<float>(animation.UnpaidItemCount);
  animationInfoDict[animId] = std::move(animation);
}

CollectibleHudItemBase& CollectibleHudBase::CreateItem(const std::string& animId, int id, Vec3 position,
                                                       const CollectibleHudItemBase::FlightData& data,
                                                       float animDelay) {
  CollectibleHudItemBase& item = pool->Take();
  item.OnRewardEarned.Add(this, &CollectibleHudBase::OnItemArrived);
  item.OnAnimationEnd.Add(this, &CollectibleHudBase::AnimationInfo_OnItemCompleted);
  item.Setup(animId, id, data, GetObject(), position, animDelay);
  item.Play();
  return item;
}

void CollectibleHudBase::Release(CollectibleHudItemBase& item) {
  item.OnRewardEarned.Remove(this, &CollectibleHudBase::OnItemArrived);
  item.OnAnimationEnd.Remove(this, &CollectibleHudBase::AnimationInfo_OnItemCompleted);
  pool->Return(item);
}

// A reused item counts only for the animation that it belongs to now.
CollectibleHudBase::AnimationInfo* CollectibleHudBase::FindAnimationOf(const CollectibleHudItemBase& item) {
  const auto found = animationInfoDict.find(item.AnimId());
  return found != animationInfoDict.end() && found->second.ItemDict.contains(item.ID()) ? &found->second : nullptr;
}

void CollectibleHudBase::OnItemArrived(CollectibleHudItemBase& item) {
  AnimationInfo* animation = FindAnimationOf(item);
  if (!animation) return;
  AudioManager::Play(item.Data().GetItemReachedAudioSound());
  --animation->UnpaidItemCount;
  AnimationInfo_OnItemRewardEarned(animation->AmountPerItem);
}

void CollectibleHudBase::AnimationInfo_OnItemRewardEarned(float amount) {
  currentAmountTarget += amount;
  SetAmountWithAnim();
}

void CollectibleHudBase::AnimationInfo_OnItemCompleted(CollectibleHudItemBase& item) {
  AnimationInfo* animation = FindAnimationOf(item);
  if (!animation) return;
  const std::string animId = item.AnimId();
  animation->ItemDict.erase(item.ID());
  Release(item);
  if (!animation->ItemDict.empty()) return;
  animationInfoDict.erase(animId);
  OnAnimComplete.Raise(animId);
}

void CollectibleHudBase::OnDisabled() {
  increaseAmountTween.Kill();
  const auto running = std::exchange(animationInfoDict, {});
  // Items that have arrived and only wait for their particles have paid already.
  for (const auto& [animId, animation] : running)
    currentAmountTarget += animation.AmountPerItem * static_cast<float>(animation.UnpaidItemCount);
  if (totalAmountText && currentAmount != currentAmountTarget) UpdateCurrentAmount(currentAmountTarget);
  for (const auto& [animId, animation] : running) {
    for (const auto& [id, item] : animation.ItemDict)
      if (item) Release(*item);
    OnAnimComplete.Raise(animId);
  }
}
