#pragma once
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/controls/ProfileFrame.h"

// Base of the lanes in a race's popup: one member of the group, whose airship shows how far he has come.
class ARacePlayerUIItem : public Component {
 public:
  Ref<Object> contentGo;
  Ref<Engine::Label> playerName, playerRank, playerScore;
  Ref<ProfileFrame> profileFrame;
  Ref<Object> badgeRT;  // marks a rank that wins something
  Ref<GenericButton> badgeButton;

  std::string UserID, Username;
  int Score = 0, Rank = 0;
  bool IsPlayer = false;  // the player's own lane

  Event<ARacePlayerUIItem&> OnBadgeButtonClicked;

  void InitializeItem(const std::string& userId, const std::string& username, int score, int rank, bool isPlayer,
                      const std::string& fbId);
  virtual void UpdateItem(const std::string& username, int score, int rank);
  virtual void AnimateTo(int target) = 0;  // moves the airship to the place of the score
  virtual void ResetItem();

  void OnCreated() override;
  void OnDisabled() override { moveTween.Kill(); }

 protected:
  virtual void ArrangeLook() = 0;  // the player's own, or that of a rival
  virtual bool HasBadge() const = 0;

  Engine::Tween moveTween;

 private:
  BOOST_DESCRIBE_CLASS(ARacePlayerUIItem, (Component),
                       (contentGo, playerName, playerRank, playerScore, profileFrame, badgeRT, badgeButton), (), ())
};
