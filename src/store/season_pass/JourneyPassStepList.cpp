/*
 * Builds the rows of the season's steps and animates the progress along them. Rows are copied from
 * a template ahead of time, and CreateOrUpdateRewardUIItems later fills them, makes the missing
 * ones and lays out the bonus bank and the rope. Rows and separators share one index, and RowY
 * gives the position that layout, scrolling and marker all build on. For an animated advance,
 * PrepareForScroll resets the rows before MoveScrollToStep completes them one by one.
 */
#include "store/season_pass/JourneyPassStepList.h"

#include <algorithm>

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "foundation/signals/SeasonPassSignals.h"
#include "guidance/audio/AudioManager.h"
#include "guidance/haptics/HapticManager.h"
#include "store/season_pass/JourneyPassEventData.h"

ENGINE_COMPONENT(JourneyPassRewardItemSeparator);
ENGINE_COMPONENT(JourneyPassStepList);

namespace {

const std::optional<JourneyPassEventData>& ListedSeason() { return JourneyPassEventSaveData::JourneyPassEventData; }

}  // namespace

void JourneyPassStepList::OnCreated() {
  // The templates serve only for copying and measuring, so they stay hidden.
  rowTemplate->GetObject().SetActive(false);
  rewardItemSeparator->GetObject().SetActive(false);
  journeyPassEventScrollRect->Scrolled.Add(this, &JourneyPassStepList::UpdateAllCanvasGroups);
  // If there is no season yet, the preparation starts with the update that brings one.
  Signals::Get<JourneyPassEventDataUpdated>().AddListener(this, &JourneyPassStepList::PrepareRows);
  PrepareRows();
}

// A taller window shows more rows.
void JourneyPassStepList::OnLate() {
  const float height = journeyPassEventScrollRect->ViewportSize().y;
  // The new height is stored while the old one is compared, so the rows are arranged again only
  // when it has changed.
  if (std::exchange(_shownHeight, height) != height) UpdateAllCanvasGroups();
}

// Rows are made one at a time, long before the season pass is opened, so that the opening is quick.
void JourneyPassStepList::PrepareRows() {
  // Each data update ends up here, so a preparation that is already running must not be started
  // twice.
  if (_preparation.IsActive() || !ListedSeason()) return;
  const auto makeNext = [this] {
    // The season is read again at each tick, because it can change or vanish meanwhile. The
    // endless loop ends itself when there is no season or no row left to make.
    if (!ListedSeason() || !CreateMissingRow(static_cast<int>(ListedSeason()->journeyPassEventStepDatas.size())))
      _preparation.Kill();
  };
  _preparation = Engine::Tweens::Call(0.02f, this, makeNext).SetLoops(-1);
}

// Adds at most one row with its separator and returns false once enough exist. Callers repeat it
// until then.
bool JourneyPassStepList::CreateMissingRow(int wanted) {
  const auto count = static_cast<int>(_journeyPassRewardUIItems.size());
  if (count >= wanted) return false;
  Object& content = *journeyPassEventRewardUIItemParentTransform;
  auto& row = *rowTemplate->GetObject().Copy(&content).Get<JourneyPassEventRewardUIItem>();
  row.RequestShowActivatePremium = RequestShowActivatePremium;
  row.RequestShowActivationButtonAnimation = RequestShowActivationButtonAnimation;
  row.RequestHideActivationButtonAnimation = RequestHideActivationButtonAnimation;
  // The row is not in the list yet, so the old count is its index.
  row.RectTransform().SetAnchoredPosition({0, RowY(count)});
  _journeyPassRewardUIItems.emplace_back(row);
  auto& separator = *rewardItemSeparator->GetObject()
                         .Copy(journeyPassEventFreeAndPremiumPartsContainerRT.Get())
                         .Get<JourneyPassRewardItemSeparator>();
  // One separator for each row keeps both lists equally long, which lets the other methods use one
  // index for both.
  _rewardItemSeparators.emplace_back(separator);
  return true;
}

