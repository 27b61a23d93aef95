#pragma once
#include "sdk/core/PlatformCalls.h"
#include "sdk/core/analytics/AnalyticsPlatformBase.h"

using AnalyticsCacher = PlatformCalls<AnalyticsPlatformBase>;
