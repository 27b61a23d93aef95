/*
 * Declares a row of the step list and the data it shows. The popup prepares everything that
 * depends on the event, such as state, texts and click handler, so the row itself only displays
 * it. On a tap the row passes itself to the handler, which takes the text and the place for the
 * bubble from it.
 */
#pragma once
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "events/progressive/popup/ToolTipStructures.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/scroll/OptimizedScrollViewItem.h"

// Declared ahead because the data's callback takes the row, while the row in turn holds the data.
class ProgressiveEventPopupMissionItem;

// What one row of the list of steps shows.
class ProgressiveEventMissionItemData : public OptimizedScrollViewItemData {
 public:
  ::EventMission EventMission;
  // Counts from 0; the row writes it plus one, so 0 appears as 1.
  int Step = 0;
  bool IsLastStep = false;
  ::RewardState RewardState = ::RewardState::Locked;
  // The caption may be empty, as it is for locked steps before the last.
  std::string TooltipText, Caption;
  // Must be set for rows that are not collected, since a tap on them calls it.
  Action<ProgressiveEventPopupMissionItem&> OnClicked;
};

// One step in the popup of the progressive event: its number on the rope, and its reward.
class ProgressiveEventPopupMissionItem : public OptimizedScrollViewItem {
 public:
  Ref<Engine::Image> rewardImage, backgroundImage, stageBackground;
  Engine::Sprite completeSprite, currentSprite, nextSprite, stageNumberDefaultSprite, stageNumberCompletedSprite;
  std::shared_ptr<Engine::Material> stageNumberDefaultFontMaterial, stageNumberCompletedFontMaterial;
  Ref<GenericButton> rewardButton;
  Ref<Engine::Label> rewardAmountText, stepText, captionText;
  Ref<Object> rewardParent, infIcon, itemCompleteObject, lockIcon, activeStepEffect;
  Ref<Object> topBar, topCompletedBar, bottomBar, bottomCompletedBar;

  // The place of the reward image, not of the whole row, so that the bubble opens beside the
  // reward.
  Engine::RectTransform& Rect() const { return rewardImage->GetRect(); }
  const std::string& ToolTipText() const { return _missionItemData.TooltipText; }

  void OnItemChanged(OptimizedScrollViewItemData& data) override;
  void OnCreated() override;

 private:
  void ShowStep();
  void ShowReward();

  // The row's own copy, replaced on each OnItemChanged. ToolTipText() returns a reference into it,
  // which is good until then.
  ProgressiveEventMissionItemData _missionItemData;

  BOOST_DESCRIBE_CLASS(ProgressiveEventPopupMissionItem, (OptimizedScrollViewItem),
                       (rewardImage, backgroundImage, stageBackground, completeSprite, currentSprite, nextSprite,
                        stageNumberDefaultSprite, stageNumberCompletedSprite, stageNumberDefaultFontMaterial,
                        stageNumberCompletedFontMaterial, rewardButton, rewardAmountText, stepText, captionText,
                        rewardParent, infIcon, itemCompleteObject, lockIcon, activeStepEffect, topBar, topCompletedBar,
                        bottomBar, bottomCompletedBar),
                       (), ())
};