// Returns null outside the shown rows, so callers that may pass a foreign index have to test the
// result.
JourneyPassEventRewardUIItem* JourneyPassStepList::Row(int stepIndex) const {
  return stepIndex >= 0 && stepIndex < RowCount() ? _journeyPassRewardUIItems[static_cast<std::size_t>(stepIndex)].Get()
                                                  : nullptr;
}

// Gives the middle of a row, counted downwards from the top of the content. With a padding of 50
// and rows 200 high, row 0 lies at -150 and row 1 at -350.
float JourneyPassStepList::RowY(int row) const {
  return -topPadding - rowTemplate->RectTransform().Height() * (static_cast<float>(row) + 0.5f);
}

// The share of the rope up to a row: with five rows, row 2 gives 0.5. A single row gives 0 instead
// of dividing by zero.
float JourneyPassStepList::StageOf(int row) const {
  return RowCount() > 1 ? static_cast<float>(row) / static_cast<float>(RowCount() - 1) : 0;
}

// Needs a season, which is read without a test.
void JourneyPassStepList::CreateOrUpdateRewardUIItems() {
  const auto& steps = ListedSeason()->journeyPassEventStepDatas;
  _shownRowCount = static_cast<int>(steps.size());
  // Makes at once whatever the slow preparation has not finished.
  while (CreateMissingRow(RowCount())) {
  }
  for (std::size_t i = 0; i < _journeyPassRewardUIItems.size(); ++i) {
    JourneyPassEventRewardUIItem& row = *_journeyPassRewardUIItems[i];
    // Rows beyond the present steps are hidden rather than destroyed, and can serve a longer
    // season.
    const bool isShown = i < steps.size();
    row.GetObject().SetActive(isShown);
    _rewardItemSeparators[i]->GetObject().SetActive(isShown);
    if (!isShown) continue;
    row.Initialize(steps[i].stepId);
    UpdateStageInfo(static_cast<int>(i));
  }
  UpdateSeparators();

  const float rowHeight = rowTemplate->RectTransform().Height();
  const float rowsHeight = rowHeight * static_cast<float>(RowCount());
  Engine::RectTransform& bank = journeyPassEventBonusBank->RectTransform();
  bank.GetObject().SetLastSibling();
  bank.GetObject().SetActive(true);
  // With a padding of 50, three rows of 200 and a bank 300 high, the middle of the bank lies at
  // -800 and the content becomes 1130 high.
  bank.SetAnchoredY(-topPadding - rowsHeight - bank.Height() / 2);
  constexpr float BottomPadding = 180;  // leaves room for the bar that claims everything
  journeyPassEventRewardUIItemParentTransform->GetRect().SetHeight(topPadding + rowsHeight + bank.Height() +
                                                                   BottomPadding);
  // The rope runs from the middle of the first row to the middle of the last, so it is one row
  // height shorter than the rows. That makes StageOf end exactly at a row's middle.
  Engine::RectTransform& rope = stageProgressBarParentRectTransform->GetRect();
  rope.SetAnchoredY(RowY(0));
  rope.SetHeight(rowHeight * static_cast<float>(std::max(RowCount() - 1, 0)));
}

void JourneyPassStepList::UpdateSeparators() {
  for (int i = 0; i < RowCount(); ++i)
    _rewardItemSeparators[static_cast<std::size_t>(i)]->RectTransform().SetAnchoredPosition(
        {0, (RowY(i) + RowY(i + 1)) / 2});
}

// Refreshes the shown rows without making or placing any, so CreateOrUpdateRewardUIItems must have
// run for the same steps before.
void JourneyPassStepList::UpdateRows() {
  for (int i = 0; i < RowCount(); ++i) Row(i)->Initialize(ListedSeason()->journeyPassEventStepDatas[i].stepId);
  UpdateAllCanvasGroups();
  journeyPassEventBonusBank->UpdateView();
}

