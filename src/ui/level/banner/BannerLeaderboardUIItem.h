/*
 * Declares one reusable row, which holds the icons of all leaderboard types and picks one at each
 * UpdateView. The row does not handle taps itself: the owning panel attaches its own handler to
 * the button.
 */
#pragma once
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "events/framework/BannerEvents.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/controls/ProfileFrame.h"

// One player on the leaderboard of the level start banner.
class BannerLeaderboardUIItem : public Component {
 public:
  Ref<Engine::Label> rankText, playerNameText, scoreText;
  // Both are switched at every UpdateView, since a row may show another player next time.
  Ref<Object> playerBg, playerScoreBg;  // mark the player's own row
  Ref<Engine::Image> scoreIcon;
  Engine::Sprite scoreIconRushEvent, scoreIconBadgeRaceEvent, scoreIconWinStreakEvent, scoreIconLevelRaceEvent,
      scoreIconFacebookFriends;
  Ref<ProfileFrame> profileFrame;
  Ref<GenericButton> button;

  void UpdateView(const BannerLeaderboardPlayerData& data, BannerLeaderboardPanelType type);

 private:
  // Sets the sprite even when the icon is hidden, so sprite and leaderboard type stay in step.
  void ShowScoreIcon(const Engine::Sprite& sprite, bool isShown = true);

  BOOST_DESCRIBE_CLASS(BannerLeaderboardUIItem, (Component),
                       (rankText, playerNameText, scoreText, playerBg, playerScoreBg, scoreIcon, scoreIconRushEvent,
                        scoreIconBadgeRaceEvent, scoreIconWinStreakEvent, scoreIconLevelRaceEvent,
                        scoreIconFacebookFriends, profileFrame, button),
                       (), ())
};
