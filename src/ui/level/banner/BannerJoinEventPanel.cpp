/*
 * Fills the join offer for one event type and passes a tap on its button to that event.
 * ShowEventJoinContainer must come first, because the click handler looks the event up by the type
 * stored there.
 */
#include "ui/level/banner/BannerJoinEventPanel.h"

#include <string>

#include "engine/assets/RegisterComponent.h"
#include "events/framework/BannerEvents.h"
#include "foundation/signals/LevelStartSignals.h"

ENGINE_COMPONENT(BannerJoinEventPanel);

void BannerJoinEventPanel::OnCreated() { joinButton->Clicked.Add(this, &BannerJoinEventPanel::OnJoinButtonClicked); }

void BannerJoinEventPanel::ShowEventJoinContainer(KnotwellEventType type) {
  _displayingKnotwellEventType = type;
  // Called once for each kind, so the picture of the wanted event goes on and the other two go
  // off. The texts change for the matching kind alone.
  const auto offer = [&](KnotwellEventType kind, Object& picture, const std::string& title, const std::string& info) {
    picture.SetActive(kind == type);
    if (kind != type) return;
    titleText->text = title;
    infoText->text = info;
  };
  offer(KnotwellEventType::RushEvent, *rushEventContainerGo, rushEventTitleLocalizedString,
        rushEventInfoLocalizedString);
  offer(KnotwellEventType::LevelRaceEvent, *levelRaceEventContainerGo, levelRaceTitleInfoLocalizedString,
        levelRaceEventInfoLocalizedString);
  offer(KnotwellEventType::WinStreakEvent, *winStreakEventContainerGo, winStreakTitleInfoLocalizedString,
        winStreakEventInfoLocalizedString);
  rushEventLifeIconAtButton->SetActive(type == KnotwellEventType::RushEvent);
  GetObject().SetActive(true);
}

void BannerJoinEventPanel::OnJoinButtonClicked() {
  // Looked up at the time of the click; if the event is gone by then, the tap does nothing.
  IBannerJoinEvent* event = BannerEvents::FindJoinEvent(_displayingKnotwellEventType);
  if (!event) return;
  if (event->ShouldCloseLevelStartPopupAfterJoinClickAtBannerJoin()) Signals::Get<CloseLevelStartPopup>().Dispatch();
  // The event decides when joining is complete and then runs the callback, which lets the owning
  // banner choose its panel anew.
  event->OnJoinButtonClicked({this, [this] { JoinButtonClickCompleted.Raise(); }});
}
