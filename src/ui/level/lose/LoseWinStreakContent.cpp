/*
 * Builds the warning about the win streak from the saved streak count, which decides both whether
 * it appears and the number handed to Present.
 */
#include <algorithm>
#include <string>

#include "engine/assets/RegisterComponent.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Tween.h"
#include "foundation/enums/AudioEnum.h"
#include "guidance/audio/AudioManager.h"
#include "player/GlobalSaveData.h"
#include "ui/level/lose/ALoseIconsContent.h"

namespace {

// Warns that the win streak and its free boosters would be lost.
class LoseWinStreakContent : public ALoseIconsContent {
 public:
  Engine::LocalisedText winStreakWarning;

  std::string ConfirmationYesClickButtonName() const override { return ClickButtonNames::ConfirmationYesLoseWinStreak; }
  bool CanBeShown() const override { return GlobalSaveData::_boosterWinStreakCount > 0; }

  Engine::Sequence PrepareAndShow() override {
    AudioManager::Play(Game::Audio::AudioEnum::Woosh);
    // The number stops at 3: a streak of 2 passes 2, while streaks of 3 and 8 both pass 3.
    return Present(std::min(GlobalSaveData::_boosterWinStreakCount, 3), winStreakWarning);
  }

 private:
  BOOST_DESCRIBE_CLASS(LoseWinStreakContent, (ALoseIconsContent), (winStreakWarning), (), ())
};
ENGINE_COMPONENT(LoseWinStreakContent);

}  // namespace
