/*
 * Gives the SDK short names for the engine's random ids and snake case conversion.
 */
#pragma once
#include "engine/base/Text.h"
#include "engine/data/Bytes.h"

namespace Brivanta::MarketingSDK::Core::Utilities::Utils {

using Engine::ToSnakeCase;
inline std::string GenerateUUID() { return Engine::RandomUuid(); }

}  // namespace Brivanta::MarketingSDK::Core::Utilities::Utils
