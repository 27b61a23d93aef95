/*
 * Declares the leaderboard, whose rows are placed in advance and reused for whichever event
 * UpdateView is given. UpdateView leaves the panel object's own active state alone, so the owner
 * has to switch it on.
 */
#pragma once
#include <vector>

#include "engine/text/Label.h"
#include "events/framework/BannerEvents.h"
#include "ui/level/banner/BannerLeaderboardUIItem.h"
#include "ui/widgets/controls/GenericButton.h"

// The small leaderboard on the level start banner. A tap hands over to its event.
class BannerLeaderboardPanel : public Component {
 public:
  std::vector<Ref<BannerLeaderboardUIItem>> leaderboardItems;
  Ref<GenericButton> backgroundButton;
  Ref<Engine::Label> leaderboardPanelTitle;

  void UpdateView(BannerLeaderboardPanelType type);

  void OnCreated() override;

 private:
  void OnBackgroundClicked();

  BannerLeaderboardPanelType _currentType = BannerLeaderboardPanelType::None;
  // Kept from the last UpdateView so that a tap reaches the event whose rows are on show; null if
  // none was found.
  Ref<IBannerLeaderboardEvent> _currentBannerLeaderboardEvent;

  BOOST_DESCRIBE_CLASS(BannerLeaderboardPanel, (Component), (leaderboardItems, backgroundButton, leaderboardPanelTitle),
                       (), ())
};
