/*
 * Opens explanation tooltips for the steps and the grand prize, on a tap or as part of a timed
 * tutorial. Both ways go through the same two handlers, and a flag tells them apart: taps are
 * ignored during the tutorial, while its own calls get through. The dark background being active
 * is what counts as the tutorial running, so showing and hiding it also blocks and frees the taps.
 * The tutorial lifts its current subject above that background and puts it back before the next.
 */
#include "events/seven_streak/SevenStreakTooltips.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/canvas/CanvasTweens.h"
#include "engine/tween/Tweens.h"
#include "events/seven_streak/SevenStreakEventConstants.h"
#include "events/seven_streak/SevenStreakEventSaveData.h"
#include "foundation/signals/ScreenSignals.h"
#include "guidance/audio/AudioManager.h"
#include "ui/popups/ExplanationMiniPopup.h"

ENGINE_COMPONENT(SevenStreakTooltips);

namespace {

// An index into the ladder's items, where 0 is the ground.
constexpr int TutorialStone = 3;
constexpr float TutorialTooltipSeconds = 2;

void ShowClimbTooltip(const Ref<GenericButton>& button, std::string text, int alignment, bool isFlipped, Vec3 position,
                      bool ignoresTouches) {
  Signals::Get<RequestShowExplanationMiniPopup>().Dispatch(std::make_shared<ExplanationMiniPopupProperties>(
      button, std::move(text), Action<>(), Action<>(), true, alignment, isFlipped, position, true, ignoresTouches));
}

}  // namespace

void SevenStreakTooltips::OnCreated() {
  grandPrizeButton->Clicked.Add(this, [this] { OnGrandPrizeButtonClicked(false); });
  for (const Ref<SevenStreakEventStepUIItem>& step : ladder->sevenStreakEventStepUIItems)
    step->OnButtonClicked.Add(
        this, [this](SevenStreakEventStepUIItem& item) { OnSevenStreakEventStepUIItemClicked(item, false); });
}

void SevenStreakTooltips::OnSevenStreakEventStepUIItemClicked(SevenStreakEventStepUIItem& item,
                                                              bool disableInputBlocking) {
  // The flag is true for calls by the tutorial itself, and is later passed on so that the tooltip
  // ignores touches.
  if (IsTutorialRunning() && !disableInputBlocking) return;
  SevenStreakEffects::PlayLightHaptic();
  ladder->ShakeAStep(item, 1, SevenStreakLadder::ShakeKind::Progress);  // for its debris; the next shake replaces it
  ladder->ShakeAStep(item, 0.4f, SevenStreakLadder::ShakeKind::PlainWithoutFadeOut);
  std::string text = stepLocalizedString.Text();
  // The ground explains the number of starting players during the tutorial; a tap on it at other
  // times gives the common step text.
  if (IsTutorialRunning() && &item == &ladder->Step(0))
    text = Engine::Replace(SevenStreakEventInnerTutorialFirstStepLocalizedString.Text(), "{[EventUserCount]}",
                           Engine::ToText(SevenStreakEventConstants::TotalStartPlayerCount));
  const Vec3 position = item.GetTransform().Position() + Vec3(item.tooltipOffSet.x, item.tooltipOffSet.y, 0);
  ShowClimbTooltip(item.selfButton, std::move(text), item.alignmentPosType, false, position, disableInputBlocking);
}

void SevenStreakTooltips::OnGrandPrizeButtonClicked(bool disableInputBlocking) {
  if (IsTutorialRunning() && !disableInputBlocking) return;
  ShowClimbTooltip(grandPrizeButton, grandPrizeLocalizedString.Text(), grandPrizeAlignment, true,
                   grandPrizeButton->GetTransform().Position() - Vec3(0, 0.2f, 0), disableInputBlocking);
}

void SevenStreakTooltips::SetGrandPrizeOnTop(bool isOnTop) const {
  grandPrizeButton->GetObject().Get<Engine::Canvas>()->SetOverridesSorting(isOnTop);
}

// The sequence is killed first, so that no pending call can lift a subject again after the reset.
// This also serves as the normal end of the tutorial.
void SevenStreakTooltips::ResetTutorial() {
  _tutorial.Kill();
  tutorialDarkenBgGo->GetObject().SetActive(false);
  ladder->Step(0).SetOnTop(false);
  ladder->Step(TutorialStone).SetOnTop(false);
  SetGrandPrizeOnTop(false);
}

void SevenStreakTooltips::ShowTutorial() {
  // The flag is set and saved before anything plays, so a tutorial that is cut short does not come
  // back.
  if (std::exchange(SevenStreakSave::IsTutorialShown, true)) return;
  SevenStreakSave::Save();
  const auto endTooltip = [] {
    SevenStreakEffects::PlayLightHaptic();
    Signals::Get<RequestHideExplanationMiniPopup>().Dispatch();
  };
  // Runs after the background was made active, which makes the click handler choose the tutorial's
  // text for the ground.
  const auto showGround = [this] {
    ladder->Step(0).SetOnTop(true);
    OnSevenStreakEventStepUIItemClicked(ladder->Step(0), true);
  };
  // The old tooltip is hidden before the next is requested, because the hide request does not say
  // which one it means.
  const auto showStone = [this, endTooltip] {
    AudioManager::Play(Game::Audio::AudioEnum::ButtonClick);
    endTooltip();
    ladder->Step(0).SetOnTop(false);
    ladder->Step(TutorialStone).SetOnTop(true);
    OnSevenStreakEventStepUIItemClicked(ladder->Step(TutorialStone), true);
  };
  const auto showPrize = [this, endTooltip] {
    AudioManager::Play(Game::Audio::AudioEnum::ButtonClick);
    endTooltip();
    ladder->Step(TutorialStone).SetOnTop(false);
    SetGrandPrizeOnTop(true);
    OnGrandPrizeButtonClicked(true);
  };
  const auto finish = [this, endTooltip] {
    endTooltip();
    ResetTutorial();
  };

  // Active from the start though still transparent, so taps are blocked during the fade too.
  tutorialDarkenBgGo->GetObject().SetActive(true);
  tutorialDarkenBgGo->color = Color(0, 0, 0, 0);
  // The ground is explained at 0.25 seconds, the stone at 2.25 and the prize at 4.25, and the
  // tutorial ends at 6.25.
  _tutorial = Engine::Tweens::NewSequence()
                  .Append(Engine::Tweens::Fade(*tutorialDarkenBgGo, 0.6f, 0.25f))
                  .AppendCall(this, showGround)
                  .AppendInterval(TutorialTooltipSeconds)
                  .AppendCall(this, showStone)
                  .AppendInterval(TutorialTooltipSeconds)
                  .AppendCall(this, showPrize)
                  .AppendInterval(TutorialTooltipSeconds)
                  .AppendCall(this, finish);
}
