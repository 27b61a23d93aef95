/*
 * Adapts the base counter to coins that start on the board, and punches a target whenever a reward
 * arrives. The punch tween is built at the first arrival, then restarted for later ones and
 * rewound when the counter is disabled.
 */
#include "ui/hud/collectibles/InGameGoldCollectibleHud.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "ui/framework/UIFrameHelper.h"

ENGINE_COMPONENT(InGameGoldCollectibleHud);

void InGameGoldCollectibleHud::AddWithItemAnim(const std::string& animId, int amount, Vec3 position,
                                               const ItemCounts& datas) {
  CollectibleHudBase::AddWithItemAnim(animId, amount, UIFrameHelper::GetWorldToUIPosition(position), datas);
}

void InGameGoldCollectibleHud::AnimationInfo_OnItemRewardEarned(float amount) {
  CollectibleHudBase::AnimationInfo_OnItemRewardEarned(amount);
  // An arrival may interrupt a running punch, so the scale goes back to 1 before the next one
  // starts.
  itemReachAnimTarget->GetTransform().SetLocalScale(1);
  if (itemReachAnim)
    itemReachAnim.Restart();
  else
    itemReachAnim = Engine::Tweens::PunchScale(itemReachAnimTarget, {0.15f, 0.15f, 0}, 0.275f, 2, 0.25f).Keep();
}

void InGameGoldCollectibleHud::OnDisabled() {
  CollectibleHudBase::OnDisabled();
  itemReachAnim.Rewind();
}
