#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/tween/Tween.h"
#include "ui/hud/collectibles/CollectibleHudBase.h"
#include "ui/hud/collectibles/CollectibleHudItemData.h"

// The counter of the gold won in a level. It jumps by each coin's share instead of counting up.
class InGameGoldCollectibleHud : public CollectibleHudBase {
 public:
  using Data = std::shared_ptr<GoldCollectibleHudItemData>;

  Ref<Object> itemReachAnimTarget;          // punched at each arrival
  std::vector<Data> TempDatas, BonusDatas;  // for special pieces and for bonus coins; left, centre and right lane

  // `position` is a place on the board.
  void AddWithItemAnim(const std::string& animId, int amount, Vec3 position, const ItemCounts& datas) override;
  int IncreaseAndReturnAnimIndex() { return ++_animIndex; }

  void OnDisabled() override;

 protected:
  void SetAmountWithAnim() override { UpdateCurrentAmount(currentAmountTarget); }
  void AnimationInfo_OnItemRewardEarned(float amount) override;

 private:
  Engine::Tween itemReachAnim;
  int _animIndex = 0;

  BOOST_DESCRIBE_CLASS(InGameGoldCollectibleHud, (CollectibleHudBase), (itemReachAnimTarget, TempDatas, BonusDatas), (),
                       ())
};
