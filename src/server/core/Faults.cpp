/*
 * Holds at most one pending fault for each operation name and builds the answers that take the
 * place of real ones. Add parses and stores a fault, replacing an earlier one; Apply takes it out
 * before the request runs, so it strikes once, and puts it back if the request has to come again.
 */
#include "server/core/Faults.h"

#include <stdexcept>

#include "engine/base/Text.h"
#include "server/core/Operation.h"

namespace Server {

void Faults::Add(const std::string& operation, const std::string& text) {
  // Tested before splitting into words, because the JSON text may itself contain spaces.
  constexpr std::string_view says = "says ";
  if (text.starts_with(says)) {
    _next[operation] = {.Kind = "says", .Text = text.substr(says.size())};
    return;
  }
  const std::vector<std::string_view> words = Engine::Split(text, ' ');
  Fault fault{std::string(words.front())};
  // "503" gives the number 503 and becomes the kind "code"; "late 5" keeps the kind "late" with 5.
  // "late 0" counts as having no number and is refused.
  fault.Number = Engine::ParseNumber(words.back()).value_or(0);
  const bool hasNumber = fault.Number > 0;
  if (hasNumber && words.size() == 1) fault.Kind = "code";
  const bool isKnown = hasNumber ? fault.Kind == "code" || (fault.Kind == "late" && words.size() == 2)
                                 : words.size() == 1 && (text == "twice" || text == "cut" || text == "lost");
  if (!isKnown) throw std::runtime_error("There is no fault " + text);
  _next[operation] = fault;
}

Faults::Fault Faults::Take(const std::string& operation) {
  const auto node = _next.extract(operation);
  return node.empty() ? Fault() : node.mapped();
}

Engine::HttpAnswer Faults::CodeAnswer(const std::string& operation, int code) {
  // 503 becomes the HTTP status itself, whereas 1045 travels as statusCode inside an answer with
  // status 200.
  constexpr int LastHttpStatus = 599;
  if (code <= LastHttpStatus) return {.Status = code};
  return ResultAnswer(operation, Engine::WriteJson(Status{code, "Requested by a debug command", false}));
}

Engine::HttpAnswer Faults::ResultAnswer(const std::string& operation, const std::string& text) {
  // Without a slash, find returns npos and substr keeps the whole name.
  const std::string field = operation.substr(0, operation.find('/'));
  return JsonAnswer(200, Engine::JsonValue::Members{{"data", Engine::JsonValue::Members{{field, text}}}});
}

}  // namespace Server
