#include "sdk/core/iap/IAPInfo.h"

#include "engine/data/Record.h"

ENGINE_RECORD(Brivanta::MarketingSDK::Core::IAP::IAPInfo);
