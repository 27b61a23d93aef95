#pragma once
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/assets/Resources.h"
#include "engine/data/JsonOf.h"

namespace Engine {

// The address of an asset that may have to be downloaded instead of being shipped with the game.
struct AssetReference {
  std::string Address;
  explicit operator bool() const { return !Address.empty(); }
  bool operator==(const AssetReference&) const = default;
};
template <>
struct JsonOf<AssetReference> {
  static void Read(const JsonValue& from, AssetReference& into, JsonReader& reader);
  static JsonValue Write(const AssetReference& value, JsonWriter&) { return value.Address; }
};

// Loads assets by address. All of them are in assets/addressed and arrive in the next frame, unless a test simulates
// downloads through `Outside`.
class AddressedAssets : public Service {
 public:
  explicit AddressedAssets(Loop& loop);
  static AddressedAssets& Current() { return Loop::Of<AddressedAssets>(); }

  // The asset is reference counted: it stays in memory until it has been released as often as it was loaded.
  template <class T>
  static void Load(const AssetReference& reference, Action<bool, std::shared_ptr<T>> done) {
    Current().Fetch(reference.Address, [address = reference.Address, done = std::move(done)](bool reached) {
      std::shared_ptr<T> asset = reached ? Resources::Load<T>(PathOf(address)) : nullptr;
      if (asset) Current().Hold(address, asset);
      done(asset != nullptr, asset);
    });
  }
  static void Release(const AssetReference& reference);

  // Returns the last known number of bytes left to download, or nullopt if it is not known yet, and requests it again.
  static std::optional<std::int64_t> DownloadSize(const AssetReference& reference);

  // Simulated network conditions, set by tests.
  struct Conditions {
    double Delay = 0;  // in unscaled seconds
    bool IsReachable = true;
    std::map<std::string, std::int64_t> Sizes;  // sizes of the assets that are not downloaded yet
  };
  Conditions Outside;

 private:
  struct Answer {
    std::int64_t Frame;
    double Due;
    std::function<void()> Deliver;
  };
  struct Held {
    std::shared_ptr<void> Asset;
    int Count = 0;
  };

  static std::string PathOf(const std::string& address) { return "addressed/" + address; }
  void Fetch(const std::string& address, std::function<void(bool reached)> done);
  void Later(double delay, std::function<void()> deliver);
  void Hold(const std::string& address, std::shared_ptr<void> asset);
  void Deliver();

  std::vector<Answer> _answers;
  std::map<std::string, Held> _held;
  std::map<std::string, std::int64_t> _knownSizes;
};

}  // namespace Engine
