#include "engine/assets/RegisterComponent.h"
#include "events/framework/EventSystemController.h"
#include "events/progressive/level_end/ProgressiveEventRewardAnimator.h"
#include "events/progressive/level_end/ProgressiveEventTargetAnimator.h"
#include "meta/rewards/MenuRewardsManager.h"
#include "meta/rewards/controllers/IProgressiveEventRewardView.h"
#include "ui/menu/home/MainMenuPanel.h"

namespace {

// Connects the two controllers of the reward flow with the bar and the animators of the progressive event.
class ProgressiveEventRewardView : public Component, public IProgressiveEventRewardView {
 public:
  Ref<ProgressiveEventTargetAnimator> targetAnimator;
  Ref<ProgressiveEventRewardAnimator> rewardAnimator;

  void OnCreated() override {
    Current = this;
    rewardAnimator->OnCollect.Add(this, [this] { OnCollect.Raise(); });
  }

  void AnimateProgress(EventMissionType missionType, int amount, float delay, const Action<>& onComplete) override {
    BindToMenu();
    targetAnimator->Animate(missionType, amount, delay, onComplete);
  }
  void HideProgress() override { targetAnimator->Hide(); }

  void AnimateFromTarget(EventTypeAmount reward) override {
    BindToMenu();
    EventSystemController::TakeRoomForPopup();  // the player has to tap it away like one
    rewardAnimator->AnimateFromTarget(reward, false, {});
  }
  void AnimateFromCenter(EventTypeAmount nextReward, const Action<>& onComplete) override {
    BindToMenu();
    rewardAnimator->AnimateFromCenter(nextReward, onComplete);
  }
  void HideReward() override { rewardAnimator->Hide(); }

 private:
  // On the canvas of the rewards the collect button takes touches while the rest of the menu is blocked.
  void BindToMenu() {
    if (targetAnimator->Initialized()) return;
    const Ref<ProgressiveEventBar> bar = MainMenuPanel::GetProgressiveEventBar();
    targetAnimator->Initialize(*bar);
    rewardAnimator->Initialize(*bar);
    bar->OnFinishedFillAnim.Add(this, [this] { OnFinishedFillAnim.Raise(); });

    Object& canvas = MenuRewardsManager::Instance()->menuRewardsCanvas->GetObject();
    GetObject().SetParent(&canvas, false);
    GetObject().SetSiblingIndex(0);
    GetObject().SetLayer(canvas.Layer(), true);
    GetObject().GetRect().Fill();
  }

  BOOST_DESCRIBE_CLASS(ProgressiveEventRewardView, (Component), (targetAnimator, rewardAnimator), (), ())
};
ENGINE_COMPONENT(ProgressiveEventRewardView);

}  // namespace
