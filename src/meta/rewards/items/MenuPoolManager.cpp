/*
 * Hands out the pictures, animated items and floating pictures that the menu uses to show rewards,
 * and takes them back for reuse. OnCreated() fills the pools from the configured templates; after
 * that a request takes a free object or, if there is none, copies the template again.
 * GetConfiguredItemsFromPool() sits on top of this and turns reward records into ready items. How
 * an object counts as free differs: animation items carry an IsInUse flag, reward pictures answer
 * IsInUse() themselves, and floating items are free while their parent is the object of this
 * manager. Borrowed objects live under other parents, so a destroyed screen can take them along,
 * and every search first drops such dead references.
 */
#include "meta/rewards/items/MenuPoolManager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/assets/RegisterComponent.h"
#include "engine/data/EnumWords.h"
#include "foundation/enums/EnumExtensions.h"
#include "foundation/utils/RewardKinds.h"
#include "meta/rewards/items/PooledCopy.h"

ENGINE_COMPONENT(MenuPoolManager);

namespace UI::MenuRewards {

namespace {

// Looks up a configuration entry and throws std::out_of_range when it is missing. OnCreated() also
// calls it just for that check and ignores the result.
template <class Config, class Type>
const auto& PoolEntry(const Config& config, Type type) {
  const auto found = config.find(type);
  if (found == config.end()) throw std::out_of_range("The menu pool has no entry for " + Engine::EnumName(type));
  return found->second;
}

// Returns null when nothing is free, and the caller then makes a new copy. The result points to
// the item itself and not into the vector, so it stays valid when the pool grows.
template <class T, class IsFree>
T* FindFreeItem(std::vector<Ref<T>>& pool, IsFree isFree) {
  std::erase(pool, nullptr);  // destroyed together with a screen that had borrowed them
  const auto found = std::ranges::find_if(pool, [&](const Ref<T>& item) { return isFree(*item); });
  return found == pool.end() ? nullptr : found->Get();
}

// Shared by the generic pool and the counter pools. The reset comes before Initialize() so that
// nothing from the last use overwrites the new type and amount. IsInUse is set before the item is
// handed out, otherwise the next request could pick the same one.
template <class T>
T& TakeAnimationItem(std::vector<Ref<T>>& pool, const T& original, Object& parent, EventRewardType type, int amount,
                     bool isTimed) {
  T* item = FindFreeItem(pool, [](const T& each) { return !each.IsInUse; });
  if (!item) item = pool.emplace_back(MakePooledCopy(original, parent)).Get();
  item->ResetItem();
  item->Initialize(type, amount, isTimed);
  item->GetObject().SetParent(&parent, false);
  item->IsInUse = true;
  return *item;
}

// Must list the same types that AddItems() handles. A type that is let through here without a case
// there ends in the default branch, whose cast throws std::bad_cast if the record is not a
// BoardElementEarnData.
bool HasRewardItems(const MenuRewardsData& data) {
  using enum MenuRewardsType;
  for (const MenuRewardsType type :
       {Gold, BoardElementEarn, UnlimitedHealth, LevelEndStar, MaxHealth, Health, DoubleBooster})
    if (data.MenuRewardsType == type) return true;
  Log::Error("Unhandled case in MenuRewardsPoolManager: {0}", Engine::EnumName(data.MenuRewardsType));
  return false;
}

}  // namespace

void MenuPoolManager::OnCreated() {
  Singleton::OnCreated();
  // A second manager that is not the instance stops here and fills no pools.
  if (!IsInstance()) return;
  for (const auto& [type, entry] : rewardVisualItemPoolConfig)
    for (int i = 0; i < entry.Count; ++i) CreateVisual(type);
  for (const auto& [type, entry] : hudRewardAnimationItemPoolConfig)
    for (int i = 0; i < entry.Count; ++i)
      _hudRewardAnimationItemPoolContents[type].emplace_back(MakePooledCopy(*entry.Item, GetObject()));
  for (int i = 0; i < genericRewardAnimationItemPoolAmount; ++i)
    _genericRewardAnimationItemPoolContents.emplace_back(
        MakePooledCopy(*genericRewardAnimationItemTemplate, GetObject()));
  CreateFloatingItems(floatingRewardsItemPoolInitialBatchSize);

  // A gap in the configuration would otherwise show only when a player first earns that reward.
  for (int i = static_cast<int>(EventRewardType::Gold); i <= static_cast<int>(EventRewardType::DoubleBoosterTimed);
       ++i) {
    // The cast from a running number relies on the enum values between Gold and DoubleBoosterTimed
    // having no holes.
    const auto type = static_cast<EventRewardType>(i);
    PoolEntry(rewardVisualItemPoolConfig, type);
    // Only rewards that fly to a counter need a counter template; the others use the generic one.
    if (Game::Common::IsHudReward(type)) PoolEntry(hudRewardAnimationItemPoolConfig, type);
  }
  for (int i = 0; i <= static_cast<int>(MenuRewardsType::PopupRewardEarn); ++i) {
    const auto type = static_cast<MenuRewardsType>(i);
    // FloatingRewards itself may lack an entry. Its picture can be passed directly to the overload
    // that takes a sprite.
    if (IsFloatingReward(type) && type != MenuRewardsType::FloatingRewards)
      PoolEntry(floatingRewardsItemPoolConfig, type);
  }
}

// Initialize() runs once for each copy, here. A picture that is reused later only gets ResetItem()
// and Configure().
BaseRewardItemContainer& MenuPoolManager::CreateVisual(EventRewardType rewardType) {
  BaseRewardItemContainer& visual =
      MakePooledCopy(*PoolEntry(rewardVisualItemPoolConfig, rewardType).Item, GetObject());
  visual.Initialize();
  _rewardVisualItemPoolContents[rewardType].emplace_back(visual);
  return visual;
}

void MenuPoolManager::CreateFloatingItems(int count) {
  for (int i = 0; i < count; ++i)
    _floatingRewardsPoolContents.emplace_back(MakePooledCopy(*floatingRewardsPoolItem, GetObject()));
}

// For a type without configuration the lookup by index yields an empty pool, so the request goes
// on to CreateVisual(), which throws.
BaseRewardItemContainer& MenuPoolManager::GetRewardVisualItemFromPool(EventRewardType rewardType, Object& parent,
                                                                      int amount, bool isTimed) {
  BaseRewardItemContainer* visual = FindFreeItem(_rewardVisualItemPoolContents[rewardType],
                                                 [](const BaseRewardItemContainer& each) { return !each.IsInUse(); });
  if (!visual) visual = &CreateVisual(rewardType);
  visual->GetObject().SetParent(&parent, false);
  visual->ResetItem();
  visual->Configure(rewardType, amount, isTimed);
  return *visual;
}

BaseRewardAnimationUIItem& MenuPoolManager::GetRewardAnimationItemFromPool(EventRewardType rewardType, Object& parent,
                                                                           int amount, bool isTimed) {
  return TakeAnimationItem(_genericRewardAnimationItemPoolContents, *genericRewardAnimationItemTemplate, parent,
                           rewardType, amount, isTimed);
}

// The template is looked up even when a free item exists, so a type without configuration throws
// in every case.
HudRewardAnimationUIItemBase& MenuPoolManager::GetHudRewardAnimationItemFromPool(EventRewardType rewardType,
                                                                                 Object& parent, int amount,
                                                                                 bool isTimed) {
  return TakeAnimationItem(_hudRewardAnimationItemPoolContents[rewardType],
                           *PoolEntry(hudRewardAnimationItemPoolConfig, rewardType).Item, parent, rewardType, amount,
                           isTimed);
}

FloatingRewardItem& MenuPoolManager::GetFloatingRewardsItemFromPool(MenuRewardsType menuRewardsType, Object& parent) {
  // TakeFloatingItem() reads the last item of the pool after growing it, so a batch must hold at
  // least one. With a configured batch size of 5, one new item is handed out and four stay free;
  // with 0 the batch becomes 1.
  return TakeFloatingItem(PoolEntry(floatingRewardsItemPoolConfig, menuRewardsType).FloatingRewardSprite, parent,
                          std::max(floatingRewardsItemPoolNextBatchSize, 1));
}

FloatingRewardItem& MenuPoolManager::GetFloatingRewardsItemFromPool(const Engine::Sprite& sprite, Object& parent) {
  return TakeFloatingItem(sprite, parent, 1);
}

// An item that is taken but not shown yet is inactive too, so only its parent tells that it is free.
FloatingRewardItem& MenuPoolManager::TakeFloatingItem(const Engine::Sprite& sprite, Object& parent, int batchSize) {
  FloatingRewardItem* item = FindFreeItem(_floatingRewardsPoolContents, [this](const FloatingRewardItem& each) {
    return each.GetObject().Parent() == &GetObject();
  });
  if (!item) {
    CreateFloatingItems(batchSize);
    item = _floatingRewardsPoolContents.back().Get();
  }
  // The reset has to come before the new parent is set, because ReturnFloatingRewardsItemToPool()
  // consists of the same call. The item counts as taken from the moment its parent is no longer
  // this manager, so `parent` must be another object.
  item->ResetItem();
  item->GetObject().SetParent(&parent, false);
  item->ConfigureItem(sprite);
  return *item;
}

// Adds to what the map already holds, so several records can be summed into one map. Entries of 5
// and 3 for the same type give 8.
void MenuPoolManager::StackSameTypeRewards(const BoardElementEarnData& data,
                                           Engine::OrderedMap<EventRewardType, int>& missionStackDict) {
  for (const auto& [type, amount] : data.EventRewardTypes) missionStackDict[type] += amount;
}

// Counter items and the double booster stay under the manager, next to the free items; their
// IsInUse flag tells them apart. Only board element rewards are placed under `parent`.
void MenuPoolManager::AddItems(const MenuRewardsData& data, Object& parent, RewardAnimationItems& items) {
  const auto addCounterItem = [&](EventRewardType type) -> BaseRewardAnimationUIItem& {
    return *items.emplace_back(
        GetHudRewardAnimationItemFromPool(type, GetObject(), data.Amount, Game::Common::IsTimedReward(type)));
  };
  switch (data.MenuRewardsType) {
    case MenuRewardsType::Gold: addCounterItem(EventRewardType::Gold); break;
    case MenuRewardsType::UnlimitedHealth: addCounterItem(EventRewardType::UnlimitedHealthBooster); break;
    case MenuRewardsType::LevelEndStar: addCounterItem(EventRewardType::Star); break;
    case MenuRewardsType::MaxHealth: addCounterItem(EventRewardType::MaxHealth); break;
    case MenuRewardsType::Health: addCounterItem(EventRewardType::Health).ArrangeAsLivesRefill(); break;
    case MenuRewardsType::DoubleBooster:
      items.emplace_back(
          GetRewardAnimationItemFromPool(EventRewardType::DoubleBoosterTimed, GetObject(), data.Amount, true));
      break;
    default:
      const auto& elements = dynamic_cast<const BoardElementEarnData&>(data);
      Engine::OrderedMap<EventRewardType, int> sums;
      StackSameTypeRewards(elements, sums);
      // A sum of 3 gives three items that show 1 each when split, and otherwise a single item that
      // shows 3. A split sum of 0 gives no item.
      const bool isSplit = elements.SplitSameTypeItems;
      for (const auto& [type, sum] : sums)
        for (int i = 0; i < (isSplit ? sum : 1); ++i)
          items.emplace_back(
              GetRewardAnimationItemFromPool(type, parent, isSplit ? 1 : sum, Game::Common::IsTimedReward(type)));
  }
}

// An empty optional means that the record type has no items. That differs from an empty list,
// which a board element record without rewards produces.
std::optional<RewardAnimationItems> MenuPoolManager::GetConfiguredItemsFromPool(const MenuRewardsData& data,
                                                                                Object& parent) {
  if (!HasRewardItems(data)) return std::nullopt;
  RewardAnimationItems items;
  AddItems(data, parent, items);
  return items;
}

std::optional<RewardAnimationItems> MenuPoolManager::GetConfiguredItemsFromPool(const MenuRewardsDatas& datas,
                                                                                Object& parent) {
  // All records are checked before the first item is taken, so a refused list leaves no items
  // marked as in use. The check stops at the first unsupported record, and null records are
  // skipped here and below.
  if (std::ranges::any_of(datas, [](const auto& data) { return data && !HasRewardItems(*data); })) return std::nullopt;
  RewardAnimationItems items;
  for (const std::shared_ptr<MenuRewardsData>& data : datas)
    if (data) AddItems(*data, parent, items);
  return items;
}

// Moving the picture back under the manager keeps it from being destroyed with the screen that
// borrowed it.
void MenuPoolManager::ReturnRewardVisualItemToPool(BaseRewardItemContainer& visual) {
  visual.GetObject().SetParent(&GetObject(), false);
  visual.ResetItem();
}

void MenuPoolManager::ReturnRewardAnimationItemToPool(BaseRewardAnimationUIItem& item) {
  // Without this the store would still list an item that the pool may already have given to
  // someone else.
  std::erase(_temporarilyStoredAnimationItems, &item);
  item.GetObject().SetParent(&GetObject());
  item.ResetItem();
}

void MenuPoolManager::ReturnRewardAnimationItemsToPool(const RewardAnimationItems& items) {
  for (const Ref<BaseRewardAnimationUIItem>& item : items)
    if (item) ReturnRewardAnimationItemToPool(*item);
}

// Returns a copy of the list on purpose: the caller can walk through it and return the items,
// while each return erases from the store itself. The items remain stored until then.
RewardAnimationItems MenuPoolManager::GetTemporarilyStoredAnimationItems(Object& parent) {
  for (const Ref<BaseRewardAnimationUIItem>& item : _temporarilyStoredAnimationItems)
    item->GetObject().SetParent(&parent);
  return _temporarilyStoredAnimationItems;
}

// Finds the first stored item of the type and leaves it in the store, so asking again before it is
// returned gives the same item. The result is null, with a logged error, if there is none.
Ref<BaseRewardAnimationUIItem> MenuPoolManager::GetTemporarilyStoredAnimationItemOfType(Object& parent,
                                                                                        EventRewardType type) {
  for (const Ref<BaseRewardAnimationUIItem>& item : _temporarilyStoredAnimationItems) {
    if (item->EventRewardType() != type) continue;
    item->GetObject().SetParent(&parent);
    return item;
  }
  Log::Error("Reward item of type {0} was not stored temporarily to pool", Engine::EnumName(type));
  return nullptr;
}

}  // namespace UI::MenuRewards
