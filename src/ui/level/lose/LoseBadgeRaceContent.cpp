/*
 * Warns a player in the badge race that giving up would cost the win streak multiplier.
 * PrepareAndShow fills the row of multipliers and the icon's text, then hands over to Present,
 * which calls Show for the pop-in. All values are read again at each showing.
 */
#include <string>
#include <vector>

#include "engine/assets/RegisterComponent.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Tween.h"
#include "engine/tween/Tweens.h"
#include "events/framework/EventSystemSaveData.h"
#include "events/framework/EventTypes.h"
#include "events/races/BadgeRaceEventManager.h"
#include "events/races/screens/BadgeRaceEventPopupMultiplierVisual.h"
#include "ui/level/lose/ALoseContent.h"

namespace {

// Warns that the multiplier of the badge race would drop.
class LoseBadgeRaceContent : public ALoseContent {
 public:
  Engine::LocalisedText infoLocalizedString;
  Ref<Object> eventIconGo, multiplierVisualContainerTransform;
  Ref<Engine::Label> eventIconProgressText;
  std::vector<Ref<BadgeRaceEventPopupMultiplierVisual>> multiplierVisuals;

  std::string ConfirmationYesClickButtonName() const override { return ClickButtonNames::ConfirmationYesLoseBadgeRace; }
  // The player must have joined the race and have a next multiplier above 1; at 1 there is no
  // bonus to lose.
  bool CanBeShown() const override {
    return EventSystemSaveData::GetHasJoined(KnotwellEventType::BadgeRaceEvent) &&
           BadgeRaceEventManager::GetNextWinStreakMultiplier() > 1;
  }

  Engine::Sequence PrepareAndShow() override {
    const std::vector<int>& multipliers = BadgeRaceEventRemoteSettings::WinStreakMultipliers;
    const int next = BadgeRaceEventManager::GetNextWinStreakMultiplier();
    // With five visuals and four multipliers, the fifth visual is hidden and skipped, which also
    // keeps the index inside the list. Multipliers beyond the last visual are not shown.
    for (int i = 0; i < std::ssize(multiplierVisuals); ++i) {
      multiplierVisuals[i]->GetObject().SetActive(i < std::ssize(multipliers));
      if (i >= std::ssize(multipliers)) continue;
      multiplierVisuals[i]->SetMultiplierValue(multipliers[i]);
      // The entry equal to the next multiplier is the one marked, so the icon's text and the row
      // agree.
      multiplierVisuals[i]->SetState(multipliers[i] == next, i, nullptr);
    }
    eventIconProgressText->text = Engine::ToText(next);
    return Present(0, infoLocalizedString);
  }

 protected:
  // The count is not used. PopIn sets both scales to 0 while the sequence is being built, so the
  // multipliers stay hidden during the icon's 0.25 seconds and then take 0.25 of their own.
  Engine::Sequence Show(int) override {
    return Engine::Tweens::NewSequence()
        .Append(PopIn(*eventIconGo, 0.25f))
        .Append(PopIn(*multiplierVisualContainerTransform, 0.25f));
  }

 private:
  BOOST_DESCRIBE_CLASS(LoseBadgeRaceContent, (ALoseContent),
                       (infoLocalizedString, eventIconGo, multiplierVisualContainerTransform, eventIconProgressText,
                        multiplierVisuals),
                       (), ())
};
ENGINE_COMPONENT(LoseBadgeRaceContent);

}  // namespace