void JourneyPassStepList::UpdateStageInfo(int stepIndex) {
  JourneyPassEventRewardUIItem* row = Row(stepIndex);
  if (!row || !ListedSeason()) return;
  // With step 3 as the current one, rows 0 to 2 are completed, row 3 is current and the later ones
  // come next. Once all steps are done, every row counts as completed.
  const int current = ListedSeason()->GetCurrentStepData().stepId;
  if (stepIndex < current || ListedSeason()->AreAllStepsCompleted())
    row->SetStageCompleted();
  else if (stepIndex == current)
    row->SetCurrentStage();
  else
    row->SetNextStage();
}

void JourneyPassStepList::UpdateAllCanvasGroups() {
  const float height = journeyPassEventScrollRect->ViewportSize().y;
  // The middle of the visible part in the coordinates of RowY: scrolled by 400 with a height of
  // 1000, it is -900.
  const float middle = -journeyPassEventRewardUIItemParentTransform->GetRect().AnchoredY() - height / 2;
  for (int i = 0; i < RowCount(); ++i) Row(i)->ArrangeCanvasGroupAlpha(RowY(i) - middle, height);
}

// Scrolling.

float JourneyPassStepList::ScrollYFor(int row, int endStepIndex) const {
  constexpr float DistanceFromTop = 480, MoreForFirstRow = 180, LessForBank = -178;
  // For a row at -2000 the scroll position is normally 1520. It is 1340 when the target is the
  // first step and 1698 when all steps are done, which brings the bank into view.
  const float extra = ListedSeason() && ListedSeason()->AreAllStepsCompleted() ? LessForBank
                      : endStepIndex < 1                                       ? MoreForFirstRow
                                                                               : 0;
  const float hidden = journeyPassEventScrollRect->ContentSize().y - journeyPassEventScrollRect->ViewportSize().y;
  // Content shorter than the window would give a negative upper limit, which std::clamp does not
  // allow.
  return std::clamp(-RowY(row) - DistanceFromTop - extra, 0.0f, std::max(hidden, 0.0f));
}

// Shows the rows of the range, both ends included, as not yet reached, so that the animation can
// complete them in turn. Indices without a row are skipped.
void JourneyPassStepList::PrepareForScroll(int startStepIndex, int endStepIndex) {
  for (int i = startStepIndex; i <= endStepIndex; ++i)
    if (JourneyPassEventRewardUIItem* row = Row(i)) {
      row->SetNextStage();
      row->PrepareBeforeProgressAnimation();
    }
}

