/*
 * Fills the how-to-play panel with the current pot, both as a bare amount and inside a localised
 * sentence.
 */
#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/data/CurveOf.h"
#include "events/seven_streak/SevenStreakEventRemoteConfigs.h"
#include "events/widgets/EventTutorialPanel.h"

namespace {

// The how-to-play overlay of the seven streak event, which names the current pot.
class SevenStreakEventTutorialPanel : public EventTutorialPanel {
 public:
  Ref<Engine::Label> totalPrizeAmountText, winShareText;
  Engine::LocalisedText winShareLocalizedString;

  void Show(const Action<>& onCloseCallback) override {
    EventTutorialPanel::Show(onCloseCallback);
    // Read at each showing, so a changed setting appears without a new panel.
    const std::string prize = SevenStreakSettings::PrizeText();
    totalPrizeAmountText->text = prize;
    // The localised text must contain this token exactly as written. A text without it is shown
    // unchanged, with no amount.
    winShareText->text = Engine::Replace(winShareLocalizedString.Text(), "{[totalPrizeAmount]}", prize);
  }

 private:
  BOOST_DESCRIBE_CLASS(SevenStreakEventTutorialPanel, (EventTutorialPanel),
                       (totalPrizeAmountText, winShareText, winShareLocalizedString), (), ())
};
ENGINE_COMPONENT(SevenStreakEventTutorialPanel);

}  // namespace
