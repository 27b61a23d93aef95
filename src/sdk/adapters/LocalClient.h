#pragma once
#include <optional>
#include <string>

#include "engine/device/Calls.h"

// The base of the classes that stand in for the client libraries of outside services. They record the calls of the
// adapters in Engine::Calls and answer them without a network.
class LocalClient : public Engine::Service {
 public:
  using Service::Service;

  std::optional<int> answerFrames = 1;  // nullopt: no answer arrives

 protected:
  template <class F>
  void Answer(F answer) const {
    if (answerFrames) Engine::AnswerAfter(*answerFrames, std::move(answer));
  }

  // An id that the service would give to this installation.
  static std::string KeptId(const char* key);

  // "a=1 b=2"
  static std::string JoinParams(const auto& params) {
    std::string text;
    for (const auto& [name, value] : params) text += (text.empty() ? "" : " ") + Engine::Format("{}={}", name, value);
    return text;
  }
};
