/*
 * Counts up a number on the HUD as pooled items reach it. AddWithItemAnim launches the items and
 * hands them to an AnimationInfo, which turns their events into shares of the amount, returns to
 * the pool and one completion. Each share raises the target amount, and a tween moves the shown
 * amount towards it. Disabling the counter pays what is still in flight and finishes all
 * animations.
 */
#include "ui/hud/collectibles/CollectibleHudBase.h"

#include <cmath>
#include <utility>

#include "engine/tween/Tweens.h"
#include "foundation/utils/DisplayTexts.h"
#include "guidance/audio/AudioManager.h"
#include "ui/framework/UIFrameHelper.h"

namespace {

// `amount` in units of `unit`, rounded half away from zero to 1 / `steps`, without trailing zeros.
std::string Abbreviate(long long amount, long long unit, long long steps, const char* suffix) {
  // With unit 1000 and 100 steps, a step is 10: 1234 becomes (1234 + 5) / 10 = 123, shown as
  // 1.23K.
  const long long step = unit / steps, rounded = (std::abs(amount) + step / 2) / step;
  // Adding `steps` puts a 1 in front that keeps leading zeros and is then cut off: for 1050 the
  // remainder 5 becomes 105, then "05", which gives 1.05K.
  std::string decimals = Engine::ToText(steps + rounded % steps).substr(1);
  // If all decimals are zeros, the search returns npos, and npos + 1 wraps to 0, so the whole
  // string is erased and no point is written.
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
  // A value very close to zero is stored but leaves the label as it was; an exact zero is written.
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
  // The new tween starts from the amount shown now. If 40 of 100 is shown and 50 more arrive, it
  // runs from 40 to 150.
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
  AnimationInfo::Items items;
  int id = 0;
  for (const auto& [count, data] : datas)
    for (int i = 0; i < count; ++i) {
      // Ids start at 1 and run on across the groups: counts of 2 and 3 give the ids 1 to 5.
      ++id;
      items[id] = CreateItem(animId, id, position, data, 0);
    }
  // The share per item is the amount divided by the number of items, so an empty set must not get
  // that far. Completion is still raised to match OnAnimStart.
  if (items.empty()) {  // no item could carry the amount
    AddWithTextAnim(amount);
    return OnAnimComplete.Raise(animId);
  }
  // Must be owned by a shared_ptr, because its handlers call shared_from_this.
  const auto animation = std::make_shared<AnimationInfo>(animId, amount, std::move(items), *pool);
  animation->OnItemRewardEarned.Add(
      this, [this](float share, CollectibleHudItemBase&, AnimationInfo&) { AnimationInfo_OnItemRewardEarned(share); });
  animation->OnItemCompleted.Add(this, [this](CollectibleHudItemBase& item, AnimationInfo&) { pool->Return(item); });
  animation->OnCompleted.Add(this, &CollectibleHudBase::AnimationInfo_OnCompleted);
  animationInfoDict[animId] = animation;
}

CollectibleHudItemBase& CollectibleHudBase::CreateItem(const std::string& animId, int id, Vec3 position,
                                                       const CollectibleHudItemBase::FlightData& data,
                                                       float animDelay) {
  CollectibleHudItemBase& item = pool->Take();
  // Setup has to come before Play, which reads the data, target and start position.
  item.Setup(animId, id, data, GetObject(), position, animDelay);
  item.Play();
  return item;
}

void CollectibleHudBase::AnimationInfo_OnItemRewardEarned(float amount) {
  currentAmountTarget += amount;
  SetAmountWithAnim();
}

void CollectibleHudBase::AnimationInfo_OnCompleted(AnimationInfo& animation) {
  animation.OnCompleted.Remove(this, &CollectibleHudBase::AnimationInfo_OnCompleted);
  // The entry goes before the event is raised, so a listener can start an animation with the same
  // id. The id stays readable because FireComplete holds the record.
  animationInfoDict.erase(animation.ID());
  OnAnimComplete.Raise(animation.ID());
}

void CollectibleHudBase::OnDisabled() {
  increaseAmountTween.Kill();
  // A copy is needed because ManuelComplete erases entries from animationInfoDict during the loop.
  // Unpaid shares are added first, since ManuelComplete sets them to zero: with 100 on 5 items of
  // which 2 have arrived, 3 * 20 = 60 is added.
  const Animations running = animationInfoDict;
  for (const auto& [animId, animation] : running) currentAmountTarget += animation->UnpaidAmount();
  if (totalAmountText && currentAmount != currentAmountTarget) UpdateCurrentAmount(currentAmountTarget);
  for (const auto& [animId, animation] : running) animation->ManuelComplete();
}

// The share and the unpaid count are read from _itemDict, so it must stay declared before them. An
// amount of 10 on 4 items gives 2.5 each; only the display rounds.
CollectibleHudBase::AnimationInfo::AnimationInfo(std::string id, int amount, Items items, ItemPool& pool)
    : _id(std::move(id)),
      _itemDict(std::move(items)),
      _amountPerItem(static_cast<float>(amount) / static_cast<float>(_itemDict.size())),
      _unpaidItemCount(RemainingItemCount()),
      _pool(pool) {
  for (const auto& [itemId, item] : _itemDict) {
    item->OnRewardEarned.Add(this, &AnimationInfo::OnItemArrived);
    item->OnAnimationEnd.Add(this, &AnimationInfo::OnItemEnded);
  }
}

// An item that goes back to the pool must not report its next flight to this animation.
void CollectibleHudBase::AnimationInfo::StopListeningTo(CollectibleHudItemBase& item) {
  item.OnRewardEarned.Remove(this, &AnimationInfo::OnItemArrived);
  item.OnAnimationEnd.Remove(this, &AnimationInfo::OnItemEnded);
}

void CollectibleHudBase::AnimationInfo::OnItemArrived(CollectibleHudItemBase& item) {
  const auto keepAlive = shared_from_this();
  AudioManager::Play(item.Data().GetItemReachedAudioSound());
  // Counted as paid before the event, so a listener that finishes the animation does not find this
  // share in UnpaidAmount again.
  --_unpaidItemCount;
  OnItemRewardEarned.Raise(_amountPerItem, item, *this);
}

void CollectibleHudBase::AnimationInfo::OnItemEnded(CollectibleHudItemBase& item) {
  const auto keepAlive = shared_from_this();
  // Listening stops and the id is read before the event, because its listener returns the item to
  // the pool.
  StopListeningTo(item);
  _itemDict.erase(item.ID());
  OnItemCompleted.Raise(item, *this);
  // A listener may have completed the animation already; the flag prevents a second OnCompleted.
  if (_itemDict.empty() && !AnimationFinished) FireComplete();
}

void CollectibleHudBase::AnimationInfo::ClearItems() {
  _unpaidItemCount = 0;
  // The member is emptied before the first item is returned, so code called from here sees no
  // remaining items.
  for (const auto& [itemId, item] : std::exchange(_itemDict, {})) {
    if (!item) continue;
    StopListeningTo(*item);
    _pool.Return(*item);
  }
}

void CollectibleHudBase::AnimationInfo::FireComplete() {
  const auto keepAlive = shared_from_this();  // the counter drops this record when it hears the event
  AnimationFinished = true;
  OnCompleted.Raise(*this);
}

void CollectibleHudBase::AnimationInfo::ManuelComplete() {
  ClearItems();
  FireComplete();
}
