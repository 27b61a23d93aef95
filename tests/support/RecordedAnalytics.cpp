/*
 * Stands in for the analytics platform and keeps each event as JSON, so that tests can ask what
 * was sent. SendEvent wraps a record in its envelope and hands it to every living recorder through
 * a list shared by the program. Recorders enter that list when they are constructed, and their
 * balances at that moment are the base for EconomyAddsUp. The matcher and the printer at the end
 * make such events usable in gtest expectations.
 */
#include "support/RecordedAnalytics.h"

#include <gmock/gmock.h>

#include "meta/rewards/PlayerHealthSaveData.h"
#include "player/GlobalSaveData.h"
#include "player/SuperPowerSaveData.h"
#include "sdk/core/analytics/records/GlobalData.h"
#include "sdk/core/analytics/tallymetric/TallymetricRecordPlatform.h"

namespace {

// A recorder does not remove itself. Its reference becomes empty when it is destroyed, and the
// next event clears it out.
std::vector<Engine::Ref<RecordedAnalytics>> analyticsRecorders;

class RecordingTallymetricPlatform : public TallymetricRecordPlatform {
 public:
  // Reports success at once, so nothing has to wait for a real service.
  void Initialize(const UnifiedConsentStatus&) override { InitializeFinished(); }
  void DataSharableChanged(const UnifiedConsentStatus&) override {}
  void SetLogLevel(SDKLog::Level) override {}
  void SetUsername(Text) override {}
  void AddOrUpdateAbTestData(const TallymetricData::ABTestData&) override {}

  void SendEvent(const TallymetricData::IAnalyticData& record) override {
    std::erase_if(analyticsRecorders, [](const auto& recorder) { return !recorder; });
    const std::string id = "00000000-0000-4000-8000-000000000000";
    // The global data is the same for each event, so it does not depend on the machine that runs
    // the test.
    const TallymetricData::GlobalData container(id, 1, id, "Test", "test", MarketName::Unknown, false, "linux", "en",
                                                id, "", 1, TallymetricData::GameType::Casual, "", 0,
                                                TallymetricData::GlobalData::AbTests());
    const auto envelope = GenerateEvent(container, record);
    // An event without an envelope reaches no recorder.
    if (!envelope) return;
    // The envelope is stored before the listeners hear of it, so they already find it in
    // Envelopes. A listener must not create another recorder, as that would grow the vector during
    // this loop.
    for (const auto& recorder : analyticsRecorders) {
      recorder->Envelopes.push_back(*envelope);
      recorder->OnEvent.Raise(*envelope);
    }
  }
};

// By the "item_id" of their events. A balance of -1 has not been granted yet and counts as 0.
std::map<std::string, std::int64_t> PlayerBalances() {
  using Game::Enum::SuperPowerType;
  return {{"gold", std::max(GlobalSaveData::_playerGold, 0)},
          {"star", std::max(GlobalSaveData::_playerStar, 0)},
          {"health", std::max(PlayerHealthSaveData::_playerHealth, 0)},
          {"rocket_booster", GlobalSaveData::RocketBooster.boosterCount},
          {"bomb_booster", GlobalSaveData::BombBooster.boosterCount},
          {"color_blaster_booster", GlobalSaveData::ColorBlasterBooster.boosterCount},
          {"tile_breaker", SuperPowerSaveData::GetSuperPowerCount(SuperPowerType::TileBreaker)},
          {"row_breaker", SuperPowerSaveData::GetSuperPowerCount(SuperPowerType::RowBreaker)},
          {"column_breaker", SuperPowerSaveData::GetSuperPowerCount(SuperPowerType::ColumnBreaker)}};
}

MATCHER_P(HasJsonMembers, expected, "has the members " + ToText(expected)) {
  // Goes on after a mismatch, so the message names all members that differ. Members that were not
  // expected are ignored.
  bool hasAll = true;
  for (const Engine::JsonMember& member : expected.Object()) {
    if (member.Value.IsNull() ? !arg.Find(member.Name) : arg[member.Name] == member.Value) continue;
    *result_listener << "\n" << member.Name << " is " << ToText(arg[member.Name]);
    hasAll = false;
  }
  return hasAll;
}

}  // namespace

