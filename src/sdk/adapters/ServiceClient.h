#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/Kinds.h"
#include "engine/device/Calls.h"

// How a request to an outside service has ended.
struct ServiceOutcome {
  bool IsCanceled = false;
  std::vector<std::string> Errors;
};

// The client library of an outside service, with only the calls that the game makes. By itself such a class records its
// calls in Engine::Calls and answers them on the device. A class that reaches the real service derives from it,
// overrides the calls and registers with Engine::RegisterKind.
template <class Client>
class ServiceClient : public Engine::Tracked {
 public:
  static Client& Current() { return *Engine::Loop::Of<Holder>().Instance; }

  virtual bool NeedsKeys() const { return false; }  // the service cannot be used without the keys in the settings
  std::optional<int> answerFrames = 1;              // nullopt: no answer arrives

 protected:
  template <class F>
  void Answer(F answer) const {
    if (answerFrames) Engine::AnswerAfter(*answerFrames, std::move(answer));
  }

  // "a=1 b=2"
  static std::string JoinParams(const auto& params) {
    std::string text;
    for (const auto& [name, value] : params) text += (text.empty() ? "" : " ") + Engine::Format("{}={}", name, value);
    return text;
  }

 private:
  // A feature that simulates the service registers its class as "Local". Any other class takes its place.
  static std::shared_ptr<Client> Make() {
    const auto& kinds = Engine::Kinds<Client>::All();
    const auto real = std::find_if(kinds.begin(), kinds.end(), [](const auto& kind) { return kind.Name != "Local"; });
    if (real != kinds.end()) return real->Make();
    return kinds.empty() ? std::make_shared<Client>() : kinds.front().Make();
  }

  struct Holder : Engine::Service {
    using Service::Service;
    const std::shared_ptr<Client> Instance = Make();
  };
};

// An id that the service gives to this installation.
std::string KeptServiceId(const std::string& service);
