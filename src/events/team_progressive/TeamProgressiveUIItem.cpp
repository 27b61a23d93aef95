#include "engine/assets/RegisterComponent.h"
#include "social/leaderboards/widgets/LeaderboardUIItemPlayerWithTeamAndReward.h"

namespace {

// A team mate's row, with the pins and the reward of the rank.
class TeamProgressiveUIItem : public LeaderboardUIItemPlayerWithTeamAndReward {
 public:
  Ref<Engine::Image> trophyBg;  // behind the pins
  Engine::Sprite trophyBgSprite, playerTrophyBgSprite;

 protected:
  void OnInitialized(const RankingEntry& entry) override {
    LeaderboardUIItemPlayerWithTeamAndReward::OnInitialized(entry);
    trophyBg->sprite = entry.isPlayer ? playerTrophyBgSprite : trophyBgSprite;
  }

 private:
  BOOST_DESCRIBE_CLASS(TeamProgressiveUIItem, (LeaderboardUIItemPlayerWithTeamAndReward),
                       (trophyBg, trophyBgSprite, playerTrophyBgSprite), (), ())
};
ENGINE_COMPONENT(TeamProgressiveUIItem);

}  // namespace
