#pragma once
#include <memory>

#include "engine/frame/Loop.h"
#include "store/purchases/StoreTypes.h"

// The asset "store/Catalogue".
struct LocalCatalogueAsset {
  int limitedOffersUnlockLevel = 0;
  Iap::IAPInfo catalogue;
  BOOST_DESCRIBE_CLASS(LocalCatalogueAsset, (), (limitedOffersUnlockLevel, catalogue), (), ())
};

// Gives the SDK the catalogue that ships with the game, as long as no usable remote one has arrived. It also schedules
// the limited-time offers, which is otherwise the backend's job: they take turns, each for its `remainingTime`.
class LocalCatalogue : public Engine::Service {
 public:
  explicit LocalCatalogue(Engine::Loop& loop);

  void RefreshLimitedOffers();  // unless the backend sells others

 private:
  void PublishIfNeeded();
  Iap::IAPInfo CurrentCatalogue() const;

  std::shared_ptr<const LocalCatalogueAsset> _asset;  // null while another catalogue is in use
};
