#pragma once
#include "events/races/screens/ARacePlayerUIItem.h"
#include "ui/widgets/images/AdvancedImage.h"

// A lane of the level race. The zeppelin flies from left to right with each level that its owner wins, and out of the
// lane when he has finished.
class LevelRaceEventPlayerUIItem : public ARacePlayerUIItem {
 public:
  Ref<AdvancedImage> frameImage, scoreFrame;
  Engine::Sprite playerFrameSprite, defaultFrameSprite, playerScoreFrame, defaultScoreFrame;
  Engine::Sprite playerZeppelinSprite, defaultZeppelinSprite;
  Color playerNameTextColor, defaultNameTextColor, playerScoreColor, defaultScoreColor;
  Ref<Engine::Image> badgeImage, zeppelinImage;
  std::vector<Engine::Sprite> badgeRankSprites;  // of the ranks 1 to 3

  Ref<Object> zeppelin;
  float zeppelinStartPosX = 0;
  float zeppelinFinishPosX = 0;  // on the narrowest canvas; a wider one has longer lanes
  float zeppelinSpeed = 0.5f;    // lanes per second
  float idleAnimDistance = 10, idleAnimSpeed = 1;
  Engine::Ease idleAnimationCurve = Engine::Ease::InOutSine;

  Ref<GenericButton> claimButton;
  Ref<Object> claimButtonRT;
  float claimButtonInitialAnchoredPosX = 0, claimButtonTargetAnchoredPosX = 0;
  std::vector<Ref<Object>> claimButtonChests;  // of the ranks 1 to 3

  Event<> OnClaimButtonClicked;

  void UpdateItem(const std::string& username, int score, int rank) override;
  void AnimateTo(int target) override;
  void ResetItem() override;
  void AnimateClaimButton();  // lets it slide in behind the zeppelin

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;

 protected:
  void ArrangeLook() override;
  bool HasBadge() const override { return Rank >= 1 && Rank <= 3; }

 private:
  float FinishX() const;

  Engine::Tween _idleTween, _claimTween;
  float _zeppelinInitialLocalPosY = 0;
  bool _isClaimButtonAnimationPlayed = false;

  BOOST_DESCRIBE_CLASS(LevelRaceEventPlayerUIItem, (ARacePlayerUIItem),
                       (frameImage, scoreFrame, playerFrameSprite, defaultFrameSprite, playerScoreFrame,
                        defaultScoreFrame, playerZeppelinSprite, defaultZeppelinSprite, playerNameTextColor,
                        defaultNameTextColor, playerScoreColor, defaultScoreColor, badgeImage, zeppelinImage,
                        badgeRankSprites, zeppelin, zeppelinStartPosX, zeppelinFinishPosX, zeppelinSpeed,
                        idleAnimDistance, idleAnimSpeed, idleAnimationCurve, claimButton, claimButtonRT,
                        claimButtonInitialAnchoredPosX, claimButtonTargetAnchoredPosX, claimButtonChests),
                       (), ())
};
