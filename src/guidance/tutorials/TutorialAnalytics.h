#pragma once
#include <string>

#include "foundation/enums/AnalyticsWords.h"

class TutorialBase;

// Names and numbers the analytics events of the tutorials in a level.
namespace TutorialAnalytics {

TutorialStep GetTutorialMetaGameStepForTutorialBase(const TutorialBase* tutorial);
std::string GetTutorialMetaGameStepName(const TutorialBase* tutorial);
void SendEventForTutorial(const TutorialBase* tutorial);

}  // namespace TutorialAnalytics
