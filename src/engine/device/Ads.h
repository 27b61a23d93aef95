#pragma once
#include <optional>
#include <string>

#include "engine/base/Event.h"
#include "engine/device/Calls.h"

namespace Engine {

// The device's local player of rewarded ads. With `asksPlayer` it shows a placeholder that the player watches or
// closes. Without it the answer is `watchesToTheEnd`.
class Ads : public Service {
 public:
  using Service::Service;
  static Ads& Current() { return Loop::Of<Ads>(); }

  bool asksPlayer = false, watchesToTheEnd = false;
  int answerFrames = 1;

  bool IsInitialized() const { return _isInitialized; }
  void Initialize() {
    AnswerAfter(answerFrames, [this] {
      if (!std::exchange(_isInitialized, true)) Initialized.Raise();
    });
  }
  Event<> Initialized;

  std::string PlatformId() const { return "Local"; }
  // Tells whether it was watched to the end.
  void ShowRewarded(const std::string& origin, const std::string& screen, Action<bool> done) {
    Calls::Note("ShowRewarded", origin, screen);
    AnswerAfter(answerFrames, [this, done] {
      if (!_isInitialized || IsPlaying() || (!asksPlayer && !watchesToTheEnd)) return done(false);
      Started.Raise();
      if (!asksPlayer) return done(true);
      _playing = done;
    });
  }
  Event<> Started;  // an ad is on the screen

  bool IsPlaying() const { return _playing.has_value(); }
  void Finish(bool isWatched) {
    if (const std::optional<Action<bool>> done = std::exchange(_playing, std::nullopt)) (*done)(isWatched);
  }

 private:
  std::optional<Action<bool>> _playing;  // the callback of the ad on the screen
  bool _isInitialized = false;
};

}  // namespace Engine
