#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/text/LocalisedText.h"
#include "events/progressive/EventItem.h"
#include "events/progressive/MissionItemCounter.h"
#include "foundation/economy/DiffInfo.h"
#include "foundation/managers/Singleton.h"
#include "meta/rewards/MenuRewardsData.h"

// Follows the player through the progressive event. It joins each new occurrence, counts items during a level, and on a
// win adds them to the saved progress and grants the rewards of the steps that they complete.
class PlayerEventProgression : public Singleton<PlayerEventProgression> {
 public:
  Engine::LocalisedText rewardsTermText;  // follows the event's name in the title of the popup for several steps

  static inline std::optional<EventItem> CurrentEvent;
  static inline std::optional<EventMission> CurrentMission;
  static inline bool JoinedCurrentEvent = false, FinishedCurrentEvent = false;
  static inline int VirtualProgress = 0;  // counted in the level that is being played
  static inline int GivenProgress = 0;    // of that, what the boosters at the level's start have replaced

  // The result of the last won level, for the reward flow.
  static inline MenuRewardsDatas CurrentRewardDatas;
  static inline bool HasVirtualProgress = false;  // It added at least one item.
  static inline bool HasWaitingProgress = false;  // It completed a step, which the player has not been shown yet.

  // After a win the saved level is already the next one, and `level` is the one that was played.
  static void OnLevelFinished(bool success, const std::string& playedLevelId, int level);
  static void ResetStaticVariables();

  void OnCreated() override;

 private:
  void FollowCurrentEvent(bool fireFinishSignal);
  void CheckEventEligibility();
  void CheckEventCompletion(bool fireFinishSignal);
  void JoinEvent();
  void ContinueEvent();

  void ProgressAndPlayAnimation(Vec3 position, int spriteItemId, int amount, bool shouldRotate);
  void AddFinishingBonus();

  static void ClearVirtualProgress() { VirtualProgress = GivenProgress = 0; }
  static void ClearRewardRecords();
  void CalculateProgress(const std::string& playedLevelId, int level);
  static DiffInfo StepReason(int step, const std::string& playedLevelId, int level);
  static void GrantOneStep(int step, int carriedProgress, const std::string& playedLevelId);
  void GrantSeveralSteps(int firstStep, int count, const std::string& playedLevelId, int level) const;

  bool _canJoinCurrentEvent = false;
  std::unique_ptr<MissionItemCounter> _counter;

  BOOST_DESCRIBE_CLASS(PlayerEventProgression, (Component), (rewardsTermText), (), ())
};
