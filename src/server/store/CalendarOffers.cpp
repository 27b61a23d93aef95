// multiBundleOfferAction and chainRewardAction: the offers that the calendar starts and ends. Several take turns.
#include "engine/data/Record.h"
#include "server/core/Data.h"
#include "server/core/Operation.h"
#include "server/players/Player.h"

namespace Server {

namespace {

using Engine::JsonValue;

// Answers which bundle offer and which reward chain are on now. Both operations pass their own
// list, level and event name to AnswerOffer, which asks the calendar for the current run and picks
// the entry for its number. No record is written: the turn follows from the run number alone.
constexpr int NoOffer = 1;

// The offers in turn. `minLevel` keeps players from buying what they cannot use yet.
struct BundleData {
  Schedule schedule;
  int minLevel = 0;
  JsonValue::List offers;
  BOOST_DESCRIBE_CLASS(BundleData, (), (schedule, minLevel, offers), (), ())
  static constexpr Engine::Note Notes[] = {
      {"schedule", Engine::Required}, {"minLevel", Engine::Required}, {"offers", Engine::Required, NotEmpty}};
};
struct ChainData {
  Schedule schedule;
  int minLevel = 0;
  JsonValue::List chains;
  BOOST_DESCRIBE_CLASS(ChainData, (), (schedule, minLevel, chains), (), ())
  static constexpr Engine::Note Notes[] = {
      {"schedule", Engine::Required}, {"minLevel", Engine::Required}, {"chains", Engine::Required, NotEmpty}};
};
const Data<BundleData> Bundles("bundle_offers");
const Data<ChainData> Chains("chain_rewards");

struct CalendarOfferAnswer : Status {
  int remainingTime = 0;
  BOOST_DESCRIBE_CLASS(CalendarOfferAnswer, (Status), (remainingTime), (), ())
};

// The answer names the offer by `member`.
JsonValue AnswerOffer(Call& call, const std::string& event, const JsonValue::List& turns, int minLevel,
                      const char* member) {
  const EventRun run = call.Event(event);
  CalendarOfferAnswer status;
  // A refusal has no member for the offer at all, just the status with no time left.
  if (!run.IsRunning() || call.Records.Get<Player>(call.PlayerId).Level() < minLevel) {
    status.statusCode = NoOffer;
    return Engine::ToJson(status);
  }
  status.remainingTime = run.SecondsLeft();
  // A copy, since the id and times are set in it and the list is shared between calls. With three
  // offers, run 7 takes index 1; NotEmpty keeps the divisor from being zero.
  JsonValue offer = turns[static_cast<std::size_t>(run.Number) % turns.size()];
  offer.Set("id", Engine::Format("{0}-{1}", event, run.Number));
  SetTimes(offer, run, call.Now);
  // Converted after remainingTime is set, since a later change to status would not reach the JSON.
  JsonValue answer = Engine::ToJson(status);
  answer.Set(member, std::move(offer));
  return answer;
}

const Operation GetBundleOffer("multiBundleOfferAction", "info", [](Call& call) {
  return AnswerOffer(call, "bundle_offers", Bundles->offers, Bundles->minLevel, "multiBundleOffer");
});

const Operation GetChainRewards("chainRewardAction", "info", [](Call& call) {
  JsonValue answer = AnswerOffer(call, "chain_rewards", Chains->chains, Chains->minLevel, "chainReward");
  // Set on a refusal as well, so the level is there even when the chain is not.
  answer.Set("eventMinLevel", Chains->minLevel);
  return answer;
});

}  // namespace

}  // namespace Server
