/*
 * Keeps a bounded log of calls with their frames, and gives it out as texts, as a file or as a
 * part of a dump.
 */
#include "engine/device/Calls.h"

#include "engine/frame/Time.h"
#include "engine/input/Dump.h"
#include "engine/storage/Files.h"

namespace Engine {

std::string Calls::Call::Text() const {
  std::string text = Name + "(";
  for (std::size_t i = 0; i < Arguments.size(); ++i) text += (i ? ", " : "") + Arguments[i];
  return text + ")";
}

void Calls::Add(std::string_view name, std::vector<std::string> arguments) {
  constexpr std::size_t MaxCalls = 10000;  // bounds the memory of a game that runs for days
  if (_calls.size() >= MaxCalls) {
    _calls.erase(_calls.begin(), _calls.begin() + MaxCalls / 2);
    // `_taken` is an index into the log, so it moves along with the removed half: 7000 becomes
    // 2000. From 3000 it stops at 0, and the 2000 removed calls that were not yet taken never
    // reach Take.
    _taken -= std::min(_taken, MaxCalls / 2);
  }
  _calls.push_back({Time::Frame(), std::string(name), std::move(arguments)});
}

std::vector<std::string> Calls::Take() {
  std::vector<std::string> texts;
  for (; _taken < _calls.size(); ++_taken) texts.push_back(_calls[_taken].Text());
  return texts;
}

void Calls::Write(const std::string& path) const {
  std::string lines;
  // Covers the whole kept log, whatever Take has returned.
  for (const Call& call : _calls) lines += Format("{} {}\n", call.Frame, call.Text());
  Files::Write(path, lines);
}

namespace {
const DumpPart calls("calls", [] {
  JsonValue calls = JsonValue::EmptyList();
  for (const Calls::Call& call : Calls::Current().All())
    calls.Append(JsonValue::Members{{"frame", call.Frame}, {"call", call.Text()}});
  return calls;
});
}  // namespace

}  // namespace Engine
