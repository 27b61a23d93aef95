#pragma once
#include <vector>

#include "engine/tween/Ease.h"
#include "engine/tween/Tween.h"
#include "events/seven_streak/SevenStreakEffects.h"
#include "events/seven_streak/SevenStreakEventStepUIItem.h"
#include "ui/widgets/controls/ProfileFrame.h"

// The stones of the seven streak popup with the avatars on them: their placement, shakes, jumps and falls.
class SevenStreakLadder : public Component {
 public:
  enum class ShakeKind { Plain, PlainWithoutFadeOut, Progress, Vertical };

  std::vector<Ref<SevenStreakEventStepUIItem>> sevenStreakEventStepUIItems;  // the ground, then steps 1 to 7
  std::vector<Ref<ProfileFrame>> profileFrames;                              // the player, then the named others
  Ref<SevenStreakEffects> effects;
  float myPlayerProfileStepScaleFactor = 1, otherPlayerProfileStepScaleFactor = 1;

  Vec3 jumpSquatOffset{0.15f, -0.15f, 0}, jumpStretchOffset{-0.1f, 0.25f, 0}, arriveOffset{0, -0.25f, 0};
  float jumpDuration = 0.15f, jumpToPositionDuration = 0.3f, arriveDuration = 0.25f;
  Engine::Ease jumpSquatEase = Engine::Ease::OutQuad, jumpStretchEase = Engine::Ease::Linear;
  Engine::Ease jumpToEase = Engine::Ease::Linear, arriveEase = Engine::Ease::Linear;
  float jumpToArcOffset = 150;
  float jumpPerProfileDelay = 0.05f;
  float playerDelay = 0, npcDelay = 0;  // before the others jump, after a win and after a loss

  float deathDelay = 0, jumpToDeathSpeed = 1;  // world units per second
  bool isStraightFall = true;
  std::vector<Ref<Object>> deathPit1Positions, deathPit2Positions, deathPit3Positions, deathPit4Positions,
      deathPit5Positions;

  SevenStreakEventStepUIItem& Step(int index) const { return *sevenStreakEventStepUIItems.at(index); }

  void ArrangePlayersProfileFrames(bool shuffles);
  void HideStepUIItemsUntilGivenIndex(int index);  // restores all others; the ground always stays
  void PlacePlayersToPositions(int step, int count);
  void ShakeAStep(SevenStreakEventStepUIItem& item, float duration, ShakeKind kind);
  void RestartIdleStepShake();

  // The survivors of the step below jump up to `step` and the others fall. `total` and `lost` count players.
  void PlayJumpAnimations(int step, bool isMyPlayerProgress, int total, int lost, const Action<>& onComplete);
  void StopAnimations();  // Nothing that was running completes.
  void ResetAvatarSorting();

  void OnDisabled() override { StopAnimations(); }

 private:
  void After(float seconds, const Action<>& action);
  float StepScaleOf(int avatar) const;
  void JumpToNextPosition(int avatar, int step, float duration, int sortingOrder, const Action<>& onLanded);
  void BreakStep(int step);
  void ShakeLadder();
  void JumpToDeath(ProfileFrame& avatar, Vec2 pit, int step, bool isWin, const Action<>& onFallen);
  Vec2 DeathPitPositions(float x) const;

  Engine::Tween _shake;

  BOOST_DESCRIBE_CLASS(SevenStreakLadder, (Component),
                       (sevenStreakEventStepUIItems, profileFrames, effects, myPlayerProfileStepScaleFactor,
                        otherPlayerProfileStepScaleFactor, jumpSquatOffset, jumpStretchOffset, jumpDuration,
                        jumpSquatEase, jumpStretchEase, jumpToPositionDuration, jumpToEase, jumpToArcOffset,
                        jumpToDeathSpeed, jumpPerProfileDelay, playerDelay, npcDelay, deathDelay, isStraightFall,
                        arriveOffset, arriveDuration, arriveEase, deathPit1Positions, deathPit2Positions,
                        deathPit3Positions, deathPit4Positions, deathPit5Positions),
                       (), ())
};
