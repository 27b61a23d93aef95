#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Format.h"
#include "engine/frame/Loop.h"
#include "engine/objects/Routine.h"

namespace Engine {

// A log of the game's calls to device features and external services, in order. Their stubs record them here.
class Calls : public Service {
 public:
  using Service::Service;
  static Calls& Current() { return Loop::Of<Calls>(); }

  struct Call {
    std::int64_t Frame;
    std::string Name;  // "Share"
    std::vector<std::string> Arguments;
    std::string Text() const;  // "Share(Come and play!)"
  };

  template <class... Args>
  static void Note(std::string_view name, const Args&... arguments) {
    Current().Add(name, {ToText(arguments)...});
  }

  const std::vector<Call>& All() const { return _calls; }
  std::vector<std::string> Take();            // returns the texts of the calls since the last Take
  void Write(const std::string& path) const;  // writes one line per call, with its frame

 private:
  void Add(std::string_view name, std::vector<std::string> arguments);

  std::vector<Call> _calls;
  std::size_t _taken = 0;
};

// Runs a simulated response after some frames, at least one.
template <class F>
void AnswerAfter(int frames, F answer) {
  RunTask([frames, answer = std::move(answer)]() -> Task<> {
    co_await Frames(frames > 0 ? frames : 1);
    answer();
  });
}

}  // namespace Engine
