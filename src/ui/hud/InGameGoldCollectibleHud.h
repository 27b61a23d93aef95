#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/text/Label.h"
#include "foundation/Names.h"

struct GoldCollectibleHudItemData {};  // how a coin flies

// The gold of the level. Coins do not fly to it yet: they are there at once.
class InGameGoldCollectibleHud : public Component {
 public:
  using Data = std::shared_ptr<const GoldCollectibleHudItemData>;

  Ref<Engine::Label> totalAmountText;
  std::vector<Data> TempDatas = std::vector<Data>(3), BonusDatas = std::vector<Data>(3);  // left, middle, right

  void SetCurrentAmount(long long amount);
  void AddWithTextAnim(long long amount) { SetCurrentAmount(_currentAmount + amount); }
  void AddWithItemAnim(const std::string& /*animId*/, int amount, Vec3 /*position*/,
                       const std::vector<std::pair<int, Data>>& /*datas*/) {
    AddWithTextAnim(amount);
  }
  int IncreaseAndReturnAnimIndex() { return ++_animIndex; }
  long long CurrentAmount() const { return _currentAmount; }

 private:
  long long _currentAmount = 0;
  int _animIndex = 0;
  BOOST_DESCRIBE_CLASS(InGameGoldCollectibleHud, (Component), (totalAmountText), (), ())
};
