/*
 * Adds two script commands that talk to the backend and print JSON to standard output. A query
 * holds the script up until its answer is there; a subscription returns at once and prints later.
 */
#include <iostream>

#include "engine/input/Script.h"
#include "sdk/core/MarketingSDK.h"

namespace {

using Engine::JsonValue;
using Engine::Script;

constexpr int QueryTimeout = 8;  // seconds

// std::endl also flushes, so a program reading through a pipe gets the line at once.
void PrintLine(const JsonValue& value) { std::cout << ToText(value) << std::endl; }

// Other programs read the answer of each command as one line.
void SendBackendQuery(Script& script, std::string_view text) {
  const Engine::Tracked owner;
  std::optional<BackendResponse> response;
  // The callback writes into a local variable, so the function must not return before the answer
  // has come. The loop below steps the game's frames meanwhile.
  MarketingSDK::BackendServiceManager().SendQuery(std::string(text), {}, QueryTimeout,
                                                  {&owner, [&](const BackendResponse& answer) { response = answer; }});
  while (!response) script.StepFrames(1);
  if (!response->IsSuccess()) throw std::runtime_error("the backend answers " + response->ErrorTypes.at(0));
  PrintLine(response->Data);
}

void PrintLiveMessages(Script&, std::string_view text) {
  // The callback captures nothing, so it can run long after this function has returned.
  MarketingSDK::BackendServiceManager().Subscribe(
      {std::string(text), {}, [](const JsonValue& data) { PrintLine(data); }, {}});
}

const Engine::ScriptCommand queryCommand("query", "query GRAPHQL", "sends a query to the backend and prints the answer",
                                         SendBackendQuery);
const Engine::ScriptCommand subscribeCommand("subscribe", "subscribe GRAPHQL",
                                             "prints the live messages of a subscription as they arrive",
                                             PrintLiveMessages);

}  // namespace
