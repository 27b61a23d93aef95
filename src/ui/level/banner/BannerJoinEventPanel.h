/*
 * Declares the join offer, which holds one picture, title and text for each of three events and
 * shows one set at a time. Its owner calls ShowEventJoinContainer to fill and activate it, and
 * listens to JoinButtonClickCompleted to learn that the event has handled the tap.
 */
#pragma once
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "events/framework/EventTypes.h"
#include "ui/widgets/controls/GenericButton.h"

// The offer to join an event on the level start banner.
class BannerJoinEventPanel : public Component {
 public:
  Ref<Object> rushEventContainerGo, levelRaceEventContainerGo, winStreakEventContainerGo, rushEventLifeIconAtButton;
  Ref<GenericButton> joinButton;
  Ref<Engine::Label> titleText, infoText;
  // Despite the "TitleInfo" in two of the names, all three are used as titles.
  Engine::LocalisedText rushEventTitleLocalizedString, levelRaceTitleInfoLocalizedString,
      winStreakTitleInfoLocalizedString;
  Engine::LocalisedText rushEventInfoLocalizedString, levelRaceEventInfoLocalizedString,
      winStreakEventInfoLocalizedString;

  // Raised from the event's callback, not directly by the click.
  Event<> JoinButtonClickCompleted;

  void ShowEventJoinContainer(KnotwellEventType type);

  void OnCreated() override;

 private:
  void OnJoinButtonClicked();

  // Chosen by the last ShowEventJoinContainer; a click on the join button goes to the event of
  // this type.
  KnotwellEventType _displayingKnotwellEventType = KnotwellEventType::None;

  BOOST_DESCRIBE_CLASS(BannerJoinEventPanel, (Component),
                       (rushEventContainerGo, levelRaceEventContainerGo, winStreakEventContainerGo,
                        rushEventLifeIconAtButton, joinButton, titleText, infoText, rushEventTitleLocalizedString,
                        levelRaceTitleInfoLocalizedString, winStreakTitleInfoLocalizedString,
                        rushEventInfoLocalizedString, levelRaceEventInfoLocalizedString,
                        winStreakEventInfoLocalizedString),
                       (), ())
};
