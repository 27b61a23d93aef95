#pragma once
#include <gtest/gtest.h>

#include <map>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/data/JsonValue.h"

// Records the analytics events that are sent while it exists, as the envelopes that would leave the device. An event
// that breaks a rule is dropped with an error line, which fails any test, with or without a recorder.
//
//   RecordedAnalytics analytics;
//   Do("tap MenuPanel/play");
//   EXPECT_THAT(analytics.Clicks(), ElementsAre("main_menu/play"));
//   EXPECT_THAT(analytics.Named("diff"), Contains(HasMembers(R"({"item_id": "gold", "item_amount": -900})")));
//   EXPECT_TRUE(analytics.EconomyAddsUp());
class RecordedAnalytics : public Engine::Tracked {
 public:
  RecordedAnalytics();
  // Called once by main. It makes the recording platform the analytics module of all tests.
  static void InstallPlatform();

  // Forgets the events and takes the present balances as the start of EconomyAddsUp.
  void Clear();

  std::vector<Engine::JsonValue> Named(const std::string& eventName) const;  // their "event_data"
  std::vector<std::string> Names() const;
  std::vector<std::string> Clicks() const;  // "screen/button"
  // Checks for gold, stars, lives, boosters and super powers that the "diff" events add up to the change of the
  // balance, and that sources are not negative and sinks not positive. Call Clear after setting a balance directly.
  testing::AssertionResult EconomyAddsUp() const;

  std::vector<Engine::JsonValue> Envelopes;  // oldest first
  Engine::Event<Engine::JsonValue> OnEvent;

 private:
  std::map<std::string, std::int64_t> _startBalances;
};

// Parses a JSON text of a test. Throws when it is malformed.
Engine::JsonValue ParsedJson(const std::string& text);
// Matches an object that has these members with exactly these values. A null value means that the member is absent.
testing::Matcher<const Engine::JsonValue&> HasMembers(const std::string& json);

namespace Engine {
void PrintTo(const JsonValue& value, std::ostream* out);
}
