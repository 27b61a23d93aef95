/*
 * Converts between text and UTC times. ParseDateTime moves a Cursor from left to right over the
 * date and the optional clock, fraction and offset. It can simply try optional parts, because a
 * failed match consumes nothing. ToText writes a single form that ends in "Z".
 */
#include "engine/data/DateText.h"

#include "engine/base/Format.h"

namespace Engine {

namespace {
// Consumes characters from the front of a text. A failed match consumes nothing.
struct Cursor {
  std::string_view Text;

  bool Take(char sign) {
    if (Text.empty() || Text.front() != sign) return false;
    Text.remove_prefix(1);
    return true;
  }
  // Reads exactly this many digits, or returns -1.
  int TakeNumber(std::size_t digits) {
    if (Text.size() < digits) return -1;
    int number = 0;
    for (std::size_t i = 0; i < digits; ++i) {
      if (Text[i] < '0' || Text[i] > '9') return -1;
      number = number * 10 + (Text[i] - '0');
    }
    Text.remove_prefix(digits);
    return number;
  }
};

std::string Padded(long long number, std::size_t digits) {
  std::string text = ToText(number);
  return text.size() < digits ? std::string(digits - text.size(), '0') + text : text;
}
}  // namespace

std::optional<DateTime> ParseDateTime(std::string_view text) {
  using namespace std::chrono;
  Cursor at{text};
  const int y = at.TakeNumber(4);
  if (y < 0 || !at.Take('-')) return {};
  const int m = at.TakeNumber(2);
  if (m < 0 || !at.Take('-')) return {};
  const int d = at.TakeNumber(2);
  const year_month_day date(year(y), month(static_cast<unsigned>(m)), day(static_cast<unsigned>(d)));
  // The date was built even from a day of -1, so d is checked as well. ok() refuses dates such as
  // 30 February.
  if (d < 0 || !date.ok()) return {};
  DateTime time = sys_days(date);
  if (at.Text.empty()) return time;

  if (!at.Take('T') && !at.Take(' ')) return {};
  const int hour = at.TakeNumber(2);
  if (!at.Take(':')) return {};
  const int minute = at.TakeNumber(2);
  const int second = at.Take(':') ? at.TakeNumber(2) : 0;
  // Numbers that could not be read are -1 and are refused here together. Second 60 is allowed for
  // leap seconds and runs over into the next minute.
  if (hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 60) return {};
  time += hours(hour) + minutes(minute) + seconds(second);
  if (at.Take('.')) {
    int unit = 100'000;
    int digit = at.TakeNumber(1);
    if (digit < 0) return {};
    // Each digit is worth a tenth of the one before: ".25" adds 200,000 and 50,000 microseconds.
    // After six digits the unit is 0, so further digits are consumed without effect.
    for (; digit >= 0; digit = at.TakeNumber(1), unit /= 10) time += microseconds(digit * unit);
  }

  at.Take(' ');
  if (at.Text.empty() || at.Text == "Z" || at.Text == "UTC") return time;
  const int sign = at.Take('+') ? 1 : at.Take('-') ? -1 : 0;
  const int offsetHours = at.TakeNumber(2);
  // The colon is optional, and so are the minutes: "+05:30", "+0530" and "+05" are all read.
  at.Take(':');
  const int offsetMinutes = at.Text.empty() ? 0 : at.TakeNumber(2);
  if (sign == 0 || offsetHours < 0 || offsetMinutes < 0) return {};
  if (!at.Text.empty() && at.Text != " UTC") return {};
  // The text gives local time, so the offset is subtracted: 09:30+02:00 is 07:30 UTC.
  return time - sign * (hours(offsetHours) + minutes(offsetMinutes));
}

std::string ToText(DateTime time) {
  using namespace std::chrono;
  // Rounding down, not towards zero, keeps the time of day positive for dates before 1970.
  const auto day = floor<days>(time);
  const year_month_day date(day);
  const hh_mm_ss clock(time - day);
  std::string text =
      Format("{}-{}-{}T{}:{}:{}", Padded(static_cast<int>(date.year()), 4),
             Padded(static_cast<unsigned>(date.month()), 2), Padded(static_cast<unsigned>(date.day()), 2),
             Padded(clock.hours().count(), 2), Padded(clock.minutes().count(), 2), Padded(clock.seconds().count(), 2));
  // The leading zeros matter: a count of 2500 must become ".002500".
  if (clock.subseconds().count() != 0) text += "." + Padded(clock.subseconds().count(), 6);
  return text + "Z";
}

}  // namespace Engine
