/*
 * Draws one row of the step list from the data that the scroll list hands over. OnItemChanged
 * keeps a copy of that data first, and the drawing methods and the tap handler then read from the
 * copy. Each part is set or switched for every state, so nothing of the step shown before remains.
 */
#include "events/progressive/popup/ProgressiveEventPopupMissionItem.h"

#include "engine/assets/RegisterComponent.h"
#include "events/progressive/popup/FakeProgressBar.h"
#include "foundation/utils/RewardKinds.h"
#include "meta/rewards/RewardSpriteManager.h"

ENGINE_COMPONENT(ProgressiveEventPopupMissionItem);

void ProgressiveEventPopupMissionItem::OnCreated() {
  // Reads the row's data at the time of the tap, so a row that has since been given another step
  // acts for the new one. Collected rewards do not respond.
  rewardButton->Clicked.Add(this, [this] {
    if (_missionItemData.RewardState != RewardState::Collected) _missionItemData.OnClicked(*this);
  });
}

void ProgressiveEventPopupMissionItem::OnItemChanged(OptimizedScrollViewItemData& data) {
  // The cast is unchecked, so the list must be fed with ProgressiveEventMissionItemData only.
  _missionItemData = static_cast<ProgressiveEventMissionItemData&>(data);
  const RewardState state = _missionItemData.RewardState;
  ShowStep();
  ShowReward();
  backgroundImage->sprite = state == RewardState::Collected ? completeSprite
                            : state == RewardState::Active  ? currentSprite
                                                            : nextSprite;
  lockIcon->SetActive(state == RewardState::Locked);
  itemCompleteObject->SetActive(state == RewardState::Collected);
  captionText->text = _missionItemData.Caption;
}

void ProgressiveEventPopupMissionItem::ShowStep() {
  const RewardState state = _missionItemData.RewardState;
  const bool isCollected = state == RewardState::Collected;
  stepText->text = Engine::ToText(_missionItemData.Step + 1);
  stepText->material = isCollected ? stageNumberCompletedFontMaterial : stageNumberDefaultFontMaterial;
  stageBackground->sprite = isCollected ? stageNumberCompletedSprite : stageNumberDefaultSprite;
  activeStepEffect->SetActive(state == RewardState::Active);
  // The rope runs upwards from the first step, which has no bottom part, to the last, which has no
  // top part. If step 2 is active, the completed colour covers both halves of rows 0 and 1 and the
  // bottom half of row 2.
  bottomBar->SetActive(_missionItemData.Step > 0);
  bottomCompletedBar->SetActive(state != RewardState::Locked);
  topBar->SetActive(!_missionItemData.IsLastStep);
  topCompletedBar->SetActive(isCollected);
}

void ProgressiveEventPopupMissionItem::ShowReward() {
  const EventRewardType type = _missionItemData.EventMission.eventRewardType;
  rewardParent->SetActive(_missionItemData.RewardState != RewardState::Collected);
  rewardImage->sprite = RewardSpriteManager::GetRewardSprite(type);
  rewardAmountText->text = StepRewardText(_missionItemData.EventMission);
  // Timed rewards carry this icon, except for the two types named here.
  infIcon->SetActive(Game::Common::IsTimedReward(type) && type != EventRewardType::UnlimitedHealthBooster &&
                     type != EventRewardType::DoubleBoosterTimed);
}
