#include "engine/assets/RegisterComponent.h"
#include "meta/rewards/MenuRewardControllerBase.h"
#include "meta/rewards/items/RewardFeedback.h"
#include "meta/rewards/items/TabRewardItems.h"

namespace {

// Base of the controllers that fly one picture to a tab of the navigation bar.
class TabRewardController : public MenuRewardControllerBase {
 public:
  Ref<TabRewardItem> rewardItem;

 protected:
  void FlyFrom(Vec3 worldPos) {
    rewardItem->Play(worldPos, {this, [this] {
                                  PlayRewardLandingHaptic();
                                  FinishController();
                                }});
  }
  void OnHide() override { rewardItem->Stop(); }

  BOOST_DESCRIBE_CLASS(TabRewardController, (MenuRewardControllerBase), (rewardItem), (), ())
};

// Flies the golden profile frame to the leaderboard tab.
class GoldenProfileRewardController : public TabRewardController {
  void OnShow() override { FlyFrom(DataAs<GoldenProfileRewardData>().WorldPos); }
  BOOST_DESCRIBE_CLASS(GoldenProfileRewardController, (TabRewardController), (), (), ())
};
ENGINE_COMPONENT(GoldenProfileRewardController);

// Flies a gift to the team tab.
class TeamGiftRewardController : public TabRewardController {
  void OnShow() override { FlyFrom(DataAs<TeamGiftRewardData>().WorldPos); }
  BOOST_DESCRIBE_CLASS(TeamGiftRewardController, (TabRewardController), (), (), ())
};
ENGINE_COMPONENT(TeamGiftRewardController);

}  // namespace
