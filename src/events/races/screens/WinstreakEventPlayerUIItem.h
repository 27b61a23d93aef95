#pragma once
#include "events/races/screens/ARacePlayerUIItem.h"

// A lane of the streak voyage. The balloon rises with its owner's streak, and the leader's flies away at the target.
class WinstreakEventPlayerUIItem : public ARacePlayerUIItem {
 public:
  Ref<Object> playerBgImage;  // behind the player's own balloon
  Ref<Object> balloon;
  Ref<Engine::Image> balloonImage;
  Engine::Sprite playerBalloonSprite, defaultBalloonSprite;
  float balloonMinHeight = 0, balloonMaxHeight = 0;
  float balloonSpeed = 0.5f;  // lanes per second
  float idleAnimDistance = 20, idleAnimSpeed = 2;
  Engine::Ease idleAnimCurve = Engine::Ease::InOutSine;

  void UpdateItem(const std::string& username, int score, int rank) override;
  void AnimateTo(int target) override;
  void ResetItem() override;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnFrame() override;

 protected:
  void ArrangeLook() override;
  bool HasBadge() const override { return Rank == 1; }

 private:
  float _targetAnchoredPosY = 0;
  float _idleAnimTimer = 0;
  bool _isMoving = false;  // the balloon does not bob meanwhile

  BOOST_DESCRIBE_CLASS(WinstreakEventPlayerUIItem, (ARacePlayerUIItem),
                       (playerBgImage, balloon, balloonImage, playerBalloonSprite, defaultBalloonSprite,
                        balloonMinHeight, balloonMaxHeight, balloonSpeed, idleAnimDistance, idleAnimSpeed,
                        idleAnimCurve),
                       (), ())
};
