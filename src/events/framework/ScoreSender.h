#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "engine/base/Action.h"
#include "engine/base/Describe.h"

// A push whose answer has not arrived. It is saved, because the game can be closed meanwhile.
struct UnansweredPush {
  int Points = 0;       // 0: there is none
  int ScoreBefore = 0;  // of the player on the backend
  BOOST_DESCRIBE_CLASS(UnansweredPush, (), (Points, ScoreBefore), (), ())
};

// Sends the score of an event or a league until the backend has counted each point once. Only one push runs at a time,
// and whatever is earned meanwhile shares the next one.
//
// A push that was refused or got no answer may have been counted, or the event is over. The counted score is fetched
// then, and the points that it lacks are sent again. Only the owner drops points, with Reset, when a fetch has shown
// that the player no longer takes part.
class ScoreSender : public Engine::Tracked {
 public:
  using OnDone = Engine::Action<bool>;
  using OnFetched = Engine::Action<std::optional<int>>;

  // Where the score is kept, and how the backend is reached.
  struct Account {
    std::function<bool()> TakesPart;
    std::function<int()> Unsent;
    std::function<void(int)> SetUnsent;  // saves it, together with the push that has no answer
    std::function<UnansweredPush&()> Unanswered;
    std::function<void(int, const OnDone&)> Send;  // must call back once, with whether the backend has accepted it
    std::function<void(const OnFetched&)> Fetch;   // must call back once, without a score after a failure
  };
  explicit ScoreSender(Account account) : _account(std::move(account)) {}

  // Adds points to the unsent ones and sends all. `onDone` gets whether the backend has counted them. With nothing to
  // send it gets false, unless the push is forced.
  void Add(int points, const OnDone& onDone = {}, bool isForced = false);
  // For a backend that takes the whole score in place of increments.
  void Replace(int score, const OnDone& onDone = {}, bool isForced = false);
  // Sends what was left over, if there is anything.
  void Flush();

  // Call it with each score that was fetched for other reasons: it may show that an unanswered push was counted, or
  // what the player has earned on another device.
  void Settle(int score);
  // Call it when the player no longer takes part. Returns the points that came too late.
  int Reset();

 private:
  void Enqueue(const OnDone& onDone, bool isForced);
  void SendWaiting();
  void SendUnsent();
  void End(bool isCounted);
  void TryAgainLater();

  const Account _account;
  std::optional<int> _counted;  // the player's score on the backend
  std::optional<int> _whole;    // waits to be sent
  std::vector<OnDone> _waiting, _served;
  bool _isSending = false, _isForced = false, _isRetryPlanned = false;
  int _resets = 0;  // an answer from before the last one is about another run of the event
  float _pause = 0;
};
