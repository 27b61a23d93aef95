// journeyPassAction: the season pass of this month. The themes take turns.
#include "server/season_pass/SeasonPass.h"

#include <algorithm>

#include "engine/data/Record.h"
#include "server/core/Data.h"
#include "server/core/Operation.h"
#include "server/players/Player.h"
#include "server/teams/TeamChat.h"

namespace Server {

namespace {

using Engine::JsonValue;

// Tells the game about the season that runs now, and notes who has bought its premium. A purchase
// arrives through the observer, which stores the number of the current run with the player and
// posts a gift in the team's chat; getteamgift then lets a member claim it. The info operation and
// HasPremium look for the current run number in that record, so a premium counts for one run and
// ends without being removed.
constexpr const char* SeasonEvent = "season_pass";
constexpr int NoSeason = 1082;
constexpr int NoGift = 1001;
constexpr const char* PremiumKey = "journeyPass";  // by which the game syncs each purchase of the premium

// What all seasons have in common. Only the game knows the details.
struct Season {
  // Of these, the server itself reads teamGiftReward, as the present, and logoFrameID in
  // premiumRewards; the rest passes through to the game.
  JsonValue iapKey, bonusBank, teamGiftReward, premiumRewards, journeyPass;
  BOOST_DESCRIBE_CLASS(Season, (), (iapKey, bonusBank, teamGiftReward, premiumRewards, journeyPass), (), ())
  static constexpr Engine::Note Notes[] = {{"iapKey", Engine::Required},
                                           {"bonusBank", Engine::Required},
                                           {"teamGiftReward", Engine::Required},
                                           {"premiumRewards", Engine::Required},
                                           {"journeyPass", Engine::Required, NotEmpty}};
};

struct SeasonData {
  Schedule schedule;
  int minLevel = 0;
  // Picked by run number modulo the count, so a longer or shorter list changes the theme of the
  // running season too: run 7 shows index 1 of three themes, but index 3 of four.
  std::vector<std::string> themes;
  Season season;
  BOOST_DESCRIBE_CLASS(SeasonData, (), (schedule, minLevel, themes, season), (), ())
  static constexpr Engine::Note Notes[] = {{"schedule", Engine::Required},
                                           {"minLevel", Engine::Required},
                                           {"themes", Engine::Required, NotEmpty},
                                           {"season", Engine::Required}};
};
const Data<SeasonData> Seasons(SeasonEvent);

struct SeasonAnswer : Status {
  JsonValue journeyPass;
  int remainingTime = 0;
  std::string userStatus = "joined";
  BOOST_DESCRIBE_CLASS(SeasonAnswer, (Status), (journeyPass, remainingTime, userStatus), (), ())
};

// The seasons for which a player has bought the premium.
struct PremiumPurchases {
  static constexpr auto Table = "premium_purchases";
  // Run numbers, each at most once, because the observer looks before it adds.
  std::vector<int> Runs;
  BOOST_DESCRIBE_CLASS(PremiumPurchases, (), (Runs), (), ())
};

// A player who comes from another server has not told the level yet, and keeps the season.
bool IsUnlocked(Call& call) {
  const auto player = call.Records.Get<Player>(call.PlayerId);
  return !player.KnownLevel || player.Level() >= Seasons->minLevel;
}

const Operation GetSeason("journeyPassAction", "info", [](Call& call) {
  const EventRun run = call.Event(SeasonEvent);
  SeasonAnswer answer;
  if (!run.IsRunning() || !IsUnlocked(call)) {
    answer.statusCode = NoSeason;
    return answer;
  }
  answer.remainingTime = run.SecondsLeft();
  if (HasPremium(call, call.PlayerId)) answer.userStatus = "premium";
  // ToJson makes a value of its own, so the id and theme set below stay out of the shared season
  // data.
  answer.journeyPass = Engine::ToJson(Seasons->season);
  answer.journeyPass.Set("id", Engine::Format("season-{0}", run.Number));
  answer.journeyPass.Set("metaID", Seasons->themes[static_cast<std::size_t>(run.Number) % Seasons->themes.size()]);
  SetTimes(answer.journeyPass, run, call.Now);
  return answer;
});

// Whoever buys the premium gives a present to the team.
const BalanceObserver PremiumBought(PremiumKey, [](Call& call) {
  auto purchases = call.Records.Get<PremiumPurchases>(call.PlayerId);
  const int run = call.Event(SeasonEvent).Number;
  if (std::ranges::find(purchases.Runs, run) != purchases.Runs.end()) return;  // a season has one premium
  purchases.Runs.push_back(run);
  // Stored before the gift is posted, and whether or not there is a team, so that a player without
  // one still has the premium.
  call.Records.Put(call.PlayerId, purchases);
  const std::string teamId = Teams(call).TeamOf(call.PlayerId);
  if (Teams(call).Find(teamId)) TeamChat(call).PostGift(teamId, call.PlayerId, PremiumGift(), Teams(call).Now());
});

struct GiftRequest {
  std::string teamID, msgID;
  BOOST_DESCRIBE_CLASS(GiftRequest, (), (teamID, msgID), (), ())
};

const Operation GetTeamGift("journeyPassAction", "getteamgift", [](Call& call) {
  const auto request = call.JsonArgument<GiftRequest>("request");
  // An empty teamID never counts as membership, even if TeamOf gives an empty text for a player
  // without a team. Only a member gets as far as ClaimGift, since || stops at the first true side.
  const bool isMember = !request.teamID.empty() && Teams(call).TeamOf(call.PlayerId) == request.teamID;
  if (!isMember || !TeamChat(call).ClaimGift(request.teamID, request.msgID, call.PlayerId))
    return Status{NoGift, "This gift is not for the player", false};
  return Status();
});

}  // namespace

bool HasPremium(Call& call, const std::string& playerId) {
  const auto purchases = call.Records.Get<PremiumPurchases>(playerId);
  return std::ranges::find(purchases.Runs, call.Event(SeasonEvent).Number) != purchases.Runs.end();
}

std::string PremiumLook() {
  // A null from AsText, for a season that names no such text, becomes an empty look.
  const std::string* look = Seasons->season.premiumRewards["logoFrameID"].AsText();
  return look ? *look : "";
}

// A reference into the loaded data, not a copy.
const JsonValue& PremiumGift() { return Seasons->season.teamGiftReward; }

}  // namespace Server
