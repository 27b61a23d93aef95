#pragma once
#include <vector>

#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "ui/widgets/controls/GenericButton.h"

// Introduces teams to a player who is in none: at which level they open, then the way to join one.
class TeamLockedPanel : public Component {
 public:
  Ref<Object> unlocksTextContainer, joinButtonContainer, arrowGo;
  std::vector<Ref<Engine::Label>> unlocksTexts;
  Engine::LocalisedText unlockedsAtLocalizedString;
  Ref<GenericButton> joinButton;
  Event<> OnJoinButtonClickedAction;

  void Show();
  void OnCreated() override;

 private:
  BOOST_DESCRIBE_CLASS(TeamLockedPanel, (Component),
                       (unlocksTextContainer, unlocksTexts, unlockedsAtLocalizedString, joinButtonContainer, joinButton,
                        arrowGo),
                       (), ())
};
