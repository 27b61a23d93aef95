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

// The answer names the offer by `member`. It is one of the list `offers` in the event's data file, whose `minLevel`
// keeps players from buying what they cannot use yet.
JsonValue AnswerOffer(Call& call, const std::string& event, const char* offers, const char* member) {
  const EventRun run = call.Event(event);
  const JsonValue& data = DataFile(event);
  const JsonValue::List& turns = data[offers].Items();
  const std::int64_t* minLevel = data["minLevel"].AsWhole();
  const bool isUnlocked = !minLevel || call.Records.Get<Player>(call.PlayerId).Level() >= *minLevel;
  CalendarOfferAnswer status;
  if (!run.IsRunning() || turns.empty() || !isUnlocked) {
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
  JsonValue answer = AnswerOffer(call, "chain_rewards", "chains", "chainReward");
  answer.Set("eventMinLevel", DataFile("chain_rewards")["minLevel"]);
  return answer;
});

}  // namespace

}  // namespace Server
