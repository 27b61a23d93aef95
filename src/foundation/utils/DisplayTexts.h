#pragma once
#include <chrono>
#include <cstdint>
#include <span>
#include <string>

#include "engine/base/Math.h"
#include "foundation/enums/LevelDifficulty.h"

enum class DisplayStringType { Dot, Comma };

// Formats numbers and times for display.
namespace Game::Common {
inline namespace Extensions {

// Integers with thousands separators: 1.234.567.
std::string ToDisplayString(std::int32_t value, DisplayStringType fkDisplayStringType = DisplayStringType::Dot);
std::string ToDisplayString(std::int64_t value, DisplayStringType fkDisplayStringType = DisplayStringType::Dot);
std::string ToDisplayString(float value, DisplayStringType fkDisplayStringType = DisplayStringType::Dot);
std::string ToStoreAmountDisplayString(std::int32_t amount);  // 1 234 567

// For logs and reports.
std::string ToDisplayString(LevelDifficulty difficulty);
std::string ToDisplayString(std::span<const Engine::Vec2Int> locations);

// "01:15", or "01:00:00" from one hour on.
std::string ToDisplayTime(std::int32_t seconds, bool showTripletEvenBelowOneHour = false);
std::string ToDisplayTimeWithMaximumHour(std::chrono::microseconds span);
// "2d 5h" from one day on, or if a number of parts is given. Otherwise like ToDisplayTime.
std::string ToDisplayTimeWithDay(std::chrono::microseconds span, int useCustomMaxStep = -1);

}  // namespace Extensions
}  // namespace Game::Common
