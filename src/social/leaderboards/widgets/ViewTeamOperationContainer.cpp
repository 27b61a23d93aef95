/*
 * Keeps the bubble's state in the id of the offered team, which is empty while the bubble is
 * closed, and in a flag that makes Toggle ignore taps while a team's panel is being opened or is
 * open. Toggle sets the id, Hide clears it, and both let ScaleTo do the visible part.
 */
#include "social/leaderboards/widgets/ViewTeamOperationContainer.h"

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/signals/LeaderboardSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "social/teams/TeamInfoView.h"

ENGINE_COMPONENT(ViewTeamOperationContainer);

void ViewTeamOperationContainer::OnCreated() {
  button->Clicked.Add(this, &ViewTeamOperationContainer::ViewTeam);
  Signals::Get<TeamInfoClosedSignal>().AddListener(this, [this] { _waitingForTeamInfo = false; });
  // Starts closed, to match the empty id.
  GetTransform().SetLocalScale({0, 0, 1});
}

void ViewTeamOperationContainer::Toggle(const std::string& teamID, const Object& row, bool flipDownwards) {
  if (_waitingForTeamInfo) return;
  if (teamID.empty() || teamID == _teamIDToView) return Hide();
  _teamIDToView = teamID;
  viewTeamUI->GetTransform().SetLocalAngle(flipDownwards ? 180 : 0);
  button->GetTransform().SetLocalAngle(flipDownwards ? 180 : 0);  // its caption stays upright
  const Engine::RectTransform& rect = row.GetRect();
  const Vec2 middle = rect.LocalRect().Center();
  GetTransform().SetPosition(rect.PointToWorld({middle.x, middle.y + (flipDownwards ? flippedOffset : offset)}));
  ScaleTo(1);
}

void ViewTeamOperationContainer::Hide() {
  // Clearing the id here makes a second Hide do nothing, so scrolling may call it often.
  if (std::exchange(_teamIDToView, {}).empty()) return;
  ScaleTo(0);
}

void ViewTeamOperationContainer::ScaleTo(float scale) {
  // Two tweens would otherwise pull the same scale in different directions.
  _scaleTween.Kill();
  _scaleTween = Engine::Tweens::Scale(GetObject(), {scale, scale, 1}, scaleDuration);
}

void ViewTeamOperationContainer::ViewTeam() {
  if (!_teamIDToView.empty()) {
    // Set before the request, or an answer that comes at once would be overwritten.
    _waitingForTeamInfo = true;
    const Action<bool> onComplete(this, [this](bool isOpened) { _waitingForTeamInfo = isOpened; });
    if (teamInfoPanelContainer)
      ShowTeamInfo(_teamIDToView, *teamInfoPanelContainer, onComplete);
    else
      Signals::Get<LeaderboardViewTeamInfoRequested>().Dispatch(_teamIDToView, onComplete);
    // Has to follow the request, as it empties the id that was passed on.
    Hide();
  }
  TallymetricEventHelper::SendClickEvent(screenName, ClickButtonNames::TeamInfoButton);
}
