/*
 * Collects product definitions in a queue and asks the SDK for them in batches, one at a time. A
 * routine waits until the SDK is initialized and the network is reachable, then moves the queue
 * into a batch. The SDK's answer ends the batch, raises OnFetchComplete or puts the products back,
 * and starts another round if needed.
 */
#include "store/purchases/AdditionalProductFetcher.h"

#include <algorithm>

#include "engine/device/DeviceState.h"
#include "engine/objects/Component.h"
#include "sdk/core/MarketingSDK.h"

AdditionalProductFetcher::AdditionalProductFetcher(Component& routineRunner) : _routineRunner(routineRunner) {
  MarketingSDK::IAP().OnAdditionalProductsFetched.Add(this, &AdditionalProductFetcher::OnFetched);
  MarketingSDK::IAP().OnAdditionalProductsFetchingFailed.Add(this, &AdditionalProductFetcher::OnFetchFailed);
}

void AdditionalProductFetcher::AddProducts(const std::vector<Iap::IAPProductDefinition>& definitions) {
  _products.insert(_products.end(), definitions.begin(), definitions.end());
  FetchProducts(0);
}

void AdditionalProductFetcher::FetchProducts(float delay) {
  // Products added during a wait join that batch, and those added during a fetch are picked up by
  // OnFetched.
  if (_state == State::None || _state == State::Done) _routineRunner->StartRoutine(Fetch(delay));
}

Engine::Task<> AdditionalProductFetcher::Fetch(float delay) {
  _state = State::Waiting;
  if (delay > 0)
    co_await Engine::Seconds(delay);
  else
    co_await Engine::FrameEnd();
  const auto canFetch = [] {
    return MarketingSDK::IAP().IsInitialized() && Engine::DeviceState::Current().network != Engine::Reachability::None;
  };
  if (!canFetch()) co_await Engine::Until(canFetch);

  // The exchange empties the queue, so later additions wait for the next batch. Products already
  // known to the SDK or already in the batch are dropped.
  for (Iap::IAPProductDefinition& each : std::exchange(_products, {})) {
    const bool isInBatch = std::ranges::any_of(
        _fetchingProducts, [&](const auto& other) { return other.storeSpecificId == each.storeSpecificId; });
    if (!isInBatch && !MarketingSDK::IAP().GetProductInfoFromStoreId(each.storeSpecificId))
      _fetchingProducts.push_back(std::move(each));
  }
  _state = _fetchingProducts.empty() ? State::Done : State::Fetching;
  // With nothing left to fetch, completion is still raised, so that listeners get their answer.
  if (_state == State::Done)
    OnFetchComplete.Raise();
  else
    MarketingSDK::IAP().FetchAdditionalProducts(_fetchingProducts);
}

// The SDK also fetches on its own. A routine that is still waiting then keeps its state and finds less to fetch.
void AdditionalProductFetcher::OnFetched() {
  _fetchingProducts.clear();
  if (_state == State::Fetching) _state = State::Done;
  OnFetchComplete.Raise();
  if (!_products.empty()) FetchProducts(0);
}

void AdditionalProductFetcher::OnFetchFailed(Iap::AdditionalProductsFetchingFailureReason reason) {
  using Reason = Iap::AdditionalProductsFetchingFailureReason;
  if (_state != State::Fetching) return;
  if (reason == Reason::ProductsAlreadyFetched) return OnFetched();
  // The batch returns to the queue before the retry, which reads from there. The state must be
  // Done, or FetchProducts would ignore the call.
  _products.insert(_products.end(), _fetchingProducts.begin(), _fetchingProducts.end());
  _fetchingProducts.clear();
  _state = State::Done;
  // These reasons are retried after one second. After another reason the products stay queued
  // until the next call of FetchProducts.
  if (reason == Reason::StoreNotInitialized || reason == Reason::FetchingError || reason == Reason::FetchingInProgress)
    FetchProducts(1);
  else
    Log::Error("AdditionalProductsFetchingFailed: {}", static_cast<int>(reason));
}
