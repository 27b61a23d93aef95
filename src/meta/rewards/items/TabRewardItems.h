#pragma once
#include "engine/particles/ParticleGraphic.h"
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"
#include "ui/widgets/controls/ProfileFrame.h"

// Base of the pictures that fly from a world position to a tab of the navigation bar.
class TabRewardItem : public Component {
 public:
  Ref<Engine::ParticleGraphic> rewardStarsParticle;

  void Play(Vec3 worldStart, const Action<>& completeCallback);
  void Stop();  // without the callback

 protected:
  virtual int TabIndex() const = 0;
  virtual Object& Picture() const = 0;

 private:
  void Fly(const Action<>& completeCallback);

  Engine::Tween _flight;

  BOOST_DESCRIBE_CLASS(TabRewardItem, (Component), (rewardStarsParticle), (), ())
};

// The player's profile in a golden frame, which flies to the leaderboard tab.
class GoldenProfileRewardItem : public TabRewardItem {
 public:
  Ref<Engine::Label> playerNameText;
  Ref<Object> goldenProfileGo;
  Ref<ProfileFrame> profileFrame;

  void OnEnabled() override;

 protected:
  int TabIndex() const override { return 1; }
  Object& Picture() const override { return *goldenProfileGo; }

  BOOST_DESCRIBE_CLASS(GoldenProfileRewardItem, (TabRewardItem), (playerNameText, goldenProfileGo, profileFrame), (),
                       ())
};

// A gift that flies to the team tab.
class TeamGiftRewardItem : public TabRewardItem {
 public:
  Ref<Object> giftContainerGo;

 protected:
  int TabIndex() const override { return 3; }
  Object& Picture() const override { return *giftContainerGo; }

  BOOST_DESCRIBE_CLASS(TeamGiftRewardItem, (TabRewardItem), (giftContainerGo), (), ())
};
