#pragma once
#include <algorithm>
#include <string>
#include <typeindex>

#include "events/framework/EventUtils.h"
#include "foundation/signals/Signals.h"

// The rules that both boost-day events share, bound to the remote keys, saved fields and signals of one of them. Wins
// on the event's days raise a counter, and from the requirement on levels are played with the boost.
struct BoostDay {
  const bool& isEnabled;
  const int& activeLevel;
  const int& winRequirement;
  const int& mode;  // 0: a loss clears the counter only when it had the boost. Otherwise every loss does.
  const std::string& activeDays;
  const bool& isForced;  // by the debug options

  std::type_index saveClass;
  int& currentStreak;  // goes on past the requirement
  bool& isPopupOpenedBefore;
  bool& isEventJustActivated;  // The popup has not announced the boost yet.
  DateTime& eventFinishDate;   // of the run of event days that the counter belongs to

  ASignal<>& (*showPopup)();
  ASignal<>& (*activationPanelClosed)();
  ASignal<bool>& (*updateButton)();
  const char *screenName, *tutorialScreenName, *buttonName;  // for analytics

  CachedEventDays days = {};

  template <class Signal, class... Payload>
  static ASignal<Payload...>& SignalOf() {
    return Signals::Get<Signal>();
  }

  // Clears the counter when the event does not run, or when a new run of event days has begun.
  bool CanBeActive();
  bool IsBoostOn() { return CanBeActive() && (isForced || currentStreak >= winRequirement); }
  // Gives whether the win was one of those that fill the bar.
  bool CountWin();
  void ResetCurrentStreak(bool forceReset);
  void Save() const;

  bool CountsOnlyStreaks() const { return mode != 0; }
  int ShownWins() const { return std::min(currentStreak, winRequirement); }
  float Progress() const {
    return winRequirement > 0 ? static_cast<float>(ShownWins()) / static_cast<float>(winRequirement) : 1;
  }
  std::string ProgressText() const { return Format("{}/{}", ShownWins(), winRequirement); }
};
