#pragma once
#include <map>
#include <memory>
#include <string>

#include "engine/assets/AddressedAssets.h"
#include "foundation/Names.h"

// Loads assets by their address. Each is loaded once and cached until it is unloaded.
class AssetAddressManager : public Engine::Service {
 public:
  using AssetReference = Engine::AssetReference;
  using Service::Service;

  static void Initialize() { Engine::AddressedAssets::Current(); }

  // A cached asset is passed to the callback before this returns.
  template <class T>
  static void LoadAsset(const AssetReference& reference, Action<bool, std::shared_ptr<T>> completion) {
    AssetAddressManager& self = Engine::Loop::Of<AssetAddressManager>();
    if (const auto kept = self._records.find(reference.Address); kept != self._records.end()) {
      const std::shared_ptr<T> record = kept->second.As<T>();
      return completion(record != nullptr, record);
    }
    Engine::AddressedAssets::Load<T>(
        reference, {&self, [&self, reference, completion](bool isSuccess, const std::shared_ptr<T>& record) {
                      if (isSuccess && !self._records.emplace(reference.Address, Kept{record, &typeid(T)}).second)
                        Engine::AddressedAssets::Release(reference);  // another request has cached it meanwhile
                      completion(isSuccess, record);
                    }});
  }

  // The callback receives null when the asset cannot be loaded.
  template <class T>
  static void LoadAssetWaitForCompletion(const AssetReference& reference, Action<std::shared_ptr<T>> callback) {
    try {
      LoadAsset<T>(reference,
                   {&Engine::Loop::Of<AssetAddressManager>(), [callback](bool, const std::shared_ptr<T>& record) {
                      Engine::Guarded([&] { callback(record); });
                    }});
    } catch (const std::exception&) {
      Log::Error("Failed to Load Meta Scene !");
    }
  }

  static void UnLoadAsset(const AssetReference& reference) {
    if (Engine::Loop::Of<AssetAddressManager>()._records.erase(reference.Address))
      Engine::AddressedAssets::Release(reference);
  }

  // The size in bytes; empty while it is unknown.
  static std::optional<std::int64_t> GetDownloadSize(const AssetReference& reference) {
    return Engine::AddressedAssets::DownloadSize(reference);
  }

 private:
  struct Kept {
    std::shared_ptr<void> Record;
    const std::type_info* Type;

    template <class T>
    std::shared_ptr<T> As() const {
      return *Type == typeid(T) ? std::static_pointer_cast<T>(Record) : nullptr;
    }
  };
  std::map<std::string, Kept> _records;
};
