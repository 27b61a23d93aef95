#pragma once
#include <string>
#include <vector>

#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "ui/level/lose/ALoseContent.h"

// Shows, one click after the other, what the player would lose by giving up. The out-of-moves panel and the quit popup
// each hold one.
class LoseContentChain : public Component {
 public:
  // In the order in which they are shown.
  Ref<ALoseContent> loseSevenStreakContent, loseTriplePlaneAndDoubleBlasterContent, loseBadgeRaceContent,
      loseWinStreakContent, loseJourneyPassContent, loseProgressContent;
  Ref<Engine::Label> alertText;
  Ref<Engine::Image> textBubble;
  Ref<Object> mascot, mascotTargetPos;

  // Hides all contents and starts the count of clicks again.
  void Reset();
  // Counts a click and shows the next content that applies, in place of `mainContent`. False when the player has
  // insisted often enough or nothing is left to show.
  bool ShowNext(Object& mainContent);
  const std::string& ConfirmationClickButtonName() const { return _confirmationClickButtonName; }

  void OnCreated() override;

 private:
  void FadeTextInstantly();

  std::vector<Ref<ALoseContent>> _loseContents;
  Vec3 _mascotStartPos;
  int _closeClickCount = 0, _lastShownLoseContentIndex = -1;
  std::string _confirmationClickButtonName;

  BOOST_DESCRIBE_CLASS(LoseContentChain, (Component),
                       (loseSevenStreakContent, loseTriplePlaneAndDoubleBlasterContent, loseBadgeRaceContent,
                        loseWinStreakContent, loseJourneyPassContent, loseProgressContent, alertText, textBubble,
                        mascot, mascotTargetPos),
                       (), ())
};