RecordedAnalytics::RecordedAnalytics() : _startBalances(PlayerBalances()) { analyticsRecorders.push_back(this); }

void RecordedAnalytics::InstallPlatform() {
  Engine::RegisterKind<TallymetricPlatformBase, RecordingTallymetricPlatform>("Tallymetric");
}

// Both parts belong together: old events with new starting balances would not add up.
void RecordedAnalytics::Clear() {
  Envelopes.clear();
  _startBalances = PlayerBalances();
}

std::vector<Engine::JsonValue> RecordedAnalytics::Named(const std::string& eventName) const {
  std::vector<Engine::JsonValue> events;
  for (const Engine::JsonValue& envelope : Envelopes)
    if (envelope["event_name"] == eventName) events.push_back(envelope["event_data"]);
  return events;
}

std::vector<std::string> RecordedAnalytics::Names() const {
  std::vector<std::string> names;
  // Relies on every envelope having a text as its event name.
  for (const Engine::JsonValue& envelope : Envelopes) names.push_back(*envelope["event_name"].AsText());
  return names;
}

std::vector<std::string> RecordedAnalytics::Clicks() const {
  std::vector<std::string> clicks;
  for (const Engine::JsonValue& click : Named("click"))
    clicks.push_back(*click["screen_name"].AsText() + "/" + *click["button_name"].AsText());
  return clicks;
}

// Sums the amounts for each item and compares them with the change of its balance. If gold goes
// from 1000 to 400, events of -900 and +300 fit, as both sides give -600. Items that
// PlayerBalances does not list are only checked for their sign.
testing::AssertionResult RecordedAnalytics::EconomyAddsUp() const {
  std::string problems;
  std::map<std::string, std::int64_t> sums;
  for (const Engine::JsonValue& diff : Named("diff")) {
    const std::int64_t amount = *diff["item_amount"].AsWhole();
    sums[*diff["item_id"].AsText()] += amount;
    // Any type other than "source" is treated as a sink. An amount of 0 passes in both cases.
    if (diff["diff_type"] == "source" ? amount < 0 : amount > 0) problems += "\nwrong sign: " + ToText(diff);
  }
  for (const auto& [item, balance] : PlayerBalances()) {
    const std::int64_t start = _startBalances.at(item);
    // An item without events has the sum 0, so a balance that changed silently is reported here.
    if (sums[item] == balance - start) continue;
    problems +=
        Engine::Format("\n{} went from {} to {}, but its events add up to {}", item, start, balance, sums[item]);
    // Follows the chain of events to show where it breaks. From 100, an event of +50 leads to 150;
    // if the next one starts at 170, that is reported and the chain goes on from 170, so one gap
    // is not repeated for later events.
    std::int64_t expected = start;
    for (const Engine::JsonValue& diff : Named("diff")) {
      if (diff["item_id"] != item) continue;
      const std::int64_t before = *diff["last_value"].AsWhole();
      if (before != expected)
        problems += Engine::Format("\n  {} in place of {} before ", before, expected) + ToText(diff);
      expected = before + *diff["item_amount"].AsWhole();
    }
  }
  return problems.empty() ? testing::AssertionSuccess() : testing::AssertionFailure() << problems;
}

Engine::JsonValue ParsedJson(const std::string& text) {
  Engine::JsonValue value;
  if (std::string error; !ParseJson(text, value, error)) throw Engine::JsonError(error);
  return value;
}

// The text is parsed when the matcher is made, so malformed JSON throws there and not during
// matching.
testing::Matcher<const Engine::JsonValue&> HasMembers(const std::string& json) {
  return HasJsonMembers(ParsedJson(json));
}

// It has to be in the namespace of JsonValue, where gtest finds it by argument-dependent lookup.
void Engine::PrintTo(const JsonValue& value, std::ostream* out) { *out << ToText(value); }
