#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Describe.h"
#include "engine/frame/Time.h"

namespace Server {

class Store;

// What a server makes up at its first start.
struct Identity {
  static constexpr auto Table = "identity";
  std::int64_t Seed = 0;  // of everything that is simulated
  Engine::DateTime CreatedAt;
  std::string TokenKey;  // seals the tokens of signed-in players, in Base64
  BOOST_DESCRIBE_CLASS(Identity, (), (Seed, CreatedAt, TokenKey), (), ())
};

Identity IdentityOf(Store& records);

}  // namespace Server
