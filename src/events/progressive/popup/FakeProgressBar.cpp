/*
 * Fills the popup's still bar from an event, a step and the progress within that step, or gives it
 * the finished look once the steps are used up. It also words a step's reward for the rows of the
 * list.
 */
#include "events/progressive/popup/FakeProgressBar.h"

#include "engine/assets/RegisterComponent.h"
#include "foundation/utils/RewardKinds.h"
#include "meta/rewards/RewardSpriteManager.h"

ENGINE_COMPONENT(FakeProgressBar);

std::string StepRewardText(const EventMission& mission) {
  return Game::Common::IsTimedReward(mission.eventRewardType) ? Format("{0}m", mission.rewardAmount)
                                                              : Format("x{0}", mission.rewardAmount);
}

void FakeProgressBar::Configure(const EventItem& event, int step, int progress) {
  // Steps count from 0, so with five steps a value of 5 means that all are done. The early return
  // below keeps such a value away from event.Step.
  const bool isComplete = step >= event.StepCount();
  missionImage->sprite = RewardSpriteManager::GetMissionSprite(static_cast<int>(event.missionType));
  completedIcon->SetActive(isComplete);
  rewardImage->GetObject().SetActive(!isComplete);
  rewardBackImage->GetObject().SetActive(!isComplete);
  if (isComplete) {
    fillBar->SetFillAmount(1);
    fillText->text = finishedText.Text();
    return;
  }
  const EventMission& mission = event.Step(step);
  // Without the casts, 3 of 10 would divide as integers and give 0 instead of 0.3.
  fillBar->SetFillAmount(static_cast<float>(progress) / static_cast<float>(mission.missionCount));
  fillText->text = Format("{0}/{1}", progress, mission.missionCount);
  rewardImage->sprite = RewardSpriteManager::GetRewardSprite(mission.eventRewardType);
  rewardAmountText->text = StepRewardText(mission);
  infIcon->SetActive(Game::Common::IsTimedReward(mission.eventRewardType) &&
                     mission.eventRewardType != EventRewardType::UnlimitedHealthBooster);
}
