#pragma once
#include <string>
#include <vector>

#include "foundation/Names.h"
#include "foundation/economy/EventTypeAmount.h"
#include "foundation/enums/RewardTypes.h"
#include "foundation/records/SerializedDictionary.h"

using Game::EventSystem::ProgressiveEvent::EventMissionType;
using Game::EventSystem::ProgressiveEvent::EventRewardType;
using StringStringDictionary = SerializedDictionary<std::string, std::string>;

// What the player does with the item of a mission.
enum class MissionClass { Other, DestroyColor, Create, Use, DestroyWith };

MissionClass ClassOfMission(EventMissionType missionType);

// One step of a progressive event: so many items for this reward.
struct EventMission {
  int missionCount = 0;  // for this step alone
  EventRewardType eventRewardType = EventRewardType::None;
  int rewardAmount = 0;  // minutes for a timed reward

  Game::MenuRewards::EventTypeAmount Reward() const { return {eventRewardType, rewardAmount}; }
  std::string ToString() const;
};

// One progressive event as it is configured, and later one dated occurrence of it.
struct EventItem {
  int eventId = 0;
  StringStringDictionary eventName;  // by language code
  EventMissionType missionType = {};
  std::vector<int> missionCounts, rewardTypes, rewardAmounts;  // one entry for each step
  int eventDuration = 0;                                       // days

  std::vector<EventMission> missions;
  DateTime startDate, endDate;  // local time; the occurrence ends just before endDate

  std::string FindFault() const;  // why the event cannot run; empty when it can
  void Initialize();              // builds `missions` from the three lists
  void ConfigureDates(DateTime start);

  int StepCount() const { return static_cast<int>(missions.size()); }
  const EventMission& Step(int index) const { return missions.at(static_cast<std::size_t>(index)); }
  std::string GetEventName() const;  // in the current language, or else the first name given
  std::string Run() const;           // tells this occurrence from others, on all devices of the player
  std::string ToString() const;

  BOOST_DESCRIBE_CLASS(EventItem, (),
                       (eventId, eventName, missionType, missionCounts, rewardTypes, rewardAmounts, eventDuration), (),
                       ())
};

// The root of the remote order text. An id may appear more than once.
struct OrderHolder {
  std::vector<int> idOrder;

  BOOST_DESCRIBE_CLASS(OrderHolder, (), (idOrder), (), ())
};

// The root of the remote configuration text, and after Initialize the schedule.
struct EventHolder {
  std::vector<EventItem> events;

  const EventItem* Find(int eventId) const;  // the first one with that id, or null
  // Replaces the events by two cycles of occurrences that follow each other from `cycleStart` on.
  void Initialize(const OrderHolder& order, DateTime cycleStart);

  BOOST_DESCRIBE_CLASS(EventHolder, (), (events), (), ())
};
