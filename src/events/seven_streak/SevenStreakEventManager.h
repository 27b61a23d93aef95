#pragma once
#include <vector>

#include "board/effects/background/AdditionalBackgroundImageInformation.h"
#include "foundation/managers/Singleton.h"

// Seven levels won in a row. There is no such event yet.
class SevenStreakEventManager : public Singleton<SevenStreakEventManager> {
 public:
  // Behind the levels that are played for it.
  Engine::Sprite sevenStreakInGamePlayBackgroundSprite;
  std::vector<AdditionalBackgroundImageInformation> additionalBackgroundImageInformations;
};
