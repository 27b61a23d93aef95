/*
 * Implements what the floating buttons of the home page share: visibility, texts, claim look,
 * exclamation sign and idle animation. CheckForShow is the main path: it asks whether the button
 * can be shown, shows or hides it, and lets the subclass fill it through PreUpdateView and
 * UpdateView. Visibility rests on two flags, since the object is switched on when the button is
 * active and not folded. Disabling a button stops its animations and returns its pooled particle,
 * so these have to be started again when it comes back.
 */
#include "events/framework/AEventButton.h"

#include "engine/base/Random.h"
#include "engine/canvas/RectTransform.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/FloatingButtonStateConstants.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/TutorialSignals.h"
#include "foundation/utils/DisplayTexts.h"
#include "meta/rewards/items/MenuParticleManager.h"
#include "ui/menu/floating/MainMenuFloatingButtonRemoteSettings.h"

void AEventButton::OnCreated() {
  // Connected before the early return, so custom buttons receive clicks too.
  genericButton->Clicked.Add(this, &AEventButton::OnGenericButtonClicked);
  AddListeners();
  if (isCustomButton) return;
  // The original material and sprite are remembered before the claim look can replace them,
  // because leaving that look restores them.
  if (explanationText) _initialExplanationMaterial = explanationText->material;
  if (bgImage) _defaultIconSprite = bgImage->sprite;
  ArrangeClaimStateChanges(true);
}

void AEventButton::OnDisabled() {
  if (isCustomButton) return;
  StopIdleSpineAnimation();
  StopExclamationTween();
  ResetClaimStateFx();
}

bool AEventButton::CanBeShown() const {
  IBaseEventManager* manager = BaseEventManager();
  // Without an event the answer is false, so such a button has to override this method.
  return manager && manager->CanShowInMainMenu(EventButtonShowType::Normal);
}

void AEventButton::CheckForShow() {
  if (GameStatus::CurrentGameState != GameState::Menu) return;
  // Compared at the end, so listeners hear of a real change and not of each refresh. Folding does
  // not count as a change.
  const bool wasActive = _isActive;
  if (CanBeShown()) {
    Show(EventButtonShowType::Normal);
    PreUpdateView();
    if (CanCallUpdateViewWhenShow()) UpdateView();
  } else {
    Hide();
  }
  if (wasActive != _isActive) ActiveStateChanged();
}

void AEventButton::OnEventUpdated() {
  // A teaser stands for an event that cannot be shown yet, so a plain CheckForShow would hide it.
  // It is left alone until CanBeShown turns true, and then becomes a normal button.
  const bool isTeaser = _isActive && _showType == EventButtonShowType::Foreshadow;
  if (!isTeaser || CanBeShown()) CheckForShow();
}

void AEventButton::Show(EventButtonShowType eventButtonShowType) {
  _isActive = true;
  _showType = eventButtonShowType;
  // A folded button counts as active but stays switched off until Fold(false).
  GetObject().SetActive(!_isFolded);
  const int unlockLevel = UnlockLevelUsedByForeshadowing();
  // A button without an unlock level has no teaser look, so its icons and texts are left alone.
  if (unlockLevel < 1) return;
  const bool isTeaser = eventButtonShowType == EventButtonShowType::Foreshadow;
  if (activeIconObject) activeIconObject->SetActive(!isTeaser);
  if (passiveIconObject) passiveIconObject->SetActive(isTeaser);
  if (!isTeaser || isCustomButton) return;
  // For an unlock level of 30 the button reads "Level 30" and shows no time.
  SetTexts("", Format("Level {0}", unlockLevel));
  ChangeExclamationSignState(false);
}

void AEventButton::Hide() {
  _isActive = false;
  LowerFromTutorial();
  GetObject().SetActive(false);
}

void AEventButton::Fold(bool isFolded) {
  _isFolded = isFolded;
  if (isFolded) LowerFromTutorial();
  // _isActive is left as it is, so unfolding brings back a button that is still active and keeps a
  // hidden one hidden.
  GetObject().SetActive(_isActive && !isFolded);
}

// A tutorial may wait for a tap on the button.
void AEventButton::LowerFromTutorial() {
  // Overridden sorting marks a button that has been raised above the rest. Without this check,
  // hiding some other button would close the tutorial as well.
  if (!canvas || !canvas->OverridesSorting()) return;
  ChangeCanvasOverridingState(false);
  Signals::Get<RequestHideTutorial>().Dispatch();
}

