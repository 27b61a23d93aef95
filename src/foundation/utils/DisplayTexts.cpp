/*
 * Turns numbers, difficulties, board locations and time spans into text for display. Integer
 * amounts go straight to Grouped, and floats are rounded first. Times are split into a clock form,
 * built by Clock, and a form with unit suffixes from LocalizationUtils. Clock expects seconds that
 * are not negative, so its callers clamp them first.
 */
#include "foundation/utils/DisplayTexts.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>

#include "engine/text/DateForms.h"
#include "foundation/utils/LocalizationUtils.h"

namespace Game::Common::inline Extensions {

namespace {

std::string Grouped(std::int64_t value, char separator) {
  std::string text = std::to_string(value);
  const int first = value < 0 ? 1 : 0;
  // Works from the right, so earlier insertions do not shift later positions. Stopping at first
  // keeps a separator from following the minus sign: -123 stays as it is, and -1234567 becomes
  // -1,234,567 with commas.
  for (int at = static_cast<int>(text.size()) - 3; at > first; at -= 3) text.insert(at, 1, separator);
  return text;
}

char SeparatorOf(DisplayStringType type) { return type == DisplayStringType::Comma ? ',' : '.'; }

std::string TwoDigits(std::int64_t value) { return (value < 10 ? "0" : "") + std::to_string(value); }

std::string Clock(std::int64_t seconds, bool withHours) {
  const std::string below = TwoDigits(seconds / 60 % 60) + ":" + TwoDigits(seconds % 60);
  // Hours are not wrapped at a day: 90000 seconds give "25:00:00".
  return withHours ? TwoDigits(seconds / 3600) + ":" + below : below;
}

std::int64_t WholeSeconds(std::chrono::microseconds span) {
  return std::max<std::int64_t>(0, std::chrono::duration_cast<std::chrono::seconds>(span).count());
}

}  // namespace

std::string ToDisplayString(std::int32_t value, DisplayStringType type) {
  return ToDisplayString(std::int64_t{value}, type);
}

std::string ToDisplayString(std::int64_t value, DisplayStringType type) { return Grouped(value, SeparatorOf(type)); }

std::string ToDisplayString(float value, DisplayStringType type) {
  if (value == 0) return "0";
  char digits[32];
  std::snprintf(digits, sizeof(digits), "%.7g", static_cast<double>(value));  // a float has 7 significant digits
  // Rounding starts from the seven digits, not from the exact float: 16777216 is written as
  // 1.677722e+07 and so becomes 16777220. Halves round away from zero.
  const std::int64_t rounded = std::llround(std::strtod(digits, nullptr));
  // A value that is not zero but rounds to it, such as 0.4, gives an empty text, unlike an exact
  // zero.
  return rounded ? Grouped(rounded, SeparatorOf(type)) : "";
}

std::string ToStoreAmountDisplayString(std::int32_t amount) { return Grouped(amount, ' '); }

std::string ToDisplayString(LevelDifficulty difficulty) {
  switch (difficulty) {
    case LevelDifficulty::N: return "Normal";
    case LevelDifficulty::H: return "Hard";
    case LevelDifficulty::VH: return "VeryHard";
    case LevelDifficulty::B: return "Bonus";
    case LevelDifficulty::CI: return "ConnectItems";
    case LevelDifficulty::M: return "Medium";
  }
  // A value without a case is shown as its number.
  return std::to_string(static_cast<int>(difficulty));
}

// Each location ends with a comma, the last one too: (1, 2) and (3, 4) give "1-2,3-4,". An empty
// span gives an empty text.
std::string ToDisplayString(std::span<const Engine::Vec2Int> locations) {
  std::string text;
  for (const Engine::Vec2Int location : locations)
    text += std::to_string(location.x) + "-" + std::to_string(location.y) + ",";
  return text;
}

std::string ToDisplayTime(std::int32_t seconds, bool showTripletEvenBelowOneHour) {
  // 3599 gives "59:59" and 3600 gives "01:00:00"; with the flag set, 59 gives "00:00:59".
  return Clock(std::max(0, seconds), seconds >= 3600 || showTripletEvenBelowOneHour);
}

std::string ToDisplayTimeWithMaximumHour(std::chrono::microseconds span) {
  // The hours keep their fraction, so 90 minutes are passed on as 1.5.
  return Engine::WriteLocalNumber(std::chrono::duration<double, std::ratio<3600>>(span).count()) +
         LocalizationUtils::HourSuffix;
}

std::string ToDisplayTimeWithDay(std::chrono::microseconds span, int useCustomMaxStep) {
  const std::int64_t seconds = WholeSeconds(span);
  const std::int64_t minutes = seconds / 60, hours = minutes / 60, days = hours / 24;
  // The default of -1 shows a clock below one day and two parts from then on. Any other value
  // skips the clock and limits the number of parts.
  if (useCustomMaxStep == -1 && days < 1) return Clock(seconds, hours >= 1);

  const int mostParts = useCustomMaxStep == -1 ? 2 : useCustomMaxStep;
  int parts = 0;
  std::string text;
  const auto add = [&](std::int64_t value, const std::string& suffix) {
    if (parts++ > 0) text += ' ';
    text += std::to_string(value) + suffix;
  };
  if (days >= 1) add(days, LocalizationUtils::DaySuffix);
  // The test uses the total hours, so a zero in the middle is still shown: exactly one day gives 1
  // day and 0 hours. For 93784 seconds, the default stops after 1 day and 2 hours, while a limit
  // of 3 adds 3 minutes.
  if (parts < mostParts && hours >= 1) add(hours % 24, LocalizationUtils::HourSuffix);
  if (parts < mostParts && minutes >= 1) add(minutes % 60, LocalizationUtils::MinuteSuffix);
  if (parts < mostParts) add(seconds % 60, LocalizationUtils::SecondSuffix);
  return text;
}

}  // namespace Game::Common::inline Extensions
