#pragma once
#include "social/leaderboards/widgets/LeaderboardUIItem.h"
#include "ui/widgets/images/AdvancedImage.h"

// A team's row with its logo and the number of its members.
class LeaderboardUIItemTeam : public LeaderboardUIItem {
 public:
  Ref<Engine::Label> capacityText;
  Ref<AdvancedImage> teamAvatar;

  void RemoveUser() override;

 protected:
  void OnInitialized(const RankingEntry& entry) override;

 private:
  BOOST_DESCRIBE_CLASS(LeaderboardUIItemTeam, (LeaderboardUIItem), (capacityText, teamAvatar), (), ())
};
