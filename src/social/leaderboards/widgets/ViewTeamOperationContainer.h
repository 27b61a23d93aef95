#pragma once
#include <string>

#include "analytics/GameScreenNames.h"
#include "engine/tween/Tween.h"
#include "ui/widgets/controls/GenericButton.h"

// The bubble beside a tapped row, whose button opens the panel of the row's team. Put one beside the list, not into it:
//
//   list rows: OnClicked -> bubble->Toggle(row.Entry().teamID, row.GetObject(), isInUpperHalf);
//   list scrolls: bubble->Hide();
class ViewTeamOperationContainer : public Component {
 public:
  Ref<Object> viewTeamUI;  // the body, whose arrow points down to the row
  Ref<GenericButton> button;
  float offset = 0, flippedOffset = 0;  // from the row's middle to the bubble above or below it
  float scaleDuration = 0.05f;
  std::string screenName = GameScreenNames::Leaderboard;  // of its click events
  // Where the team's panel opens. Without one, the leaderboards page opens it.
  Ref<Object> teamInfoPanelContainer;

  // Opens the bubble at the row. It closes instead when the row has no team or its bubble is open already.
  void Toggle(const std::string& teamID, const Object& row, bool flipDownwards);
  void Hide();
  bool IsShown() const { return !_teamIDToView.empty(); }

  void OnCreated() override;

  static constexpr Engine::Note Notes[] = {{"teamInfoPanelContainer", Engine::MayBeUnbound}};

 private:
  void ViewTeam();
  void ScaleTo(float scale);

  std::string _teamIDToView;
  bool _waitingForTeamInfo = false;
  Engine::Tween _scaleTween;
  BOOST_DESCRIBE_CLASS(ViewTeamOperationContainer, (Component),
                       (viewTeamUI, button, offset, flippedOffset, scaleDuration, screenName, teamInfoPanelContainer),
                       (), ())
};
