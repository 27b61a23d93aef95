// getIapInfo: the offers that are on sale now, from the game's own catalogue.
#include <algorithm>

#include "engine/base/Text.h"
#include "engine/data/Record.h"
#include "server/core/Data.h"
#include "server/core/Operation.h"
#include "server/players/Player.h"

namespace Server {

namespace {

using Engine::JsonValue;

// Picks from the catalogue the market and offer lists whose placements the game asks for. Lists go
// out unchanged except for the limited offers: their order and times follow from the clock, so no
// record of turns is needed, and the player's level decides whether they can be active.
constexpr const char* LimitedPlacement = "limited_offers";

// The limited offers take turns: the first one is on sale, and all of them end when its turn does.
JsonValue CurrentLimitedOffers(const JsonValue& offers, bool isUnlocked, Engine::DateTime utcNow) {
  // Points into offers, which stays unchanged because the rotation works on a copy.
  const std::int64_t* turnLength =
      offers.Size() ? offers.Items().front()["iapData"]["remainingTime"].AsWhole() : nullptr;
  if (!turnLength || *turnLength <= 0) return offers;
  const std::int64_t now = std::chrono::floor<std::chrono::seconds>(utcNow).time_since_epoch().count();
  JsonValue::List turned = offers.Items();
  // With three offers A, B, C, a length of 100 and now at 250, 250 / 100 = 2 turns have passed, so
  // the order is C, A, B and 50 seconds are left.
  std::rotate(turned.begin(), turned.begin() + now / *turnLength % static_cast<std::int64_t>(turned.size()),
              turned.end());
  for (JsonValue& offer : turned) {
    JsonValue* const product = offer.Find("iapData");
    if (!product) continue;
    // At the exact start of a turn the remainder is 0 and the whole length is left, so this never
    // gives 0.
    product->Set("remainingTime", *turnLength - now % *turnLength);
    if (!isUnlocked) product->Set("isActive", false);
  }
  return turned;
}

const Operation GetIapInfo("getIapInfo", [](Call& call) {
  // Must outlive placements, whose views point into it.
  const auto names = call.Argument<std::string>("placements");
  const std::vector<std::string_view> placements = Engine::Split(names, ',');
  const JsonValue& asset = DataFile("../store/Catalogue");
  const std::int64_t* unlockLevel = asset["limitedOffersUnlockLevel"].AsWhole();
  const int level = call.Records.Get<Player>(call.PlayerId).Level();

  JsonValue answer = JsonValue::EmptyObject();
  for (const char* kind : {"marketList", "offerList"}) {
    JsonValue lists = JsonValue::EmptyList();
    // Copied, because the items may be replaced and the asset is shared.
    for (JsonValue list : asset["catalogue"][kind].Items()) {
      const std::string* placement = list["placement"].AsText();
      if (!placement || std::find(placements.begin(), placements.end(), *placement) == placements.end()) continue;
      if (*placement == LimitedPlacement)
        list.Set("items", CurrentLimitedOffers(list["items"], !unlockLevel || level >= *unlockLevel, call.Now));
      lists.Append(std::move(list));
    }
    answer.Set(kind, std::move(lists));
  }
  return answer;
});

}  // namespace

}  // namespace Server
