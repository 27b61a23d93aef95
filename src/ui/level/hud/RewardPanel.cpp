/*
 * Pops in the level's gold reward and controls whether its text canvas sorts on its own. OnShow
 * turns the separate sorting on, and any window that opens while the panel is enabled turns it
 * off. The listener is added and removed with the enabled state, so a disabled panel does not
 * react to windows.
 */
#include "ui/level/hud/RewardPanel.h"

#include "board/level/LevelManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/constants/SortingOrders.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/signals/ScreenSignals.h"

ENGINE_COMPONENT(RewardPanel);

void RewardPanel::OnEnabled() {
  Signals::Get<UI::Framework::NewWindowIsOpened>().AddListener(this, &RewardPanel::OnNewWindowIsOpened);
}
void RewardPanel::OnDisabled() {
  Signals::Get<UI::Framework::NewWindowIsOpened>().RemoveListener(this, &RewardPanel::OnNewWindowIsOpened);
}

void RewardPanel::ArrangeCanvas(bool shouldOverride) {
  rewardTextContainerCanvas->order = ConstantsManager::SortingOrders().missionItemRemainingCountCanvas;
  rewardTextContainerCanvas->sortingLayer = Engine::SortingLayer::UI;
  rewardTextContainerCanvas->SetOverridesSorting(shouldOverride);
}

void RewardPanel::OnShow() {
  ArrangeCanvas(true);
  // A tween still running from an earlier show would keep writing the scale, so it is killed
  // before the scale is set to 0.
  for (const Ref<Object>& part : {rewardTextTransform, rewardInfoTransform}) {
    Engine::Tweens::Kill(part);
    part->GetTransform().SetLocalScale(0);
  }
  const auto popIn = [this] {
    for (const Ref<Object>& part : {rewardTextTransform, rewardInfoTransform})
      Engine::Tweens::Scale(part, 1, 0.25f).SetEase(Engine::Ease::OutBack);
  };
  // Both parts stay at scale 0 for the first 0.1 seconds, then grow together for 0.25 seconds. The
  // count below is already set by then.
  Game::Common::Utils::DelayedCall(0.1f, Action<>(this, popIn), LevelManager::LevelUniqueId, false);
  rewardCount->text = Engine::ToText(LevelManager::Instance()->GetDefaultGoldGainOnLevel());
}
