#include "server/core/Call.h"

#include "engine/data/Bytes.h"
#include "engine/data/Hash.h"
#include "engine/data/Record.h"
#include "server/core/Identity.h"

namespace Server {

namespace {

// How many ids have been given out.
struct IdCounter {
  static constexpr auto Table = "id_counter";
  std::int64_t Count = 0;
  BOOST_DESCRIBE_CLASS(IdCounter, (), (Count), (), ())
};

}  // namespace

// Ids repeat with the seed, so that a scripted run always meets the same world.
std::string Call::NewId() {
  auto counter = Records.Get<IdCounter>("");
  ++counter.Count;
  Records.Put("", counter);
  std::string id =
      Engine::ToHex(Engine::Sha256(Engine::Format("{} {}", IdentityOf(Records).Seed, counter.Count))).substr(0, 32);
  for (const int place : {8, 13, 18, 23}) id.insert(place, 1, '-');
  return id;
}

Engine::RandomSource Call::RandomFor(std::string_view subject) {
  std::uint64_t seed = static_cast<std::uint64_t>(IdentityOf(Records).Seed);
  for (const char c : subject) seed = (seed ^ static_cast<unsigned char>(c)) * 0x100000001b3u;
  return Engine::RandomSource(seed);
}

}  // namespace Server