// Moves content, marker and rope to a step. A duration of zero or less places the content and the
// rope at the end at once; otherwise they start at the first step and one sequence drives them
// all.
void JourneyPassStepList::MoveScrollToStep(int startStepIndex, int endStepIndex, float duration,
                                           const Action<>& onComplete) {
  // The marker and rope tweens of MarkStage move the same objects and would work against the new
  // sequence.
  StopAnimations();
  // Without rows the clamps below would have an upper limit under the lower one.
  if (RowCount() == 0) return onComplete();
  const int start = std::clamp(startStepIndex, 0, RowCount() - 1), end = std::clamp(endStepIndex, 0, RowCount() - 1);
  Engine::RectTransform& content = journeyPassEventRewardUIItemParentTransform->GetRect();
  Engine::RectTransform& marker = lineBgForCurrentStage->GetRect();
  const bool isInstant = duration <= 0;
  const int placed = isInstant ? end : start;
  journeyPassEventScrollRect->Stop();
  content.SetAnchoredY(ScrollYFor(placed, endStepIndex));
  marker.SetAnchoredY(RowY(start));
  lineBgForCurrentStageCanvasGroup->alpha = 1;
  stageProgressBarImage->SetFillAmount(StageOf(placed));
  UpdateAllCanvasGroups();
  if (isInstant) return onComplete();

  constexpr float MarkerFade = 0.25f;
  _scroll = Engine::Tweens::NewSequence();
  const auto reach = [this, end](int row) {
    if (row < end) Row(row)->SetStageCompleted();
    Row(row)->PlayStageItemCompletedParticle();
    Row(row)->UpdateView();
    HapticManager::PlayEmphasisHaptic(0.2704f, 0.3181f, 1, 0);
    AudioManager::Play(Game::Audio::AudioEnum::ProgressiveEventNewMission);
    UpdateStageInfo(row);
  };
  // From row 2 to row 5 in 3 seconds, the rows are reached after 0, 1, 2 and 3 seconds. Equal ends
  // skip the loop and with it a division by zero.
  for (int row = start; start < end && row <= end; ++row)
    _scroll.InsertCall(duration * static_cast<float>(row - start) / static_cast<float>(end - start), this,
                       [reach, row] { reach(row); });
  // Linear, so that the rope passes the middle of each row just when that row is reached.
  _scroll.Insert(0, Engine::Tweens::Fill(*stageProgressBarImage, StageOf(end), duration).SetEase(Engine::Ease::Linear));
  _scroll.Insert(0, Engine::Tweens::Fade(*lineBgForCurrentStageCanvasGroup, 0, MarkerFade));
  // The marker jumps to its new row between fading out and fading in. The last fade makes
  // onComplete come a quarter of a second after the last row.
  _scroll.InsertCall(duration, this, [this, end] { lineBgForCurrentStage->GetRect().SetAnchoredY(RowY(end)); });
  _scroll.Insert(duration, Engine::Tweens::Fade(*lineBgForCurrentStageCanvasGroup, 1, MarkerFade));
  _scroll.Insert(
      0, Engine::Tweens::AnchorY(content, ScrollYFor(end, endStepIndex), duration).SetEase(Engine::Ease::Linear));
  _scroll.OnComplete(this, [onComplete] { onComplete(); });
}

// Moves only the marker and the rope, not the content. The inner maximum keeps the clamp valid for
// an empty list.
void JourneyPassStepList::MarkStage(int stepIndex, float duration) {
  const int row = std::clamp(stepIndex, 0, std::max(RowCount() - 1, 0));
  _markerTween.Kill();
  _stageTween.Kill();
  _markerTween = Engine::Tweens::AnchorY(lineBgForCurrentStage->GetRect(), RowY(row), duration);
  _stageTween = Engine::Tweens::Fill(*stageProgressBarImage, StageOf(row), duration);
}

// Resets all rows, waits a second and starts them together. Only the last row receives onComplete,
// so it is not called once for each row.
void JourneyPassStepList::PlayUnlockAnimations(const Action<>& onComplete) {
  if (RowCount() == 0) return onComplete();
  for (int i = 0; i < RowCount(); ++i) Row(i)->ResetUnlockAnimation();
  _scroll = Engine::Tweens::NewSequence();
  _scroll.InsertCall(1, this, [this, onComplete] {
    for (int i = 0; i < RowCount(); ++i)
      Row(i)->PlayUnlockAnimation(*tempUnlockImageAnimatorParentTransform,
                                  i == RowCount() - 1 ? onComplete : Action<>());
  });
}

// Leaves the preparation of rows running, since that is not something the player sees.
void JourneyPassStepList::StopAnimations() {
  _scroll.Kill();
  _markerTween.Kill();
  _stageTween.Kill();
}

// Switches the rows and the touches of the whole scroll canvas together, so that neither stays
// usable alone.
void JourneyPassStepList::ChangeClickableState(bool isInteractable) {
  for (int i = 0; i < RowCount(); ++i) Row(i)->ChangeCanvasGroupInteractability(isInteractable);
  journeyPassEventScrollCanvasGraphicRaycaster->takesTouches = isInteractable;
}