float AEventButton::GetFloatingEventButtonPriority() const {
  using Settings = MainMenuFloatingButtonRemoteSettings;
  const IBaseEventManager* manager = BaseEventManager();
  if (!manager) return Order();
  const auto priority = static_cast<float>(Settings::GetFloatingButtonPriority(manager->GetManagerIdentifierName()));
  // The sign takes precedence over the teaser look. With a priority of 10 and a trigger multiplier
  // of 0.5 the result is 5, even for a teaser.
  if (HasSign()) return priority * Settings::FloatingOrderTriggerMultiplier;
  return _showType == EventButtonShowType::Foreshadow ? priority * Settings::FloatingOrderForeshadowMultiplier
                                                      : priority;
}

void AEventButton::ChangeCanvasOverridingState(bool shouldOverrideSorting) {
  if (canvas) canvas->SetOverridesSorting(shouldOverrideSorting);
}

// Negative times count as zero, so -5 is shown like 0. The seconds convert to microseconds, which
// selects the overload below.
void AEventButton::UpdateView(int remainingSeconds) { UpdateView(std::chrono::seconds(std::max(remainingSeconds, 0))); }

void AEventButton::UpdateView(std::chrono::microseconds remainingTime) {
  // A teaser keeps its "Level" text, even if the subclass goes on sending times.
  if (_showType != EventButtonShowType::Normal) return;
  SetTexts(Game::Common::ToDisplayTimeWithDay(remainingTime), "");
  ArrangeClaimStateChanges(false);
}

void AEventButton::UpdateView(const std::string& explanation) {
  if (_showType != EventButtonShowType::Normal) return;
  // A time and an explanation replace each other: either overload blanks the other's label.
  SetTexts("", explanation);
  ArrangeClaimStateChanges(false);
}

void AEventButton::SetTexts(const std::string& remainingTime, const std::string& explanation) {
  if (remainingTimeText) remainingTimeText->text = remainingTime;
  if (explanationText) explanationText->text = explanation;
}

void AEventButton::ShowRank(int rank) {
  rankText->text = rank > 0 ? Engine::ToText(rank) : "";
  rankText->GetObject().Parent()->SetActive(rank > 0);
}

void AEventButton::ArrangeClaimStateChanges(bool isForceReset) {
  if (!isUsingClaimStateVisuals) return;
  // Nothing has changed, so material and sprite stay as they are.
  if (isInClaimState == isVisualInClaimState && !isForceReset) {
    if (isInClaimState) SetClaimStateFx();  // disabling the button has returned the particle
    return;
  }
  // Entering the claim state (true, shown false) gives true; leaving it (false, shown true) gives
  // false.
  isVisualInClaimState = isInClaimState && !isVisualInClaimState;
  const FloatingButtonStateConstants& claim = ConstantsManager::FloatingButtonStateConstants();
  if (explanationText)
    explanationText->material =
        isVisualInClaimState ? claim.claimStateFloatingButtonFontMaterial : _initialExplanationMaterial;
  if (bgImage) bgImage->sprite = isVisualInClaimState ? claim.claimStateFloatingButtonSprite : _defaultIconSprite;
  if (isVisualInClaimState)
    SetClaimStateFx();
  else
    ResetClaimStateFx();
}

void AEventButton::SetClaimStateFx() {
  // Can be called repeatedly: a particle already held is kept. An inactive button takes none,
  // because OnDisabled, which would return it, has already run.
  if (!hasClaimStateFx || _cachedUIParticle || !GetObject().IsActive()) return;
  _cachedUIParticle =
      MenuParticleManager::GetUIParticleFromPool(MenuParticleType::Floating_Platform, *claimStateFxParent);
  // If the pool hands out nothing, the reference stays empty and a later update tries again.
  if (!_cachedUIParticle) return;
  _cachedUIParticle->GetTransform().SetPosition(claimStateFxParent->GetTransform().Position());
  _cachedUIParticle->GetObject().SetActive(true);
  _cachedUIParticle->Play();
}

void AEventButton::ResetClaimStateFx() {
  // The reference is emptied as the particle is handed back, so a second call cannot return it
  // twice.
  if (_cachedUIParticle) MenuParticleManager::ReturnUIParticleToPool(std::exchange(_cachedUIParticle, nullptr));
}

void AEventButton::ChangeExclamationSignState(bool showExclamationSign) {
  if (!exclamationSignRT) return;
  // Read before the change, so the signal goes out when the sign really appears or disappears.
  const bool wasShown = exclamationSignRT->IsSetActive();
  exclamationSignRT->SetActive(showExclamationSign);
  if (showExclamationSign)
    StartExclamationTween();
  else
    StopExclamationTween();
  if (wasShown != showExclamationSign) Signals::Get<AEventButtonExclamationStateChanged>().Dispatch();
}

