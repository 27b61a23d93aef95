/*
 * Queues score pushes and reconciles them with the score the backend reports. Add and Replace go
 * through Enqueue to SendWaiting, which sends a whole score directly, but sends increments through
 * SendUnsent, after a fetch if the counted score is unknown or a push is unanswered. Every path of
 * a send ends in End, which informs the served callers and starts the next round. Failures plan a
 * delayed Flush.
 */
#include "events/framework/ScoreSender.h"

#include <algorithm>

#include "engine/tween/Tweens.h"
#include "foundation/economy/CappedSum.h"

namespace {
constexpr float FirstRetryPause = 2, LongestRetryPause = 60;  // seconds
}

void ScoreSender::Add(int points, const OnDone& onDone, bool isForced) {
  if (!_account.TakesPart()) return onDone(false);
  if (points > 0) _account.SetUnsent(CappedSum(_account.Unsent(), points));
  Enqueue(onDone, isForced);
}

void ScoreSender::Replace(int score, const OnDone& onDone, bool isForced) {
  if (!_account.TakesPart()) return onDone(false);
  if (score > 0 || isForced) _whole = score;
  Enqueue(onDone, isForced);
}

void ScoreSender::Flush() {
  if (!_isSending && !_isRetryPlanned && _account.Unsent() > 0) Add(0);
}

void ScoreSender::Settle(int score) {
  UnansweredPush& push = _account.Unanswered();
  // Another device of the player may have earned points, which must not count as those of the next push.
  if (push.Points <= 0 && _counted) _counted = std::max(*_counted, score);
  // The push counts as received only if the score covers it whole. With ScoreBefore 10, Points 5
  // and 8 unsent, a score of 15 leaves 3 unsent, while 14 changes nothing.
  if (push.Points <= 0 || score < CappedSum(push.ScoreBefore, push.Points)) return;
  const int counted = std::exchange(push, {}).Points;
  _account.SetUnsent(std::max(_account.Unsent() - counted, 0));
}

int ScoreSender::Reset() {
  ++_resets;
  _whole.reset();
  _counted.reset();
  const int late = _account.Unsent();
  // The exchange stands first so that the push is cleared in any case. SetUnsent also runs for a
  // cleared push with no unsent points, because it is what saves.
  if (std::exchange(_account.Unanswered(), {}).Points > 0 || late > 0) _account.SetUnsent(0);
  return late;
}

void ScoreSender::Enqueue(const OnDone& onDone, bool isForced) {
  _isForced |= isForced;
  _waiting.push_back(onDone);
  SendWaiting();
}

void ScoreSender::SendWaiting() {
  if (_isSending || _waiting.empty()) return;
  _isSending = true;
  _served = std::exchange(_waiting, {});
  const bool isForced = std::exchange(_isForced, false);
  if (!_account.TakesPart()) return End(false);
  if (_whole) return _account.Send(*std::exchange(_whole, std::nullopt), {this, &ScoreSender::End});
  if (_account.Unsent() <= 0 && !isForced) return End(false);
  if (_counted && _account.Unanswered().Points == 0) return SendUnsent();
  const auto onFetched = [this, isForced, resets = _resets](const std::optional<int>& score) {
    if (!score || resets != _resets) {
      End(false);
      return TryAgainLater();
    }
    Settle(*score);
    _counted = score;
    if (!_account.TakesPart()) return End(false);
    if (_account.Unsent() <= 0 && !isForced) return End(true);  // the backend has counted them all
    SendUnsent();
  };
  _account.Fetch({this, onFetched});
}

void ScoreSender::SendUnsent() {
  const int points = _account.Unsent();
  // The push is recorded before it is sent, and SetUnsent with the unchanged number saves that
  // record. The points stay unsent until Settle deducts them.
  _account.Unanswered() = {points, _counted.value_or(0)};
  _account.SetUnsent(points);
  const auto onAnswer = [this, points, resets = _resets](bool isAccepted) {
    if (resets != _resets) return End(isAccepted);
    if (isAccepted) {
      _counted = CappedSum(_counted.value_or(0), points);
      Settle(*_counted);
      _pause = 0;
      return End(true);
    }
    _account.Fetch({this, [this, resets](const std::optional<int>& score) {
                      if (score && resets == _resets) {
                        Settle(*score);
                        _counted = score;
                      }
                      // Settle empties the push once a score covers it, so zero points here mean
                      // that it was counted despite the refusal.
                      const bool isCounted = resets == _resets && _account.Unanswered().Points == 0;
                      End(isCounted);
                      if (!isCounted) TryAgainLater();
                    }});
  };
  _account.Send(points, {this, onAnswer});
}

void ScoreSender::End(bool isCounted) {
  _isSending = false;
  // The list is emptied before the callbacks run, since one of them may call Add and thereby start
  // a send that fills it anew.
  for (const OnDone& onDone : std::exchange(_served, {})) Engine::Guarded([&] { onDone(isCounted); });
  SendWaiting();
}

void ScoreSender::TryAgainLater() {
  if (std::exchange(_isRetryPlanned, true)) return;
  // Starting from 0, the pauses are 2, 4, 8, 16, 32 and then 60 seconds; an accepted push of
  // unsent points sets them back.
  _pause = std::clamp(2 * _pause, FirstRetryPause, LongestRetryPause);
  Engine::Tweens::Call(_pause, this, [this] {
    _isRetryPlanned = false;
    Flush();
  });
}
