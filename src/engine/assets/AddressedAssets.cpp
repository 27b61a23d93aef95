/*
 * Answers requests for assets and download sizes through a queue of delayed callbacks, which
 * Deliver empties in the loop's queue phase. Loaded assets are held in a map with a count per
 * address until they are released as often. Known download sizes are remembered apart from the
 * simulated conditions, so a caller sees what the last answer said.
 */
#include "engine/assets/AddressedAssets.h"

#include "engine/data/Record.h"
#include "engine/frame/Time.h"

namespace Engine {

void JsonOf<AssetReference>::Read(const JsonValue& from, AssetReference& into, JsonReader& reader) {
  JsonOf<std::string>::Read(from, into.Address, reader);
}

AddressedAssets::AddressedAssets(Loop& loop) : Service(loop) {
  loop.In(Phase::Queue).Add(this, &AddressedAssets::Deliver);
}

void AddressedAssets::Later(double delay, std::function<void()> deliver) {
  // Even without a delay the answer waits for the next frame, so a caller's callback doesn't run
  // inside its own request.
  _answers.push_back({Time::Frame() + 1, Time::UnscaledNow() + delay, std::move(deliver)});
}

void AddressedAssets::Deliver() {
  // Due answers are moved out before they are called, because a callback may request something and
  // so add to the list being searched.
  std::vector<std::function<void()>> due;
  std::erase_if(_answers, [&due](Answer& answer) {
    if (Time::Frame() < answer.Frame || Time::UnscaledNow() < answer.Due) return false;
    due.push_back(std::move(answer.Deliver));
    return true;
  });
  for (const auto& deliver : due) Guarded(deliver);
}

void AddressedAssets::Fetch(const std::string& address, std::function<void(bool reached)> done) {
  const bool isHere = !Outside.Sizes.contains(address);
  // Whether the asset is here is settled at the request, but whether the network is reachable only
  // when the answer is due.
  Later(isHere ? 0 : Outside.Delay, [this, address, isHere, done = std::move(done)] {
    const bool reached = isHere || Outside.IsReachable;
    // A download is cached, even if the asset is released immediately.
    if (reached && Outside.Sizes.erase(address) > 0) _knownSizes[address] = 0;
    done(reached);
  });
}

void AddressedAssets::Hold(const std::string& address, std::shared_ptr<void> asset) {
  Held& held = _held[address];
  held.Asset = std::move(asset);
  ++held.Count;
}

void AddressedAssets::Release(const AssetReference& reference) {
  auto& held = Current()._held;
  const auto found = held.find(reference.Address);
  // After two loads the first release leaves a count of 1 and returns; the second reaches 0 and
  // drops the asset. An unknown address is ignored.
  if (found == held.end() || --found->second.Count > 0) return;
  held.erase(found);
  Resources::ReleaseUnused();
}

std::optional<std::int64_t> AddressedAssets::DownloadSize(const AssetReference& reference) {
  AddressedAssets& assets = Current();
  assets.Later(assets.Outside.Delay, [&assets, address = reference.Address] {
    const auto size = assets.Outside.Sizes.find(address);
    if (size == assets.Outside.Sizes.end())
      assets._knownSizes[address] = 0;
    else if (assets.Outside.IsReachable)
      assets._knownSizes[address] = size->second;
  });
  // This is the result of earlier requests, as the one just queued answers later. An unreachable
  // network leaves the old value standing.
  const auto known = assets._knownSizes.find(reference.Address);
  return known == assets._knownSizes.end() ? std::nullopt : std::optional(known->second);
}

}  // namespace Engine
