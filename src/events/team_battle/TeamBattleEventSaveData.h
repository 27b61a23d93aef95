#pragma once
#include "events/team_battle/TeamBattleEventData.h"
#include "sdk/core/save/MergeRule.h"

// What the team battle keeps on the device.
struct TeamBattleEventSaveData {
  static inline bool _unlocked = false;
  static inline std::string _tutorialPopupShownEventID;   // the battle that the player was told how to join
  static inline std::string _lastShownEventAfterEventID;  // the battle whose result was last shown or claimed
  static inline std::string LastEventId;                  // of the last successful fetch
  static inline TeamBattleEventState LastEventState = TeamBattleEventState::Unavailable;  // and what it told
  static inline std::string ScoreEventId;  // likewise on this device, whose unsent maps belong to it
  static inline std::string AvailableEventId = "-1";
  static inline int AutoJoinPopupShowCountForCurrentEventID = 0, AutoSuccessPopupShowCountForCurrentEventID = 0,
                    AutoFailPopupShowCountForCurrentEventID = 0;
  static inline std::string AutoPoppedEventID = "-2";

  static constexpr MergeRule Merging[] = {
      {Merge::Grows, "_unlocked"},
      {Merge::Fetched, "AvailableEventId LastEventId LastEventState"},
      {Merge::OfDevice, "ScoreEventId"},
      {Merge::Newest,
       "_tutorialPopupShownEventID _lastShownEventAfterEventID AutoPoppedEventID "
       "AutoJoinPopupShowCountForCurrentEventID AutoSuccessPopupShowCountForCurrentEventID "
       "AutoFailPopupShowCountForCurrentEventID"}};
  BOOST_DESCRIBE_CLASS(TeamBattleEventSaveData, (),
                       (_unlocked, _tutorialPopupShownEventID, _lastShownEventAfterEventID, LastEventId, LastEventState,
                        ScoreEventId, AvailableEventId, AutoJoinPopupShowCountForCurrentEventID,
                        AutoSuccessPopupShowCountForCurrentEventID, AutoFailPopupShowCountForCurrentEventID,
                        AutoPoppedEventID),
                       (), ())
};
