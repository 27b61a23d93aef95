#include "server/core/Identity.h"

#include "engine/data/Bytes.h"
#include "engine/data/Cipher.h"
#include "engine/data/Record.h"
#include "server/core/Store.h"

namespace Server {

Identity IdentityOf(Store& records) {
  if (auto known = records.Find<Identity>("")) {
    // The clock may have been ahead at the first start. Of today's date, because the simulated players depend on it.
    if (const Engine::DateTime now = Engine::Time::Utc(); known->CreatedAt > now)
      known->CreatedAt = std::chrono::floor<std::chrono::days>(now);
    return *known;
  }
  Identity made;
  made.CreatedAt = Engine::Time::Utc();
  // Under a script or test the same world comes about each time.
  if (!Engine::Time::IsStepped())
    for (const char byte : Engine::RandomBytes(7)) made.Seed = made.Seed << 8 | static_cast<unsigned char>(byte);
  made.TokenKey = Engine::ToBase64(Engine::RandomBytes(Engine::SealKeySize));
  records.Put("", made);
  return made;
}

}  // namespace Server
