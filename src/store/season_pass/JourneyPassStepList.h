#pragma once
#include <vector>

#include "engine/canvas/ScrollView.h"
#include "store/season_pass/JourneyPassEventBonusBank.h"
#include "store/season_pass/JourneyPassEventRewardUIItem.h"

// The line between two rows of the season pass.
class JourneyPassRewardItemSeparator : public Component {
 public:
  Ref<Engine::Image> image;
  Ref<Object> rectTransform;

  Engine::Image& Image() const { return *image; }
  Engine::RectTransform& RectTransform() const { return rectTransform->GetRect(); }

 private:
  BOOST_DESCRIBE_CLASS(JourneyPassRewardItemSeparator, (Component), (image, rectTransform), (), ())
};

// The steps of the season on a rope from top to bottom, with the bonus bank below the last one.
class JourneyPassStepList : public Component {
 public:
  Ref<Engine::ScrollView> journeyPassEventScrollRect;
  Ref<Engine::Canvas> journeyPassEventScrollCanvasGraphicRaycaster;
  Ref<Object> journeyPassEventRewardUIItemParentTransform;     // the content of the scroll view
  Ref<Object> journeyPassEventFreeAndPremiumPartsContainerRT;  // holds the separators
  Ref<JourneyPassEventRewardUIItem> rowTemplate;
  Ref<JourneyPassRewardItemSeparator> rewardItemSeparator;
  Ref<JourneyPassEventBonusBank> journeyPassEventBonusBank;
  Ref<Object> tempUnlockImageAnimatorParentTransform;  // where the locks are while they open
  Ref<Object> lineBgForCurrentStage;                   // highlights the current row
  Ref<Engine::CanvasGroup> lineBgForCurrentStageCanvasGroup;
  Ref<Object> stageProgressBarParentRectTransform;
  Ref<SlicedFilledImage> stageProgressBarImage;  // the golden part of the rope
  Ref<Object> lineTextureRT;
  float topPadding = 20;

  Action<> RequestShowActivatePremium, RequestShowActivationButtonAnimation, RequestHideActivationButtonAnimation;

  void CreateOrUpdateRewardUIItems();
  void UpdateRows();  // after claims
  void UpdateStageInfo(int stepIndex);
  void UpdateAllCanvasGroups();  // hides the rows that are far away

  // Puts the row of one step in view and scrolls to that of another.
  void MoveScrollToStep(int startStepIndex, int endStepIndex, float duration, const Action<>& onComplete);
  void MarkStage(int stepIndex, float duration);
  void PlayUnlockAnimations(const Action<>& onComplete);
  void PrepareForScroll(int startStepIndex, int endStepIndex);
  void StopAnimations();

  void ChangeClickableState(bool isInteractable);
  JourneyPassEventRewardUIItem* Row(int stepIndex) const;  // null beyond the last one

  void OnCreated() override;
  void OnLate() override;

 private:
  int RowCount() const { return _shownRowCount; }
  bool CreateMissingRow(int wanted);
  void PrepareRows();
  float StageOf(int row) const;
  float RowY(int row) const;  // of its middle, in the content
  float ScrollYFor(int row, int endStepIndex) const;
  void UpdateSeparators();

  std::vector<Ref<JourneyPassEventRewardUIItem>> _journeyPassRewardUIItems;
  std::vector<Ref<JourneyPassRewardItemSeparator>> _rewardItemSeparators;
  int _shownRowCount = 0;
  float _shownHeight = 0;
  Engine::Tween _preparation, _markerTween, _stageTween;
  Engine::Sequence _scroll;

  BOOST_DESCRIBE_CLASS(JourneyPassStepList, (Component),
                       (journeyPassEventScrollRect, journeyPassEventScrollCanvasGraphicRaycaster,
                        journeyPassEventRewardUIItemParentTransform, journeyPassEventFreeAndPremiumPartsContainerRT,
                        rowTemplate, rewardItemSeparator, journeyPassEventBonusBank,
                        tempUnlockImageAnimatorParentTransform, lineBgForCurrentStage, lineBgForCurrentStageCanvasGroup,
                        stageProgressBarParentRectTransform, stageProgressBarImage, lineTextureRT, topPadding),
                       (), ())
};
