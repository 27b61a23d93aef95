#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/OrderedMap.h"
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "ui/hud/collectibles/CollectibleHudItemBase.h"
#include "ui/hud/collectibles/CollectibleItemPool.h"

// A number on the HUD that is fed by flying items. Each item adds an equal share of the amount when it arrives.
class CollectibleHudBase : public Component {
 public:
  enum class DisplayOption { None, Dot, Comma, Abbreviation };
  BOOST_DESCRIBE_NESTED_ENUM(DisplayOption, None, Dot, Comma, Abbreviation)
  using ItemCounts = std::vector<std::pair<int, CollectibleHudItemBase::FlightData>>;
  using ItemPool = CollectibleItemPool<CollectibleHudItemBase>;

  // One running animation: the items of one call, each of which pays the same share.
  class AnimationInfo : public Tracked, public std::enable_shared_from_this<AnimationInfo> {
   public:
    using Items = Engine::OrderedMap<int, Ref<CollectibleHudItemBase>>;

    AnimationInfo(std::string id, int amount, Items items, ItemPool& pool);

    bool AnimationFinished = false;
    Event<AnimationInfo&> OnCompleted;
    Event<float, CollectibleHudItemBase&, AnimationInfo&> OnItemRewardEarned;
    Event<CollectibleHudItemBase&, AnimationInfo&> OnItemCompleted;

    const std::string& ID() const { return _id; }
    const Items& ItemDict() const { return _itemDict; }  // the items whose flight has not ended, by id
    int RemainingItemCount() const { return static_cast<int>(_itemDict.size()); }
    float AmountPerItem() const { return _amountPerItem; }
    // Items that have arrived and only wait for their particles have paid already.
    float UnpaidAmount() const { return _amountPerItem * static_cast<float>(_unpaidItemCount); }

    void ClearItems();  // returns them to the pool, paid or not
    void FireComplete();
    void ManuelComplete();  // both of the above

   private:
    void OnItemArrived(CollectibleHudItemBase& item);
    void OnItemEnded(CollectibleHudItemBase& item);
    void StopListeningTo(CollectibleHudItemBase& item);

    std::string _id;
    Items _itemDict;
    float _amountPerItem;
    int _unpaidItemCount;
    ItemPool& _pool;
  };
  using Animations = Engine::OrderedMap<std::string, std::shared_ptr<AnimationInfo>>;

  Ref<Engine::Label> totalAmountText;
  Ref<CollectibleHudItemBase> collectibleHudItemTemplate;
  int poolSize = 10, maxPoolSize = 10;
  float increaseAmountTweenDuration = 0.5f;
  DisplayOption displayOption = DisplayOption::None;

  Event<std::string> OnAnimStart, OnAnimComplete;  // with the id of the animation

  void SetCurrentAmount(long long amount);
  void Add(long long amount);
  void AddWithTextAnim(long long amount);
  // `animId` must not be running already.
  virtual void AddWithItemAnim(const std::string& animId, int amount, Vec3 position, const ItemCounts& datas);

  long long CurrentAmount() const;
  Engine::RectTransform& Rect() const { return GetObject().GetRect(); }
  const Animations& Anims() const { return animationInfoDict; }
  bool WillPlayMenuAnim() const { return !animationInfoDict.empty(); }
  static std::string FormatAmount(long long amount, DisplayOption option);

  void OnCreated() override;
  void OnDisabled() override;  // finishes all animations at once

 protected:
  virtual void SetAmountWithAnim();
  virtual void AnimationInfo_OnItemRewardEarned(float amount);
  void UpdateCurrentAmount(double value);

  double currentAmount = 0, currentAmountTarget = 0;
  Engine::Tween increaseAmountTween;

 private:
  CollectibleHudItemBase& CreateItem(const std::string& animId, int id, Vec3 position,
                                     const CollectibleHudItemBase::FlightData& data, float animDelay);
  void AnimationInfo_OnCompleted(AnimationInfo& animation);

  std::optional<ItemPool> pool;
  Animations animationInfoDict;

  BOOST_DESCRIBE_CLASS(CollectibleHudBase, (Component),
                       (totalAmountText, collectibleHudItemTemplate, poolSize, maxPoolSize, increaseAmountTweenDuration,
                        displayOption),
                       (), ())
};
