#pragma once
#include <vector>

#include "foundation/Names.h"
#include "sdk/core/iap/IAPManager.h"
#include "store/purchases/StoreTypes.h"

// Fetches, in batches, the store information of products that the platform store did not list when it started.
class AdditionalProductFetcher : public Tracked {
 public:
  enum class State { None, Waiting, Fetching, Done };

  explicit AdditionalProductFetcher(Component& routineRunner);

  void AddProduct(const Iap::IAPProductDefinition& definition) { AddProducts({definition}); }
  void AddProducts(const std::vector<Iap::IAPProductDefinition>& definitions);
  void FetchProducts(float delay);  // does nothing while a batch is under way

  Event<> OnFetchComplete;

 private:
  Engine::Task<> Fetch(float delay);
  void OnFetched();
  void OnFetchFailed(Iap::AdditionalProductsFetchingFailureReason reason);

  std::vector<Iap::IAPProductDefinition> _products, _fetchingProducts;
  Ref<Component> _routineRunner;
  State _state = State::None;
};
