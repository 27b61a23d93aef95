/*
 * Fills a fixed set of rows from the leaderboard event of the requested type and remembers that
 * event for later taps. A tap on the background or on a row takes the same path: it closes the
 * level start popup, then tells the event.
 */
#include "ui/level/banner/BannerLeaderboardPanel.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/LevelStartSignals.h"

ENGINE_COMPONENT(BannerLeaderboardPanel);

void BannerLeaderboardPanel::OnCreated() {
  backgroundButton->Clicked.Add(this, &BannerLeaderboardPanel::OnBackgroundClicked);
  for (const Ref<BannerLeaderboardUIItem>& item : leaderboardItems)
    item->button->Clicked.Add(this, &BannerLeaderboardPanel::OnBackgroundClicked);
}

void BannerLeaderboardPanel::UpdateView(BannerLeaderboardPanelType type) {
  _currentBannerLeaderboardEvent = BannerEvents::FindLeaderboard(type);
  if (!_currentBannerLeaderboardEvent)
    return Log::Error("Unhandled case at GetBannerLeaderboardEvent for type : {}", Engine::EnumName(type));
  _currentType = type;
  leaderboardPanelTitle->text = _currentBannerLeaderboardEvent->GetTitle();
  const std::vector<BannerLeaderboardPlayerData> rows = _currentBannerLeaderboardEvent->GetPlayerDatas();
  // The number of row objects is the limit. With 3 rows and 5 players the last two players are
  // left out; with 2 players the third row is hidden.
  for (std::size_t i = 0; i < leaderboardItems.size(); ++i) {
    if (i < rows.size())
      leaderboardItems[i]->UpdateView(rows[i], type);
    else
      leaderboardItems[i]->GetObject().SetActive(false);
  }
}

void BannerLeaderboardPanel::OnBackgroundClicked() {
  // The friends leaderboard belongs to no event screen, so a tap on it leaves the popup open.
  if (_currentType == BannerLeaderboardPanelType::None || _currentType == BannerLeaderboardPanelType::FacebookFriends)
    return;
  Signals::Get<CloseLevelStartPopup>().Dispatch();
  if (_currentBannerLeaderboardEvent) _currentBannerLeaderboardEvent->OnBannerClicked();
}
