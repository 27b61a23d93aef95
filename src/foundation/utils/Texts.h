#pragma once
#include <chrono>
#include <string>
#include <string_view>
#include <utility>

#include "foundation/Names.h"
#include "foundation/enums/GameTypes.h"

namespace Game::Common::Utils {

// Returns the name of a sorting layer.
std::string GetSortingLayerStr(SortingLayerType sortingLayer);

// A button's id selects the sound and haptic feedback of its click.
std::string GetButtonIDFromButtonClickType(Enum::ButtonClickType buttonHapticType);
Enum::ButtonClickType GetButtonClickTypeFromButtonID(std::string_view buttonID);

// "1d 2h", "3h4m". `timeIndent` is the maximum number of parts; 0 is no limit.
std::string GetTimeAsString(std::chrono::microseconds span, int timeIndent = 2);
std::string GetTimeAsString(int minutes, int timeIndent = 2);

// The widths that a tooltip has left and right of its pointer.
std::pair<float, float> GetLeftAndRightTooltipPositionInformations(float tooltipPointerXPos, float tooltipPointerWidth,
                                                                   float totalWidth);

bool AreDateTimesOnSameDay(DateTime d1, DateTime d2);

}  // namespace Game::Common::Utils
