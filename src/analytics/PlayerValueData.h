#pragma once
#include <string>

#include "foundation/Names.h"

// An early sign that a new player will stay. It is reported once.
class PlayerValueDataBase : public Tracked {
 public:
  PlayerValueDataBase(std::string analyticsKey, std::string tag, bool& isSent);

  const std::string& AnalyticsKey() const { return _analyticsKey; }
  const std::string& TallymetricKey() const { return _tallymetricKey; }  // of the user tag and the attribution event
  bool IsTargetAnalyticsSent() const { return _analyticsSentRef.Get(); }

  virtual bool IsTargetReached() const = 0;
  Event<> OnTargetReached;
  virtual void SendAnalytics();

  const std::string& Tag() const { return _tag; }  // under which the ad service learns of it
  virtual std::string TagValue() const = 0;        // empty until there is something to tell

 protected:
  void FireTargetReached() { OnTargetReached.Raise(); }

 private:
  const std::string _analyticsKey, _tallymetricKey, _tag;
  const Ref<bool> _analyticsSentRef;  // saves at once
};

// So many seconds of play on the first day.
class D0PlayerValueData : public PlayerValueDataBase {
 public:
  D0PlayerValueData(std::string analyticsKey, std::string tag, bool& isSent, float playTime, float targetPlayTime)
      : PlayerValueDataBase(std::move(analyticsKey), std::move(tag), isSent),
        TargetPlayTime(targetPlayTime),
        _currentPlayTime(playTime) {}

  const float TargetPlayTime;
  bool IsTargetReached() const override { return _currentPlayTime >= TargetPlayTime; }
  void UpdatePlayTime(float playTime);
  std::string TagValue() const override { return IsTargetReached() ? "True" : ""; }

 private:
  float _currentPlayTime;
};

// A return on a certain day. Whoever comes back later has missed it.
class RetainedPlayerValueData : public PlayerValueDataBase {
 public:
  RetainedPlayerValueData(std::string analyticsKey, std::string tag, bool& isSent, int day, int targetDay)
      : PlayerValueDataBase(std::move(analyticsKey), std::move(tag), isSent), TargetDay(targetDay), _currentDay(day) {}

  const int TargetDay;
  bool IsTargetReached() const override { return _currentDay >= TargetDay; }
  void UpdateDay(int day);
  void SendAnalytics() override {
    if (_currentDay == TargetDay) PlayerValueDataBase::SendAnalytics();
  }
  std::string TagValue() const override { return IsTargetAnalyticsSent() ? Engine::ToText(TargetDay) : ""; }

 private:
  int _currentDay;
};
