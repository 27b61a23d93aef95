/*
 * Chooses a level's title and skin from its difficulty, and changes an image's sprite only when
 * both exist.
 */
#include "ui/level/hud/LevelSkin.h"

#include "engine/text/Terms.h"
#include "player/GlobalSaveData.h"
#include "social/leaderboards/EndlessLeagueManager.h"

std::string LevelTitle(const std::string& levelWord) {
  // Tested before the league, so this difficulty keeps its own title even while an endless league
  // is running.
  if (CurrentDifficulty() == LevelDifficulty::CI) return Engine::Terms::Current().Text("LevelStart/ConnectTitle");
  return EndlessLeagueManager::IsInEndlessLeague() ? Format("Round {0}", GlobalSaveData::_endlessLeagueLevelIndex)
                                                   : Format("{0} {1}", levelWord, GlobalSaveData::Level());
}

LevelSkin SkinOf(LevelDifficulty difficulty) {
  switch (difficulty) {
    case LevelDifficulty::H: return LevelSkin::Hard;
    case LevelDifficulty::VH: return LevelSkin::VeryHard;
    default: return LevelSkin::Normal;
  }
}

void ApplySprite(const Ref<Engine::Image>& image, const Engine::Sprite& sprite) {
  if (image && sprite) image->sprite = sprite;
}
