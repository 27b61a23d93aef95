/*
 * Converts enum values and time spans to text, and works out tooltip widths and calendar days. The
 * functions keep no state. The lookup of a click type by id tries the forward mapping for each
 * clickable type, so an id is defined in one place and both directions agree.
 */
#include "foundation/utils/Texts.h"

#include "foundation/Names.h"

namespace Game::Common::Utils {

std::string GetSortingLayerStr(SortingLayerType sortingLayer) {
  switch (sortingLayer) {
    case SortingLayerType::Animations: return "Animations";
    case SortingLayerType::UI: return "UI";
    case SortingLayerType::TransparentFX: return "TransparentFX";
    default: return "Default";
  }
}

std::string GetButtonIDFromButtonClickType(ButtonClickType buttonHapticType) {
  switch (buttonHapticType) {
    case ButtonClickType::ButtonClick: return "1";
    case ButtonClickType::ButtonUnClick: return "2";
    case ButtonClickType::LockedButtonClick: return "3";
    default: return "";
  }
}

ButtonClickType GetButtonClickTypeFromButtonID(std::string_view buttonID) {
  for (const auto type :
       {ButtonClickType::ButtonClick, ButtonClickType::ButtonUnClick, ButtonClickType::LockedButtonClick})
    if (buttonID == GetButtonIDFromButtonClickType(type)) return type;
  return ButtonClickType::None;
}

std::string GetTimeAsString(std::chrono::microseconds span, int timeIndent) {
  const std::int64_t seconds = std::chrono::duration_cast<std::chrono::seconds>(span).count();
  // Days have no upper limit, the other units wrap: 93784 seconds split into 1 d, 2 h, 3 m and 4
  // s.
  const std::pair<std::int64_t, char> units[] = {
      {seconds / 86400, 'd'}, {seconds / 3600 % 24, 'h'}, {seconds / 60 % 60, 'm'}, {seconds % 60, 's'}};
  std::string text;
  int parts = 0;
  for (const auto& [value, suffix] : units) {
    // A zero unit is left out and does not use up a part, so one day and five minutes give "1d 5m"
    // with a limit of 2. A span below one second gives an empty text.
    if (value < 1) continue;
    // Parts are separated only when the span has at least one day.
    if (parts > 0 && units[0].first >= 1) text += ' ';
    text += std::to_string(value) + suffix;
    // The count is at least 1 here, so a limit of 0 never matches.
    if (++parts == timeIndent) break;
  }
  return text;
}

std::string GetTimeAsString(int minutes, int timeIndent) {
  return GetTimeAsString(std::chrono::minutes(minutes), timeIndent);
}

std::pair<float, float> GetLeftAndRightTooltipPositionInformations(float tooltipPointerXPos, float tooltipPointerWidth,
                                                                   float totalWidth) {
  // The pointer position counts from the centre. With a total of 200, a pointer 20 wide and a
  // position of 30, left is 100 + 30 - 10 = 120 and right is 200 - 20 - 120 = 60.
  const float left = totalWidth / 2 + tooltipPointerXPos - tooltipPointerWidth / 2;
  return {left, totalWidth - tooltipPointerWidth - std::abs(left)};
}

bool AreDateTimesOnSameDay(DateTime d1, DateTime d2) {
  return std::chrono::floor<std::chrono::days>(d1) == std::chrono::floor<std::chrono::days>(d2);
}

}  // namespace Game::Common::Utils
