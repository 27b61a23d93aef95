/*
 * Fetches a team from the backend and then opens its panel, or a dialog if that fails. The team
 * object is shared with the panel, and UpdateTeamData fills it before the panel is requested.
 */
#include "social/teams/TeamInfoView.h"

#include "foundation/signals/ScreenSignals.h"
#include "sdk/core/MarketingSDK.h"
#include "social/teams/TeamManager.h"
#include "social/teams/ui/TeamInfoPanel.h"

void ShowTeamInfo(const std::string& teamId, Object& parent, const Action<bool>& onComplete) {
  if (!TeamManager::Instance()) return onComplete(false);
  std::shared_ptr<TeamData> team = TeamManager::MyPlayerTeamData();  // whose card offers more
  if (!team || team->teamId != teamId) {
    // For a foreign team the id is enough to start with, because the fetch looks the team up by
    // it.
    team = std::make_shared<TeamData>();
    team->teamId = teamId;
  }
  const auto show = [team, &parent, onComplete](bool isFilled) {
    if (isFilled)
      Signals::Get<RequestIndependentUIShow>().Dispatch(
          TeamInfoPanel::Name, std::make_shared<TeamInfoPanelProperties>(team, true, true, Ref<Object>(&parent)));
    else
      ShowInfoDialog(MarketingSDK::IsConnectedToInternet() ? TeamManager::Instance()->errorLocalizedString.Text()
                                                           : Engine::LocalisedText{"Internet/Needed"}.Text());
    // Runs in both cases, so the caller learns of a failure too.
    onComplete(isFilled);
  };
  TeamManager::Instance()->UpdateTeamData(team, true, {&parent, show});
}
