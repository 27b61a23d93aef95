/*
 * Gives adapters their routine host and settings, and announces the end of their initialization
 * once.
 */
#include "sdk/core/PlatformBase.h"

#include "sdk/core/MainThreadDispatcher.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/util/SDKLog.h"

Engine::Component& PlatformBase::HostHandler() { return MainThreadDispatcher::Instance(); }

const MarketingSettings& PlatformBase::Settings() { return MarketingSDK::Settings(); }

void PlatformBase::InitializeFinished() {
  // The flag is set before the event, because PlatformCalls then replays its queue through Send,
  // which would queue the calls again while IsInitialized() is false.
  if (!std::exchange(_isInitialized, true)) OnInitializeFinished.Raise();
}

void PlatformBase::LogDummy(const char* operation) {
  SDKLog::Debug(Engine::Format("Dummy {0} triggered", operation), operation);
}
