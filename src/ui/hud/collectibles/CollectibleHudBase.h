#pragma once
#include <optional>
#include <string>
#include <vector>

#include "board/effects/camera/BoardCameraSettings.h"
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
  // One running animation.
  struct AnimationInfo {
    Engine::OrderedMap<int, Ref<CollectibleHudItemBase>> ItemDict;  // the items whose flight has not ended, by id
    float AmountPerItem = 0;
    int UnpaidItemCount = 0;
  };

  CollectibleHudItemBase& CreateItem(const std::string& animId, int id, Vec3 position,
                                     const CollectibleHudItemBase::FlightData& data, float animDelay);
  AnimationInfo* FindAnimationOf(const CollectibleHudItemBase& item);
  void OnItemArrived(CollectibleHudItemBase& item);
  void AnimationInfo_OnItemCompleted(CollectibleHudItemBase& item);
  void Release(CollectibleHudItemBase& item);

  Engine::OrderedMap<std::string, AnimationInfo> animationInfoDict;
  std::optional<CollectibleItemPool<CollectibleHudItemBase>> pool;

  BOOST_DESCRIBE_CLASS(CollectibleHudBase, (Component),
                       (totalAmountText, collectibleHudItemTemplate, poolSize, maxPoolSize, increaseAmountTweenDuration,
                        displayOption),
                       (), ())
};
