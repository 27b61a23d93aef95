/*
 * Shows the season's gold bank in one of three states: locked, filling or used up. UpdateView
 * picks the state from the saved season each time it is called, and the fixed states go through
 * ShowFill and Explain. A claim plays its effects, sends a request by signal and then redraws from
 * the save; this code does not change the save itself.
 */
#include "store/season_pass/JourneyPassEventBonusBank.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/canvas/CanvasTweens.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"
#include "store/season_pass/JourneyPassEventManager.h"

ENGINE_COMPONENT(JourneyPassEventBonusBank);

void JourneyPassEventBonusBank::OnCreated() {
  claimButton->Clicked.Add(this, &JourneyPassEventBonusBank::OnClaimButtonClicked);
  goldImageForEarnAnimation->GetObject().SetActive(false);
  const auto& season = JourneyPassEventSaveData::JourneyPassEventData;
  // Guards the division below against a bank step of 0 points.
  const bool hasBank = season && season->bonusBankMilesPoint > 0;
  progressBarImage->SetFillAmount(
      hasBank ? static_cast<float>(season->GetUnclaimedBonusBankPoint()) / season->bonusBankMilesPoint : 0);
}

void JourneyPassEventBonusBank::ShowFill(float fill, const std::string& text) {
  // A running tween would go on overwriting the bar and the text set here.
  _fillTween.Kill();
  progressBarImage->SetFillAmount(fill);
  progressBarText->text = text;
}

void JourneyPassEventBonusBank::Explain(const Engine::LocalisedText& text) {
  bonusBankExplanationText->GetObject().SetActive(true);
  bonusBankExplanationText->text =
      Engine::Replace(text.Text(), "{[JourneyPassEventName]}", JourneyPassEventManager::GetJourneyPassEventName());
}

void JourneyPassEventBonusBank::UpdateView() {
  const auto& season = JourneyPassEventSaveData::JourneyPassEventData;
  if (!season) return;
  const bool hasPremium = season->HasJourneyPassPremiumFromBackendOrSaveData();
  const bool isOpen = hasPremium && season->AreAllStepsCompleted();
  const bool isPlaying = isOpen && !season->AreBonusBankAllCollected();
  lockImageGo->SetActive(!isOpen);
  bonusBankExplanationText->GetObject().SetActive(false);
  atBonusBankExplanationText->SetActive(isPlaying);
  claimButtonContainer->SetActive(isPlaying && season->GetClaimableBonusBankStepCount() > 0);
  if (!isOpen) {
    ShowFill(0, "0/10");
    return Explain(hasPremium ? bonusBankLockedMustCompleteAllText : bonusBankLockedBuyPremiumAndCompleteAllText);
  }
  if (!isPlaying) {
    ShowFill(1, "10/10");
    return Explain(bonusBankLockedMaxReachedText);
  }
  // The lower bound of 0 keeps the clamp's range valid. With a target of 20, 5 points fill 0.25 of
  // the bar and 35 points fill it completely.
  const int target = std::max(season->bonusBankMilesPoint, 0);
  const float fill =
      target > 0 ? static_cast<float>(std::clamp(season->GetUnclaimedBonusBankPoint(), 0, target)) / target : 0;
  const auto showPoints = [this, target] {
    // The number follows the moving bar. The small subtraction absorbs rounding errors: 7.0000005
    // would otherwise be rounded up to 8.
    progressBarText->text = Format("{0}/{1}", std::ceil(progressBarImage->FillAmount() * target - 0.001f), target);
  };
  // Sets the text at once, before the tween's first update.
  showPoints();
  _fillTween.Kill();
  _fillTween = Engine::Tweens::Fill(*progressBarImage, fill, 0.5f).OnUpdate(this, showPoints);
  rewardText->text = Format("{0}x", season->bonusBankBonusCoin);
}

void JourneyPassEventBonusBank::OnClaimButtonClicked() {
  HapticManager::PlayEmphasisHaptic(0.2704f, 0.3181f, 1, 0);
  AudioManager::Play(Game::Audio::AudioEnum::RewardInstantCollect);
  // Runs before the request, so the amount is read from the season as it was before the claim.
  PlayGoldAnimation();
  Signals::Get<RequestJourneyPassEventBonusBankClaim>().Dispatch();
  // Emptied first, so that UpdateView lets the bar grow from 0 to the points that are left.
  progressBarImage->SetFillAmount(0);
  UpdateView();
}

void JourneyPassEventBonusBank::PlayGoldAnimation() {
  Engine::Image& gold = *goldImageForEarnAnimation;
  Engine::Label& amount = *goldAmountTextForEarnAnimation;
  if (const auto& season = JourneyPassEventSaveData::JourneyPassEventData)
    amount.text = Format("+{0}", season->bonusBankBonusCoin);
  _goldSequence.Kill();
  gold.GetObject().SetActive(true);
  // An earlier run leaves the image moved and faded, so position and alpha are restored before
  // each start.
  gold.GetTransform().SetPosition(rewardGoldImage->GetTransform().Position());
  gold.SetAlpha(1);
  amount.SetAlpha(1);
  _goldSequence = Engine::Tweens::NewSequence()
                      .Append(Engine::Tweens::MoveLocalBy(gold.GetObject(), {0, 120, 0}, 0.5f))
                      .Join(Engine::Tweens::Fade(gold, 0, 0.5f))
                      .Join(Engine::Tweens::Fade(amount, 0, 0.5f))
                      .OnComplete(this, [this] { goldImageForEarnAnimation->GetObject().SetActive(false); });
}
