/*
 * Builds the warning for a player who has joined the seven streak event. PrepareAndShow writes the
 * stage reached and puts the localised event name into the localised sentence, then leaves the
 * rest to Present; Show lets the text and the icon appear one after the other.
 */
#include <algorithm>
#include <string>

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Tween.h"
#include "engine/tween/Tweens.h"
#include "events/seven_streak/SevenStreakEventConstants.h"
#include "events/seven_streak/SevenStreakEventSaveData.h"
#include "ui/level/lose/ALoseContent.h"

namespace {

// Warns that the seven streak event would start over.
class LoseSevenStreakContent : public ALoseContent {
 public:
  Ref<Engine::Label> infoText, progressText;
  Engine::LocalisedText infoLocalizedString, eventNameLocalizedString;
  Ref<Object> eventIconGo;

  std::string ConfirmationYesClickButtonName() const override {
    return ClickButtonNames::ConfirmationYesLoseSevenStreak;
  }
  bool CanBeShown() const override { return SevenStreakEventSaveData::state == SevenStreakEventState::Joined; }

  Engine::Sequence PrepareAndShow() override {
    constexpr int Stages = SevenStreakEventConstants::TotalStageCount;
    // The stage is held between 1 and one below the total. If there were 7 stages, index 0 would
    // read 1/7 and index 7 would read 6/7, so neither 0/7 nor a finished streak is shown.
    progressText->text = Format("{}/{}", std::clamp(SevenStreakEventSaveData::currentIndex, 1, Stages - 1), Stages);
    infoText->text =
        Engine::Replace(infoLocalizedString.Text(), "{[SevenStreakEventName]}", eventNameLocalizedString.Text());
    return Present(0);
  }

 protected:
  Engine::Sequence Show(int) override {
    return Engine::Tweens::NewSequence().Append(PopIn(infoText->GetObject(), 0.25f)).Append(PopIn(*eventIconGo, 0.25f));
  }

 private:
  BOOST_DESCRIBE_CLASS(LoseSevenStreakContent, (ALoseContent),
                       (infoText, progressText, infoLocalizedString, eventNameLocalizedString, eventIconGo), (), ())
};
ENGINE_COMPONENT(LoseSevenStreakContent);

}  // namespace
