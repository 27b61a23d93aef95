/*
 * Draws one cell of the multiplier strip and animates the marker when it arrives on this cell.
 * SetState starts a slide only if the saved index differs from the cell's own, so the player sees
 * each move once, even across openings. During a slide the cell hangs below another parent, and
 * ReturnToStrip puts it back at its old place. OnCreated must have stored that place and the
 * marker's resting position before any slide begins.
 */
#include "events/races/screens/BadgeRaceEventPopupMultiplierVisual.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "events/races/BadgeRaceData.h"
#include "meta/rewards/items/MenuParticleManager.h"

ENGINE_COMPONENT(BadgeRaceEventPopupMultiplierVisual);

namespace Tweens = Engine::Tweens;

namespace {
constexpr float InitialDelay = 0.1f, ActivationDuration = 0.5f;
constexpr float MarkerPulse = 1.2f;
constexpr float RestingArrowAlpha = 0.1f, MovingArrowAlpha = 0.65f;
}  // namespace

void BadgeRaceEventPopupMultiplierVisual::OnCreated() {
  _initialParentTransform = GetObject().Parent();
  _initialSiblingIndex = GetObject().SiblingIndex();
  _initialActiveGoLocalPos = activeGo->GetTransform().LocalPosition();
}

void BadgeRaceEventPopupMultiplierVisual::OnEnabled() {
  // A cell that was switched off in the middle of a slide may still hang below the slide's parent,
  // with its marker displaced or half faded. The sequence is stopped first so that it cannot
  // overwrite the values reset here.
  _playSequence.Kill();
  ReturnToStrip();
  ResetMarker();
}

void BadgeRaceEventPopupMultiplierVisual::ReturnToStrip() {
  if (GetObject().Parent() == _initialParentTransform.Get()) return;
  GetObject().SetParent(_initialParentTransform.Get());
  // The index counts among the children of the current parent, so it is set after the parent.
  // Without it the cell could end up at another place in the strip.
  GetObject().SetSiblingIndex(_initialSiblingIndex);
}

void BadgeRaceEventPopupMultiplierVisual::ResetMarker() {
  activeGo->GetTransform().SetLocalPosition(_initialActiveGoLocalPos);
  activeGo->GetTransform().SetLocalScale(1.0f);
  arrowImage->SetAlpha(RestingArrowAlpha);
  canvasGroup->alpha = 1;
}

void BadgeRaceEventPopupMultiplierVisual::SetMultiplierValue(int value) {
  for (const Ref<Engine::Label>& label : multiplierTexts) label->text = Format("x{0}", value);
}

void BadgeRaceEventPopupMultiplierVisual::SetState(bool isActive, int index, Object* slideAnimParentTransform) {
  // An unchanged state returns early, so the popup can rearrange itself during a slide without
  // restarting it.
  if (activeGo->IsSetActive() == isActive) return;
  activeGo->SetActive(isActive);
  int& shownIndex = BadgeRaceEventSaveData::PreviouslyShownMultiplierIndex;
  // A cell that loses the marker just hides it; the movement belongs to the cell that receives it.
  // If the player already saw the marker here, it appears without a slide.
  if (!isActive || !slideAnimParentTransform || shownIndex == index) return;
  const int previousIndex = std::exchange(shownIndex, index);
  BadgeRaceEventSaveData::Save();
  // Index 0 means that the marker has come back to the first cell, so it arrives from the right.
  // Any other cell receives it from its left neighbour, whichever index was shown before.
  if (index > 0)
    PlayActivationAnimation(*slideAnimParentTransform);
  else
    PlayDeactivationAnimation(previousIndex, *slideAnimParentTransform);
}

void BadgeRaceEventPopupMultiplierVisual::PlayActivationAnimation(Object& slideParent) {
  constexpr float Whole = ActivationDuration, Half = ActivationDuration / 2;
  _playSequence.Kill();
  GetObject().SetParent(&slideParent);
  const Ref<Engine::Label>& text = multiplierTexts.back();
  const float x = _initialActiveGoLocalPos.x;
  // The number pulses first, for 0.25 seconds up and 0.25 down after a delay of 0.1, so the marker
  // sets off after 0.6 seconds. It starts one cell to the left and needs 0.5 seconds, while it
  // fades in and grows.
  _playSequence = Tweens::NewSequence()
                      .AppendInterval(InitialDelay)
                      .Append(Tweens::Scale(text->GetObject(), MarkerPulse, Half))
                      .Append(Tweens::Scale(text->GetObject(), 1, Half))
                      .Append(Tweens::Scale(activeGo, MarkerPulse, Half))
                      .Join(Tweens::MoveLocalX(activeGo, x, Whole).From(x - _distanceXBetweenTwoMultiplierVisuals))
                      .Join(Tweens::Fade(*canvasGroup, 1, Whole).From(0))
                      .Join(Tweens::Fade(*arrowImage, MovingArrowAlpha, 0.75f * Whole).From(0))
                      .AppendInterval(0.25f * Whole)
                      .Append(Tweens::Scale(activeGo, 1, Half))
                      .Join(Tweens::Fade(*arrowImage, RestingArrowAlpha, 0.25f * Whole));
  _playSequence.OnComplete(this, [this] {
    ReturnToStrip();
    MenuParticleManager::PlayParticleAtPosition(MenuParticleType::Star_Burst_Medium, GetObject());
  });
}

// A long way back takes longer.
void BadgeRaceEventPopupMultiplierVisual::PlayDeactivationAnimation(int previousIndex, Object& slideParent) {
  const auto cells = static_cast<float>(BadgeRaceEventRemoteSettings::WinStreakMultipliers.size());
  const auto way = static_cast<float>(previousIndex);
  const float longest = ActivationDuration * cells * 0.5f;
  const float duration =
      Engine::Lerp(ActivationDuration, longest, cells > 0 ? std::clamp(way / cells - 1, 0.0f, 1.0f) : 0.0f);
  _playSequence.Kill();
  GetObject().SetParent(&slideParent);
  const float x = _initialActiveGoLocalPos.x;
  // The start lies as many cells to the right as the previous index says: from index 3 with a
  // distance of 150, the marker begins 450 to the right of its resting place.
  _playSequence = Tweens::NewSequence()
                      .AppendInterval(4 * InitialDelay)
                      .Append(Tweens::MoveLocalX(activeGo, x, duration)
                                  .From(x + _distanceXBetweenTwoMultiplierVisuals * way)
                                  .SetEase(Engine::Ease::OutSine))
                      .Join(Tweens::Fade(*arrowImage, RestingArrowAlpha, duration).From(MovingArrowAlpha));
  _playSequence.OnComplete(this, &BadgeRaceEventPopupMultiplierVisual::ReturnToStrip);
}
