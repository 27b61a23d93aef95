/*
 * Steps through the lose contents, one for each insisting click, until the limit is reached or
 * none is left. The contents share one mascot and bubble, so earlier ones are hidden before the
 * next is prepared. Reset starts the round again but does not bring back the main content, which
 * is up to the caller.
 */
#include "ui/level/lose/LoseContentChain.h"

#include "board/level/CurrentDifficulty.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/config/RemoteConfigs.h"

ENGINE_COMPONENT(LoseContentChain);

void LoseContentChain::OnCreated() {
  // Read before any content slides the mascot in, so that Reset can put it back.
  _mascotStartPos = mascot->GetTransform().LocalPosition();
  _loseContents = {loseSevenStreakContent, loseTriplePlaneAndDoubleBlasterContent,
                   loseBadgeRaceContent,   loseWinStreakContent,
                   loseJourneyPassContent, loseProgressContent};
  for (const Ref<ALoseContent>& content : _loseContents)
    content->Initialize(*mascot, *mascotTargetPos, *alertText, *textBubble);
}

void LoseContentChain::FadeTextInstantly() {
  textBubble->SetAlpha(0);
  alertText->SetAlpha(0);
}

void LoseContentChain::Reset() {
  for (const Ref<ALoseContent>& content : _loseContents) content->Hide();
  mascot->GetTransform().SetLocalPosition(_mascotStartPos);
  FadeTextInstantly();
  _closeClickCount = 0;
  _lastShownLoseContentIndex = -1;
  _confirmationClickButtonName = ClickButtonNames::ConfirmationYesFirst;
}

bool LoseContentChain::ShowNext(Object& mainContent) {
  if (CurrentDifficulty() == LevelDifficulty::CI) return false;  // a lost puzzle costs nothing
  // With a limit of 2, the third call since Reset returns false even if contents remain.
  if (++_closeClickCount > RemoteConfigs::MaximumPlayOnInsistCount) return false;
  // Starts behind the last one shown, so no content repeats before Reset, and those that do not
  // apply are passed over within the same click.
  for (int i = _lastShownLoseContentIndex + 1; i < std::ssize(_loseContents); ++i) {
    if (!_loseContents[i]->CanBeShown()) continue;
    for (int earlier = 0; earlier < i; ++earlier) _loseContents[earlier]->Hide();
    mainContent.SetActive(false);
    // A content may have switched the bubble off, as LoseJourneyPassContent does, so it is turned
    // on before the next one is prepared.
    textBubble->GetObject().SetActive(true);
    FadeTextInstantly();
    _lastShownLoseContentIndex = i;
    _loseContents[i]->PrepareAndShow();
    _confirmationClickButtonName = _loseContents[i]->ConfirmationYesClickButtonName();
    return true;
  }
  return false;
}
