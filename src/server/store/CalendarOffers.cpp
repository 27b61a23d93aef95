// multiBundleOfferAction and chainRewardAction: the offers that the calendar starts and ends. Several take turns.
#include "engine/data/Record.h"
#include "server/core/Data.h"
#include "server/core/Operation.h"
#include "server/players/Player.h"

namespace Server {

namespace {

using Engine::JsonValue;

constexpr int NoOffer = 1;

struct CalendarOfferAnswer : Status {
  int remainingTime = 0;
  BOOST_DESCRIBE_CLASS(CalendarOfferAnswer, (Status), (remainingTime), (), ())
};

// The answer names the offer by `member`. It is one of the list `offers` in the event's data file.
JsonValue AnswerOffer(Call& call, const std::string& event, const char* offers, const char* member) {
  const EventRun run = call.Event(event);
  const JsonValue::List& turns = DataFile(event)[offers].Items();
  CalendarOfferAnswer status;
  if (!run.IsRunning() || turns.empty()) {
    status.statusCode = NoOffer;
    return Engine::ToJson(status);
  }
  status.remainingTime = run.SecondsLeft();
  JsonValue offer = turns[static_cast<std::size_t>(run.Number) % turns.size()];
  offer.Set("id", Engine::Format("{0}-{1}", event, run.Number));
  SetTimes(offer, run, call.Now);
  JsonValue answer = Engine::ToJson(status);
  answer.Set(member, std::move(offer));
  return answer;
}

const Operation GetBundleOffer("multiBundleOfferAction", "info", [](Call& call) {
  return AnswerOffer(call, "bundle_offers", "offers", "multiBundleOffer");
});

const Operation GetChainRewards("chainRewardAction", "info", [](Call& call) {
  const JsonValue& minLevel = DataFile("chain_rewards")["minLevel"];
  const std::int64_t* unlockLevel = minLevel.AsWhole();
  const bool isUnlocked = !unlockLevel || call.Records.Get<Player>(call.PlayerId).Level() >= *unlockLevel;
  CalendarOfferAnswer locked;
  locked.statusCode = NoOffer;
  JsonValue answer = isUnlocked ? AnswerOffer(call, "chain_rewards", "chains", "chainReward") : Engine::ToJson(locked);
  answer.Set("eventMinLevel", minLevel);
  return answer;
});

}  // namespace

}  // namespace Server
