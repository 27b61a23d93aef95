#pragma once
#include "sdk/core/analytics/records/Word.h"

namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data {

// The event for one button press.
struct ClickData : EventRecord {
  ClickData(std::string screenName, std::string buttonName)
      : EventRecord("click", Dependency::Lite),
        screen_name(std::move(screenName)),
        button_name(std::move(buttonName)) {}

  std::string screen_name;
  std::string button_name;

  static constexpr Note Notes[] = {{"screen_name", Required, NonEmptyText}, {"button_name", Required, NonEmptyText}};
  ANALYTICS_RECORD(ClickData, (EventRecord), (screen_name, button_name))
};

// The event for the start or end of a level.
struct LevelData : EventRecord {
  LevelData(std::int64_t oldLevel, std::int64_t newLevel, std::string levelId, std::string levelSessionId,
            std::optional<float> levelTime, ProgressType progressType, OptionalText progressDetail)
      : EventRecord("level", Dependency::Lite),
        old_level(oldLevel),
        new_level(newLevel),
        level_id(std::move(levelId)),
        level_session_id(std::move(levelSessionId)),
        level_time(levelTime),
        progress_type(progressType),
        progress_detail(std::move(progressDetail)) {}

  std::int64_t old_level;
  std::int64_t new_level;
  std::string level_id;
  std::string level_session_id;
  std::optional<float> level_time;
  Word<ProgressType> progress_type;
  OptionalText progress_detail;

  static constexpr Note Notes[] = {{"old_level", Required, IntegerAtLeast<0>},
                                   {"new_level", Required, IntegerAtLeast<1>},
                                   {"level_time", OmitIfNull},
                                   {"progress_detail", OmitIfNull, TextLength<1, 50>}};
  ANALYTICS_RECORD(LevelData, (EventRecord),
                   (old_level, new_level, level_id, level_session_id, level_time, progress_type, progress_detail))
};

// The event for one tutorial step.
struct TutorialData : EventRecord {
  TutorialData(std::int64_t step, std::string stepName, std::string tutorialName)
      : EventRecord("tutorial", Dependency::Full),
        step(step),
        step_name(std::move(stepName)),
        tutorial_name(std::move(tutorialName)) {}

  std::int64_t step;
  std::string step_name;
  std::string tutorial_name;

  ANALYTICS_RECORD(TutorialData, (EventRecord), (step, step_name, tutorial_name))
};

// The event for an upgrade of a progression.
struct UpgradeData : EventRecord {
  UpgradeData(std::string progressionType, std::int64_t progressionId, std::int64_t progressionLevel,
              UpgradeType upgradeType)
      : EventRecord("upgrade", Dependency::Full),
        progression_type(std::move(progressionType)),
        progression_id(progressionId),
        progression_level(progressionLevel),
        upgrade_type(upgradeType) {}

  std::string progression_type;
  std::int64_t progression_id;
  std::int64_t progression_level;
  Word<UpgradeType> upgrade_type;

  static constexpr Note Notes[] = {{"progression_type", Required, TextLength<1, 50>},
                                   {"progression_level", Required, IntegerAtLeast<0>}};
  ANALYTICS_RECORD(UpgradeData, (EventRecord), (progression_type, progression_id, progression_level, upgrade_type))
};

// The event for progress in a live event.
struct EventData : EventRecord {
  EventData(std::int64_t eventId, std::string eventType, std::int64_t joinCount, std::string joinType,
            std::int64_t missionId, std::string missionStatus, OptionalText missionType, std::int64_t totalMissions,
            std::int64_t claimedMissions)
      : EventRecord("event", Dependency::Full),
        event_id(eventId),
        event_type(std::move(eventType)),
        join_count(joinCount),
        join_type(std::move(joinType)),
        mission_id(missionId),
        mission_status(std::move(missionStatus)),
        mission_type(std::move(missionType)),
        total_missions(totalMissions),
        claimed_missions(claimedMissions) {}

  std::int64_t event_id;
  std::string event_type;
  std::int64_t join_count;
  std::string join_type;
  std::int64_t mission_id;
  std::string mission_status;
  OptionalText mission_type;
  std::int64_t total_missions;
  std::int64_t claimed_missions;

  static constexpr Note Notes[] = {{"join_count", Required, IntegerAtLeast<0>},
                                   {"join_type", Required, TextLength<0, 50>},
                                   {"mission_status", Required, TextLength<0, 50>},
                                   {"mission_type", Required, TextLength<0, 50>}};
  ANALYTICS_RECORD(EventData, (EventRecord),
                   (event_id, event_type, join_count, join_type, mission_id, mission_status, mission_type,
                    total_missions, claimed_missions))
};

// The event for joining a live event.
struct EventJoinData : EventRecord {
  EventJoinData(std::int64_t eventId, std::string joinType, std::string eventType)
      : EventRecord("event_join", Dependency::Lite),
        event_id(eventId),
        join_type(std::move(joinType)),
        event_type(std::move(eventType)) {}

  std::int64_t event_id;
  std::string join_type;
  std::string event_type;

  static constexpr Note Notes[] = {{"join_type", Required, TextLength<0, 50>}};
  ANALYTICS_RECORD(EventJoinData, (EventRecord), (event_id, join_type, event_type))
};

// The event for a social action: a login, an invitation or a team action.
struct SocialData : EventRecord {
  SocialData(std::string type, std::string action, std::string reason, OptionalText detail)
      : EventRecord("social", Dependency::Full),
        type(std::move(type)),
        action(std::move(action)),
        reason(std::move(reason)),
        detail(std::move(detail)) {}

  std::string type;
  std::string action;
  std::string reason;
  OptionalText detail;

  static constexpr Note Notes[] = {{"type", Required, TextLength<0, 50>},
                                   {"action", Required, TextLength<0, 50>},
                                   {"reason", Required, TextLength<0, 50>},
                                   {"detail", OmitIfNull, TextLength<0, 200>}};
  ANALYTICS_RECORD(SocialData, (EventRecord), (type, action, reason, detail))
};

}  // namespace Brivanta::MarketingSDK::Core::Tallymetric::Events::Data
