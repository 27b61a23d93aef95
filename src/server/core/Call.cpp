#include "server/core/Call.h"

#include "engine/data/Bytes.h"
#include "engine/data/Hash.h"
#include "engine/data/Record.h"
#include "server/core/Identity.h"

namespace Server {

namespace {

// How many secrets a scripted run has made.
struct IdCounter {
  static constexpr auto Table = "id_counter";
  std::int64_t Count = 0;
  BOOST_DESCRIBE_CLASS(IdCounter, (), (Count), (), ())
};

// When a player has last done something that is limited, by player and action.
struct RecentActions {
  static constexpr auto Table = "recent_actions";
  std::vector<Engine::DateTime> Times;
  BOOST_DESCRIBE_CLASS(RecentActions, (), (Times), (), ())
};

// Finds the quotation mark that ends a text. Texts can be long, so it does not look at each character.
std::size_t EndOfText(std::string_view json, std::size_t begin) {
  for (std::size_t end = json.find('"', begin); end != json.npos; end = json.find('"', end + 1)) {
    std::size_t last = end;
    while (last > begin && json[last - 1] == '\\') --last;
    if ((end - last) % 2 == 0) return end;
  }
  return json.size();
}

}  // namespace

// A count alone would come again after a backup was restored. Only a scripted run repeats its secrets, and with them
// its ids, so that it always meets the same world.
std::string Call::NewSecret() {
  if (!Engine::Time::IsStepped()) return Engine::ToBase64(Engine::RandomBytes(32));
  auto counter = Records.Get<IdCounter>("");
  ++counter.Count;
  Records.Put("", counter);
  return Engine::ToBase64(Engine::Sha256(Engine::Format("{} {}", IdentityOf(Records).Seed, counter.Count)));
}

std::string IdOf(std::string_view secret) {
  std::string id = Engine::ToHex(Engine::Sha256(Engine::Format("knotwell id {}", secret))).substr(0, 32);
  id[12] = '4';  // a UUID of version 4, as the analytics require
  id[16] = "89ab"[id[16] % 4];
  for (const int place : {8, 13, 18, 23}) id.insert(place, 1, '-');
  return id;
}

Engine::RandomSource Call::RandomFor(std::string_view subject) {
  std::uint64_t seed = static_cast<std::uint64_t>(IdentityOf(Records).Seed);
  for (const char c : subject) seed = (seed ^ static_cast<unsigned char>(c)) * 0x100000001b3u;
  return Engine::RandomSource(seed);
}

void CheckValueCount(std::string_view json) {
  constexpr int most = 10'000;
  int count = 0;
  for (std::size_t i = 0; i < json.size(); ++i)
    if (json[i] == '"')
      i = EndOfText(json, i + 1);
    else if ((json[i] == ',' || json[i] == '[' || json[i] == '{') && ++count > most)
      throw Refusal("The request has too many values", "TooLarge");
}

void Call::LimitRate(const std::string& what, std::size_t most, std::chrono::seconds time) {
  const std::string key = PlayerId + '/' + what;
  auto recent = Records.Get<RecentActions>(key);
  // The clock may have been ahead.
  std::erase_if(recent.Times, [&](Engine::DateTime then) { return then <= Now - time || then > Now; });
  if (recent.Times.size() >= most) throw Refusal("Too many requests: " + what, "TooManyRequests");
  recent.Times.push_back(Now);
  Records.Put(key, recent);
}

}  // namespace Server
