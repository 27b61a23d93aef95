#pragma once
#include <functional>
#include <optional>
#include <utility>

#include "engine/base/Describe.h"
#include "foundation/economy/CappedSum.h"

// A push whose answer has not arrived. It is saved, because the game can be closed meanwhile.
struct UnansweredPush {
  int Points = 0;       // 0: there is none
  int ScoreBefore = 0;  // of the player on the backend
  BOOST_DESCRIBE_CLASS(UnansweredPush, (), (Points, ScoreBefore), (), ())
};

// Keeps points from being counted twice when the answer to a push is lost after the backend has counted it. They are
// only sent again once a fetched score has shown that they are missing.
class ScorePushTracker {
 public:
  explicit ScorePushTracker(UnansweredPush& saved) : _saved([&saved]() -> UnansweredPush& { return saved; }) {}
  // For a saved push that moves when the saves are restored.
  explicit ScorePushTracker(std::function<UnansweredPush&()> saved) : _saved(std::move(saved)) {}

  bool MustFetchFirst() const { return !_score || _saved().Points > 0; }
  void BeginPush(int points) {
    _saved() = {points, _score.value_or(0)};
    _isPushing = true;
    ++_pushCount;
  }
  void EndPush(bool isAnswered, bool isAccepted) {
    _isPushing = false;
    if (!isAnswered) return;
    if (isAccepted) _score = CappedSum(_score.value_or(0), _saved().Points);
    _saved() = {};
  }

  // Call it when the fetch is sent. Only a score without a push between question and answer says anything.
  int FetchMark() const { return _isPushing ? -1 : _pushCount; }
  // Takes the fetched score and returns how many points of the unsent ones it already contains.
  int OnFetched(int mark, int score) {
    if (mark != _pushCount) return 0;
    _score = score;
    const UnansweredPush push = std::exchange(_saved(), {});
    return score >= CappedSum(push.ScoreBefore, push.Points) ? push.Points : 0;
  }
  void Forget() {  // The next score is that of another run of the event.
    _score.reset();
    _saved() = {};
  }

 private:
  std::function<UnansweredPush&()> _saved;
  std::optional<int> _score;  // of the player on the backend
  bool _isPushing = false;
  int _pushCount = 0;
};
