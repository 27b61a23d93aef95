/*
 * Fills in a play button and reports its taps. MainMenuPanel calls ShowLevel whenever it arranges
 * the page, and the frame, difficulty plate and text are then all chosen from the same state. The
 * double-rewards indicator is split in two: one method sets its visibility, the other its
 * remaining time, and the caller keeps them in step.
 */
#include "ui/menu/home/MainMenuPlayButton.h"

#include "analytics/TallymetricEventHelper.h"
#include "board/level/LevelManager.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/signals/LevelStartSignals.h"
#include "foundation/utils/DisplayTexts.h"
#include "player/GlobalSaveData.h"
#include "social/leaderboards/EndlessLeagueManager.h"
#include "ui/level/hud/LevelSkin.h"

ENGINE_COMPONENT(MainMenuPlayButton);

void MainMenuPlayButton::OnCreated() {
  playButton->Clicked.Add(this, [] {
    EndlessLeagueManager::LogCachedEndlessLeagueData();
    Signals::Get<ShowLevelStartPopup>().Dispatch();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, ClickButtonNames::Play);
  });
}

void MainMenuPlayButton::ShowLevel(bool isEndlessLeague) {
  // The last round of a season that is over will not be played.
  const Ref<LevelManager>& levels = LevelManager::Instance();
  // True when a tap will lead to the league and not to a level: in the league when its leaderboard
  // popup is due, outside it when the normal levels are finished. Without a level manager the
  // levels count as not finished.
  const bool leadsToLeague = isEndlessLeague ? EndlessLeagueManager::ShouldForceShowEndlessLeagueLeaderboardPopup()
                                             : levels && levels->IsFinishedNormalLevels();
  // A button that leads to the league must not carry the difficulty of a level that will not be
  // played.
  const LevelSkin skin = leadsToLeague ? LevelSkin::Normal : CurrentSkin();
  playButtonFrame->sprite =
      ForSkin(skin, playButtonNormalLevelOuterImage, playButtonHardLevelOuterImage, playButtonVeryHardLevelOuterImage);
  playButtonLevelDifficultyText->text =
      ForSkin(skin, Engine::LocalisedText(), hardLevelDifficultyLocalizedString, veryHardLevelDifficultyLocalizedString)
          .Text();
  difficultyPlate->sprite = ForSkin(skin, Engine::Sprite(), hardPlateSprite, veryHardPlateSprite);
  // A normal level has no plate, and the difficulty text goes with it.
  difficultyPlate->GetObject().SetActive(skin != LevelSkin::Normal);

  // The order matters. The league name comes before any number, and a league round shows its own
  // index even if the level's difficulty is CI. The player's normal level number is what remains.
  std::string& text = playButtonLevelText->text;
  if (leadsToLeague)
    text = leagueString.Text();
  else if (isEndlessLeague)
    text = Format("{0} {1}", endlessLeaguePlayTextLocalization.Text(), GlobalSaveData::_endlessLeagueLevelIndex);
  else if (CurrentDifficulty() == LevelDifficulty::CI)
    text = connectItemsGameModeLocalizedString.Text();
  else
    text = Format("{0} {1}", levelString.Text(), GlobalSaveData::Level());
}

void MainMenuPlayButton::ShowDoubleBoost(bool isShown) {
  doubleBoostContainer->SetActive(isShown);
  doubleBoostParticleContainer->SetActive(isShown);
}

void MainMenuPlayButton::ShowDoubleBoostTime(std::chrono::microseconds remaining) {
  // The clock icon is triggered with each new time, so this should be called once per change of
  // the text.
  doubleBoostClockIconAnimator->TriggerChange();
  doubleBoostTimerText->text = Game::Common::ToDisplayTimeWithDay(remaining);
}
