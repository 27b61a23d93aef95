#pragma once
#include <chrono>
#include <cstdint>
#include <span>
#include <string>

#include "engine/base/Math.h"
#include "foundation/enums/LevelDifficulty.h"

enum class DisplayStringType { Dot, Comma };

// Numbers and times as screens show them.
namespace Game::Common {
inline namespace Extensions {

// Whole numbers in groups of three: 1.234.567.
std::string ToDisplayString(std::int32_t value, DisplayStringType fkDisplayStringType = DisplayStringType::Dot);
std::string ToDisplayString(std::int64_t value, DisplayStringType fkDisplayStringType = DisplayStringType::Dot);
std::string ToDisplayString(float value, DisplayStringType fkDisplayStringType = DisplayStringType::Dot);
std::string ToStoreAmountDisplayString(std::int32_t amount);  // 1 234 567

// For reports.
std::string ToDisplayString(Level::LevelDifficulty difficulty);
std::string ToDisplayString(std::span<const Engine::Vec2Int> locations);

// 01:15, from one hour on 01:00:00.
std::string ToDisplayTime(std::int32_t seconds, bool showTripletEvenBelowOneHour = false);
std::string ToDisplayTimeWithMaximumHour(std::chrono::microseconds span);
// From one day on, or when a number of parts is given, in words for the units: 2d 5h. Else as a clock.
std::string ToDisplayTimeWithDay(std::chrono::microseconds span, int useCustomMaxStep = -1);

}  // namespace Extensions
}  // namespace Game::Common
