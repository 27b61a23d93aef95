#pragma once
#include <string>

#include "engine/base/Event.h"
#include "engine/device/Calls.h"

namespace Engine {

// Films that are watched for a reward. There are none here: the answer is no, unless a test build says yes.
class Ads : public Service {
 public:
  using Service::Service;
  static Ads& Current() { return Loop::Of<Ads>(); }

  bool watchesToTheEnd = false;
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
    AnswerAfter(answerFrames, [this, done] { done(_isInitialized && watchesToTheEnd); });
  }

 private:
  bool _isInitialized = false;
};

}  // namespace Engine
