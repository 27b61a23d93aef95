#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/data/JsonValue.h"
#include "engine/objects/Routine.h"

// How a request is sent.
struct QueryOptions {
  int Timeout = 8;                            // seconds
  bool IsCancelableWhenInBackground = false;  // a pause of the game ends it, as a failure
  bool UsePingTest = false;                   // fails early when the backend does not answer a ping
  std::optional<Engine::Cancellation> Cancellation;
};

// One GraphQL request to the backend.
struct BackendQuery : QueryOptions {
  std::string JsonKey;  // the member of the response's data that holds the result as a JSON text, if there is one
  std::string Text;
  Engine::JsonValue Variables;
};

// The response to a GraphQL request.
struct BackendResponse {
  // Error types for requests that the backend did not answer. All others come from the backend, such as "1061".
  static constexpr const char* ConnectionError = "ConnectionError";
  static constexpr const char* TimedOut = "TimedOut";
  static constexpr const char* Cancelled = "Cancelled";
  static constexpr const char* Unauthorized = "Unauthorized";
  static constexpr const char* Unreadable = "Unreadable";

  Engine::JsonValue Data;  // an object; null if the request failed
  std::vector<std::string> ErrorTypes;

  static BackendResponse Failure(const char* type) { return {nullptr, {type}}; }
  bool IsSuccess() const { return ErrorTypes.empty() && Data.IsObject(); }
};

// A live GraphQL subscription. It ends with Unsubscribe or with the owner of `OnData`.
struct BackendSubscription {
  std::string Text;
  Engine::JsonValue Variables;
  Engine::Action<Engine::JsonValue> OnData;  // receives the data object of each message
  // Called when the connection is back after a break. Messages may have been missed, so fetch them with a query.
  Engine::Action<> OnReconnected;
};
