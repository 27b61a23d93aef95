#pragma once
#include <map>
#include <string>

#include "events/rush/RushEventInformationData.h"
#include "sdk/core/save/MergeRule.h"

// The saved state of the rush event: the current race, the tries and which popups were shown.
struct RushEventSaveData {
  static inline bool isRushEventUnlocked = false;
  static inline int remainingTryCount = 0;
  static inline ::RushEventInformationData RushEventInformationData;
  static inline bool isPopupOpenedBefore = false;
  static inline bool isAutoPopupTutorialShownBefore = false;
  static inline bool isRushEventFinishedDataEventSent = false;
  static inline int joinCount = 0;

  // A period is an unbroken run of event days. The automatic join popups were counted for lastEventID.
  static inline int currentEventID = 0, lastEventID = 0;
  static inline int AutoJoinPopupShowCountForCurrentEventID = 0;
  static inline bool IsAutoSuccessPopupShownForCurrentEvent = false, IsAutoFailPopupShownForCurrentEvent = false;

  // The races that the player has won, with whether the prize was claimed. One that was won on another device
  // keeps its prize here while this one is in the next race.
  static inline std::map<std::string, bool> WonRaces;

  static void Save();  // at the end of the frame, together with any rewards
  // The race before the current one whose prize waits; empty if there is none.
  static std::string FindWaitingPrize();
  // Restarts the count of join popups when a new period has begun.
  static void FollowCurrentEventID();

  static constexpr MergeRule Merging[] = {
      {Merge::NamesRun, "currentEventID joinCount"},
      {Merge::Grows, "RushEventInformationData", ::RushEventInformationData::Merging},  // its prize waits for weeks
      {Merge::InRun,
       "remainingTryCount lastEventID AutoJoinPopupShowCountForCurrentEventID isRushEventFinishedDataEventSent "
       "IsAutoSuccessPopupShownForCurrentEvent IsAutoFailPopupShownForCurrentEvent"},
      {Merge::Grows, "isRushEventUnlocked isPopupOpenedBefore isAutoPopupTutorialShownBefore WonRaces"}};
  BOOST_DESCRIBE_CLASS(RushEventSaveData, (),
                       (isRushEventUnlocked, remainingTryCount, RushEventInformationData, isPopupOpenedBefore,
                        isAutoPopupTutorialShownBefore, isRushEventFinishedDataEventSent, joinCount, currentEventID,
                        lastEventID, AutoJoinPopupShowCountForCurrentEventID, IsAutoSuccessPopupShownForCurrentEvent,
                        IsAutoFailPopupShownForCurrentEvent, WonRaces),
                       (), ())
};

inline RushEventInformationData& RushRace() { return RushEventSaveData::RushEventInformationData; }
