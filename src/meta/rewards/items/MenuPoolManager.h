#pragma once
#include <map>
#include <optional>
#include <vector>

#include "foundation/managers/Singleton.h"
#include "foundation/records/SerializedDictionary.h"
#include "meta/rewards/items/FloatingRewardItem.h"
#include "meta/rewards/items/HudRewardAnimationUIItemBase.h"

namespace UI::MenuRewards {

// The template of a reward picture and the number of copies that its pool starts with.
struct VisualItemWithCount {
  Ref<BaseRewardItemContainer> Item;
  int Count = 0;
  BOOST_DESCRIBE_CLASS(VisualItemWithCount, (), (Item, Count), (), ())
};

// The template of a counter item and the number of copies that its pool starts with.
struct HudAnimationItemWithCount {
  Ref<HudRewardAnimationUIItemBase> Item;
  int Count = 0;
  BOOST_DESCRIBE_CLASS(HudAnimationItemWithCount, (), (Item, Count), (), ())
};

// The picture of one kind of event progress.
struct FloatingRewardInfo {
  Engine::Sprite FloatingRewardSprite;
  BOOST_DESCRIBE_CLASS(FloatingRewardInfo, (), (FloatingRewardSprite), (), ())
};

// Pools the reward pictures and items of the menu. A pool grows when it is empty and never shrinks. Asking for a type
// without a pool throws; the reward controller then logs it and completes its record.
class MenuPoolManager : public Singleton<MenuPoolManager> {
 public:
  SerializedDictionary<EventRewardType, VisualItemWithCount> rewardVisualItemPoolConfig;
  SerializedDictionary<EventRewardType, HudAnimationItemWithCount> hudRewardAnimationItemPoolConfig;
  Ref<BaseRewardAnimationUIItem> genericRewardAnimationItemTemplate;
  int genericRewardAnimationItemPoolAmount = 0;
  Ref<FloatingRewardItem> floatingRewardsPoolItem;
  SerializedDictionary<MenuRewardsType, FloatingRewardInfo> floatingRewardsItemPoolConfig;
  int floatingRewardsItemPoolInitialBatchSize = 0, floatingRewardsItemPoolNextBatchSize = 1;

  BaseRewardItemContainer& GetRewardVisualItemFromPool(EventRewardType rewardType, Object& parent, int amount,
                                                       bool isTimed);
  // Items come inactive.
  BaseRewardAnimationUIItem& GetRewardAnimationItemFromPool(EventRewardType rewardType, Object& parent, int amount,
                                                            bool isTimed);
  HudRewardAnimationUIItemBase& GetHudRewardAnimationItemFromPool(EventRewardType rewardType, Object& parent,
                                                                  int amount, bool isTimed);
  FloatingRewardItem& GetFloatingRewardsItemFromPool(MenuRewardsType menuRewardsType, Object& parent);
  FloatingRewardItem& GetFloatingRewardsItemFromPool(const Engine::Sprite& sprite, Object& parent);

  // The items that show these records. A record that has no items is logged, and nothing is taken.
  std::optional<RewardAnimationItems> GetConfiguredItemsFromPool(const MenuRewardsData& data, Object& parent);
  std::optional<RewardAnimationItems> GetConfiguredItemsFromPool(const MenuRewardsDatas& datas, Object& parent);
  static void StackSameTypeRewards(const BoardElementEarnData& data,
                                   Engine::OrderedMap<EventRewardType, int>& missionStackDict);

  void ReturnRewardVisualItemToPool(BaseRewardItemContainer& visual);
  void ReturnRewardAnimationItemToPool(BaseRewardAnimationUIItem& item);
  void ReturnRewardAnimationItemsToPool(const RewardAnimationItems& items);
  void ReturnFloatingRewardsItemToPool(FloatingRewardItem& item) { item.ResetItem(); }

  // The items that the reward popup leaves on the screen. An item leaves the store when it returns to the pool.
  void TemporarilyStoreAnimationItems(RewardAnimationItems items) {
    _temporarilyStoredAnimationItems = std::move(items);
  }
  RewardAnimationItems GetTemporarilyStoredAnimationItems(Object& parent);
  Ref<BaseRewardAnimationUIItem> GetTemporarilyStoredAnimationItemOfType(Object& parent, EventRewardType type);

  void OnCreated() override;

 private:
  BaseRewardItemContainer& CreateVisual(EventRewardType rewardType);
  FloatingRewardItem& TakeFloatingItem(const Engine::Sprite& sprite, Object& parent, int batchSize);
  void CreateFloatingItems(int count);
  void AddItems(const MenuRewardsData& data, Object& parent, RewardAnimationItems& items);

  std::map<EventRewardType, std::vector<Ref<BaseRewardItemContainer>>> _rewardVisualItemPoolContents;
  std::map<EventRewardType, std::vector<Ref<HudRewardAnimationUIItemBase>>> _hudRewardAnimationItemPoolContents;
  RewardAnimationItems _genericRewardAnimationItemPoolContents, _temporarilyStoredAnimationItems;
  std::vector<Ref<FloatingRewardItem>> _floatingRewardsPoolContents;

  BOOST_DESCRIBE_CLASS(MenuPoolManager, (Component),
                       (rewardVisualItemPoolConfig, hudRewardAnimationItemPoolConfig,
                        genericRewardAnimationItemTemplate, genericRewardAnimationItemPoolAmount,
                        floatingRewardsPoolItem, floatingRewardsItemPoolConfig, floatingRewardsItemPoolInitialBatchSize,
                        floatingRewardsItemPoolNextBatchSize),
                       (), ())
};

}  // namespace UI::MenuRewards

using UI::MenuRewards::MenuPoolManager;
