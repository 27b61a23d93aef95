// The board of the people whom the player knows from the social network.
#include <algorithm>
#include <tuple>

#include "engine/data/Record.h"
#include "server/accounts/SocialAccount.h"
#include "server/core/Data.h"
#include "server/core/Operation.h"
#include "server/leaderboards/Rows.h"
#include "server/players/Player.h"

namespace Server {

namespace {

constexpr int MostAccounts = 20;  // of one person that are looked at

// Somebody in the social network that the game brings along.
struct Person {
  std::string id, name;
  BOOST_DESCRIBE_CLASS(Person, (), (id, name), (), ())
};

// Reads the list at the first call and keeps it as long as the process runs, so the reference
// stays valid. KnownPeople and FriendsOf give their results in the order of this list.
const std::vector<Person>& People() {
  static const auto people = ReadData<std::vector<Person>>("../social/People");
  return people;
}

struct FriendsAnswer {
  std::vector<FriendRow> friendList;
  BOOST_DESCRIBE_CLASS(FriendsAnswer, (), (friendList), (), ())
};

const Operation FriendsBoard("leaderboardAction", "friendFBFriendListLeaderboard", [](Call& call) {
  FriendsAnswer answer{FriendsOf(call)};
  answer.friendList.push_back(AsFriend(DescribePlayer(call, call.PlayerId)));
  std::sort(answer.friendList.begin(), answer.friendList.end(), [](const FriendRow& a, const FriendRow& b) {
    // The negated numbers put high levels first, then high league scores, while names rise: -30 <
    // -20, so level 30 stands before level 20.
    return std::tuple(-a.level, -a.eS, a.username) < std::tuple(-b.level, -b.eS, b.username);
  });
  return answer;
});

// Everybody plays: a person whom no player has chosen progresses like one of the simulated players.
PlayerRow FindGameOf(Call& call, const std::string& person) {
  // A person's accounts follow each other behind this key, so the walk can end at the first key
  // that begins differently.
  std::string last = person + '_';
  for (int i = 0; i < MostAccounts; ++i) {
    const auto account = call.Records.Next<SocialAccount>(last);
    if (!account || !account->first.starts_with(person + '_')) break;
    last = account->first;
    const std::string& player = account->second.PlayerId;
    // The beginning alone can fit somebody else: 7_b_x starts with 7_ but belongs to the person
    // 7_b. `last` has already moved on, so a skipped account does not come up again.
    if (player == call.PlayerId || PersonOf(last) != person) continue;
    // The account record is not enough: the player's own record must still name this person.
    const bool isStillThisPerson = PersonOf(call.Records.Get<Player>(player).SocialId) == person;
    if (isStillThisPerson) return DescribePlayer(call, player);
  }
  const auto population = Population::Of(call);
  const auto& players = population->Players;
  Engine::RandomSource random = call.RandomFor("friend " + person);
  const SimulatedPlayer* chosen = nullptr;
  // Stops at the first player who has joined. After 20 draws the last one is taken even if he has
  // not, so `chosen` is not null below.
  for (int tries = 0; tries < 20 && (!chosen || !chosen->HasJoined(call.Now)); ++tries)
    chosen = &players[static_cast<std::size_t>(random.Range(0, static_cast<int>(players.size())))];
  return DescribePlayer(call, chosen->Id);
}

}  // namespace

// An id that is given twice does not add a person twice, because the loop goes over the people and
// not over the ids.
std::vector<std::string> KnownPeople(const std::vector<std::string>& ids) {
  std::vector<std::string> known;
  for (const Person& person : People())
    if (std::ranges::find(ids, person.id) != ids.end()) known.push_back(person.id);
  return known;
}

std::vector<FriendRow> FriendsOf(Call& call) {
  const std::vector<std::string> ids = call.Records.Get<Player>(call.PlayerId).FriendIds;
  std::vector<FriendRow> rows;
  for (const Person& person : People()) {
    if (std::find(ids.begin(), ids.end(), person.id) == ids.end()) continue;
    FriendRow row = AsFriend(FindGameOf(call, person.id));
    // The board shows the name from the social network instead of the one in the game. The userID
    // stays that of the player, by which the weekly board looks up his score.
    row.username = person.name;
    row.fbID = person.id;
    rows.push_back(std::move(row));
  }
  return rows;
}

}  // namespace Server
