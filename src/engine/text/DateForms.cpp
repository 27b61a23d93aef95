/*
 * Reads and writes dates by patterns such as "yyyy-MM-dd", and writes numbers with the decimal
 * point of the current language. Both directions split the pattern with TakePart and look up each
 * field in DateParts, so they agree on what a pattern means. ReadDate knows English month names,
 * which WriteDate uses too; WriteLocalDate takes them from the current terms.
 */
#include "engine/text/DateForms.h"

#include <charconv>

#include "engine/base/Format.h"
#include "engine/text/Terms.h"

namespace Engine {

namespace {
constexpr std::string_view EnglishMonths = "Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec";

std::string_view MonthOf(std::string_view months, int month) {
  // For month 3 this drops "Jan " and "Feb ". After the last name find gives npos, which plus 1 is
  // 0, so nothing more is removed.
  for (int i = 1; i < month; ++i) months.remove_prefix(std::min(months.find(' ') + 1, months.size()));
  return months.substr(0, months.find(' '));
}

// Removes the next token from the pattern: a run of one field letter, or one literal character.
std::string_view TakePart(std::string_view& pattern) {
  std::size_t size = 1;
  // The pattern must not be empty here. "yyyy-MM" gives "yyyy", "-" and "MM".
  if (std::string_view("dMyHhms").find(pattern[0]) != std::string_view::npos)
    while (size < pattern.size() && pattern[size] == pattern[0]) ++size;
  const std::string_view part = pattern.substr(0, size);
  pattern.remove_prefix(size);
  return part;
}

struct DateParts {
  // Fields that a pattern lacks keep these values when a date is read.
  int Year = 1970, Month = 1, Day = 1, Hour = 0, Minute = 0, Second = 0;

  int* Find(char sign) {
    switch (sign) {
      case 'y': return &Year;
      case 'M': return &Month;
      case 'd': return &Day;
      case 'H':
      // Both signs mean the hour from 0 to 23.
      case 'h': return &Hour;
      case 'm': return &Minute;
      case 's': return &Second;
      default: return nullptr;
    }
  }
};

std::string Write(DateTime time, std::string_view pattern, std::string_view months) {
  // Rounds down, not towards zero, so one second before 1970 is 23:59:59 on 31 December 1969.
  const auto day = std::chrono::floor<std::chrono::days>(time);
  const std::chrono::year_month_day date(day);
  const std::chrono::hh_mm_ss clock(time - day);
  DateParts parts{static_cast<int>(date.year()),
                  static_cast<int>(static_cast<unsigned>(date.month())),
                  static_cast<int>(static_cast<unsigned>(date.day())),
                  static_cast<int>(clock.hours().count()),
                  static_cast<int>(clock.minutes().count()),
                  static_cast<int>(clock.seconds().count())};
  std::string text;
  while (!pattern.empty()) {
    const std::string_view part = TakePart(pattern);
    if (part == "MMM") {
      text += MonthOf(months, parts.Month);
    } else if (const int* number = parts.Find(part[0])) {
      const std::string digits = ToText(*number);
      // Pads but never cuts: month 3 as "MM" gives "03", while 2024 as "yy" stays "2024".
      text.append(part.size() - std::min(part.size(), digits.size()), '0').append(digits);
    } else {
      text += part;
    }
  }
  return text;
}
}  // namespace

std::optional<DateTime> ReadDate(std::string_view text, std::string_view pattern) {
  DateParts parts;
  while (!pattern.empty()) {
    const std::string_view part = TakePart(pattern);
    if (part == "MMM") {
      // Ends at 13 if no name fits.
      parts.Month = 1;
      while (parts.Month <= 12 && !text.starts_with(MonthOf(EnglishMonths, parts.Month))) ++parts.Month;
      if (parts.Month > 12) return {};
      text.remove_prefix(3);
    } else if (int* number = parts.Find(part[0])) {
      std::size_t digits = 0;
      // A single sign takes one or two digits, so "d" reads both "7" and "17". Longer runs need
      // exactly their own length, which keeps "yyyyMMdd" readable without separators.
      while (digits < std::max<std::size_t>(part.size(), 2) && digits < text.size() && text[digits] >= '0' &&
             text[digits] <= '9')
        ++digits;
      if (digits < part.size()) return {};
      std::from_chars(text.data(), text.data() + digits, *number);
      text.remove_prefix(digits);
    } else {
      if (!text.starts_with(part)) return {};
      text.remove_prefix(part.size());
    }
  }
  using namespace std::chrono;
  const year_month_day date(year(parts.Year), month(static_cast<unsigned>(parts.Month)),
                            day(static_cast<unsigned>(parts.Day)));
  // Rejects left-over text and days that do not exist, such as 30 February.
  if (!text.empty() || !date.ok() || parts.Hour > 23 || parts.Minute > 59 || parts.Second > 59) return {};
  return sys_days(date) + hours(parts.Hour) + minutes(parts.Minute) + seconds(parts.Second);
}

std::string WriteDate(DateTime time, std::string_view pattern) { return Write(time, pattern, EnglishMonths); }

std::string WriteLocalDate(DateTime time, std::string_view pattern) {
  return Write(time, pattern, Terms::Current().Text("Forms/ShortMonths"));
}

std::string WriteLocalNumber(double number) {
  char digits[400];
  // Fifteen significant digits remove the noise of binary fractions: 0.1 + 0.2 becomes "0.3"
  // instead of 0.30000000000000004. Reading it back lets ToText choose the final form.
  const auto written = std::to_chars(digits, digits + sizeof digits, number, std::chars_format::general, 15);
  double rounded = number;
  std::from_chars(digits, written.ptr, rounded);
  std::string text = ToText(rounded);
  const std::size_t point = text.find('.');
  if (point != std::string::npos) text.replace(point, 1, Terms::Current().Text("Forms/DecimalPoint"));
  return text;
}

}  // namespace Engine