// The sign breathes around its centre, wherever its pivot is.
void AEventButton::StartExclamationTween() {
  // A second start would record the centred pivot and a half-shrunk scale as the original values.
  if (_exclamationTween) return;
  Engine::RectTransform& sign = exclamationSignRT->GetRect();
  _exclamationPivot = sign.Pivot();
  _exclamationPosition = sign.AnchoredPosition();
  _exclamationScale = sign.LocalScale();
  const Vec2 centre(0.5f, 0.5f);
  sign.SetPivot(centre);
  // Moving the pivot alone would shift the sign. At scale 1, a sign of 40 by 20 with its pivot at
  // (0, 0) is moved by (20, 10), which keeps it in place.
  sign.SetAnchoredPosition(_exclamationPosition + (centre - _exclamationPivot) * sign.Size());
  // Shrinks to nine tenths of the sign's own scale in 0.75 seconds and back again, without end.
  _exclamationTween = Engine::Tweens::Scale(exclamationSignRT, _exclamationScale * 0.9f, 0.75f)
                          .SetEase(Engine::Ease::InOutSine)
                          .SetLoops(-1, Engine::LoopType::Yoyo);
}

void AEventButton::StopExclamationTween() {
  if (!_exclamationTween || !exclamationSignRT) return;
  // Killed before the restore, so it cannot write the scale again. The saved values are needed
  // because the tween may stop at any point of its swing.
  _exclamationTween.Kill();
  Engine::RectTransform& sign = exclamationSignRT->GetRect();
  sign.SetPivot(_exclamationPivot);
  sign.SetLocalScale(_exclamationScale);
  sign.SetAnchoredPosition(_exclamationPosition);
}

// Random pauses keep the buttons of a column from moving in step.
void AEventButton::PlayIdleSpineAnimation() {
  // The flag makes repeated calls harmless: while an animation or one of its pauses is under way,
  // nothing restarts.
  if (!HasIdleAnimation() || std::exchange(_isAnimationPlaying, true)) return;
  skeletonGraphic->SetFrozen(false);
  const Engine::SkeletonEntry entry = skeletonGraphic->Play(animationReferenceAsset, isSpineIdleAnimFullLooped);
  skeletonGraphic->Advance(0);
  // A looped animation runs on by itself and needs neither the completion listener nor the pauses.
  if (isSpineIdleAnimFullLooped) return;
  _trackEntry = entry;
  _trackEntry.OnComplete(this, &AEventButton::OnIdleAnimationCompleted);
  // Advance(0) has already applied the first frame, so the button waits in that pose for 0.75 to 2
  // seconds before it moves.
  skeletonGraphic->SetFrozen(true);
  _idleCall = Engine::Tweens::Call(Engine::VisualRandom().Range(0.75f, 2.0f), this,
                                   [this] { skeletonGraphic->SetFrozen(false); });
}

void AEventButton::OnIdleAnimationCompleted() {
  // The finished entry is dropped with its listeners, since the next run registers on an entry of
  // its own.
  std::exchange(_trackEntry, {}).RemoveListeners();
  skeletonGraphic->SetFrozen(true);
  _idleCall = Engine::Tweens::Call(Engine::VisualRandom().Range(3.0f, 4.2f), this, [this] {
    // Cleared first, because PlayIdleSpineAnimation would otherwise return at its guard and the
    // idle animation would end here.
    _isAnimationPlaying = false;
    PlayIdleSpineAnimation();
  });
}

void AEventButton::StopIdleSpineAnimation() {
  if (!HasIdleAnimation()) return;
  // Stops a pending pause, which could otherwise start the animation again after the button is
  // disabled.
  _idleCall.Kill();
  _isAnimationPlaying = false;
  skeletonGraphic->SetFrozen(false);
  if (const Engine::SkeletonEntry entry = std::exchange(_trackEntry, {})) {
    // The listeners go before the jump to the end, as reaching it would otherwise count as
    // completion and schedule another run.
    entry.RemoveListeners();
    // Finishes an interrupted run in one step, so the skeleton rests in its final pose and not
    // halfway through a movement.
    skeletonGraphic->Advance(entry.EndTime());
  }
  // A looped animation has no entry stored to finish, so its track is cleared and the setup pose
  // restored.
  if (!isSpineIdleAnimFullLooped) return;
  skeletonGraphic->ClearTrack();
  skeletonGraphic->SetupPose();
}
