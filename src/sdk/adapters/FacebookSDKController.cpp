#include "sdk/adapters/FacebookSDKController.h"

#include "engine/data/Kinds.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/MarketingSettings.h"

namespace {

class FacebookCore : public Engine::Service {
 public:
  using Service::Service;
  static FacebookCore& Current() { return Engine::Loop::Of<FacebookCore>(); }

  const std::shared_ptr<FacebookClient> Client = Engine::Kinds<FacebookClient>::All().at(0).Make();

  bool IsInitialized() const { return _initializeStatus == InitializeStatus::Initialized; }

  void Initialize(bool dataSharable, const Engine::Action<bool>& completeCallback) {
    if (IsInitialized()) return completeCallback(true);
    if (_initializeStatus == InitializeStatus::NotInitialized) return;
    OnInitializeFinished.Add(completeCallback);
    if (_initializeStatus == InitializeStatus::InitializeWorking) return;
    _initializeStatus = InitializeStatus::InitializeWorking;
    SDKLog::Info("Facebook Core, sdk is initializing");
    _dataSharable = dataSharable;
    const MarketingSettings::Configs& keys = MarketingSDK::Settings().SDKConfigs;
    if (Client->NeedsKeys() && keys.FacebookAppId.empty())
      return Refuse("Facebook Core, Facebook app id not set canceling initialization.");
    if (Client->NeedsKeys() && keys.FacebookClientToken.empty())
      return Refuse("Facebook Core, Facebook Client Token not set canceling initialization.");
    SDKLog::Info("Facebook Core, starting SDK initialize.");
    Client->Start(keys.FacebookAppId, keys.FacebookClientToken, {this, &FacebookCore::OnStarted});
  }

  void DataSharableChanged(bool dataSharable) {
    _dataSharable = dataSharable;
    if (IsInitialized()) ApplyDataSharable();
  }

 private:
  void ApplyDataSharable() {
    Client->SetAutomaticEvents(_dataSharable);
    Client->SetAdvertiserIdCollection(_dataSharable);
  }

  void Refuse(const char* reason) {
    SDKLog::Warning(reason);
    Finish(InitializeStatus::NotInitialized);
  }

  void OnStarted() {
    if (!Client->IsStarted()) {
      SDKLog::Error("Facebook Core, failed to initialize SDK.");
      return Finish(InitializeStatus::None);  // the next request tries again
    }
    ApplyDataSharable();
    Client->ActivateApp();
    SDKLog::Info("Facebook Core, SDK initialized.");
    Finish(InitializeStatus::Initialized);
  }

  void Finish(InitializeStatus status) {
    _initializeStatus = status;
    std::exchange(OnInitializeFinished, {}).Raise(IsInitialized());
  }

  InitializeStatus _initializeStatus = InitializeStatus::None;
  bool _dataSharable = false;
  Engine::Event<bool> OnInitializeFinished;
};

}  // namespace

FacebookClient& FacebookSDKController::Client() { return *FacebookCore::Current().Client; }

bool FacebookSDKController::IsInitialized() { return FacebookCore::Current().IsInitialized(); }

void FacebookSDKController::Initialize(bool dataSharable, const Engine::Action<bool>& completeCallback) {
  FacebookCore::Current().Initialize(dataSharable, completeCallback);
}

void FacebookSDKController::DataSharableChanged(bool dataSharable) { FacebookCore::Current().DataSharableChanged(dataSharable); }
