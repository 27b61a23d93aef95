/*
 * Flies a picture from a world position to a tab of the navigation bar, plays a particle there and
 * then reports completion. Play() waits briefly and hands over to Fly(); both keep their tween in
 * `_flight`, so Stop() can end either stage. Derived classes supply the tab and the picture.
 */
#include "meta/rewards/items/TabRewardItems.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/tween/Tweens.h"
#include "foundation/utils/Looks.h"
#include "player/PlayerUtils.h"
#include "store/season_pass/PremiumLook.h"
#include "ui/menu/pager/NavigationPanel.h"

ENGINE_COMPONENT(GoldenProfileRewardItem);
ENGINE_COMPONENT(TeamGiftRewardItem);

void TabRewardItem::Play(Vec3 worldStart, const Action<>& completeCallback) {
  // Stop() also deactivates the item, so it must precede the activation. The picture and the scale
  // are set again because a finished flight leaves them hidden and at 0.5.
  Stop();
  GetObject().SetActive(true);
  Picture().SetActive(true);
  GetTransform().SetLocalScale(1);
  GetTransform().SetPosition(worldStart);
  _flight = Engine::Tweens::Call(0.25f, this, [this, completeCallback] { Fly(completeCallback); });
}

void TabRewardItem::Fly(const Action<>& completeCallback) {
  const Vec3 start = GetTransform().Position();
  const Object* tab = NavigationPanel::GetNavigationMenuItemIconTransformByIndex(TabIndex());
  // Without a tab the item's own position is the target, and the sequence still runs to the
  // callback.
  const Vec3 target = tab ? tab->GetTransform().Position() : start;
  // Backs away from the tab by 0.3 units before the flight. The sequence lasts 0.25 + 0.35 + 0.2 =
  // 0.8 s.
  _flight = Engine::Tweens::NewSequence()
                .Append(Engine::Tweens::Move(GetObject(), start + Normalized(start - target) * 0.3f, 0.25f))
                .Append(Engine::Tweens::Move(GetObject(), target, 0.35f).SetEase(Engine::Ease::InQuad))
                .Join(Engine::Tweens::Scale(GetObject(), 0.5f, 0.35f))
                .AppendCall(this,
                            [this] {
                              Game::Common::PlayAtPosition(*rewardStarsParticle, GetTransform().Position());
                              Picture().SetActive(false);
                            })
                .AppendInterval(0.2f)
                .OnComplete(this, [this, completeCallback] {
                  // Stopping comes before the callback, so a callback that calls Play() again is
                  // not undone.
                  Stop();
                  completeCallback();
                });
}

void TabRewardItem::Stop() {
  _flight.Kill();
  rewardStarsParticle->GetObject().SetActive(false);
  GetObject().SetActive(false);
}

void GoldenProfileRewardItem::OnEnabled() {
  playerNameText->text = Game::Common::Utils::ShownUsername();
  PremiumLook::ShowPlayerFrame(*profileFrame);
}
