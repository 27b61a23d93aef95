#pragma once
#include "ui/menu/pager/MenuBlock.h"

// The reasons under which the meta scenes block the main menu.
namespace Game::MetaScene::MenuBlocks {

inline constexpr const char* Purchase = MainMenuScrollBlockReasons::RequestMetaSceneTaskComplete;
inline constexpr const char* FinishSequence = MainMenuScrollBlockReasons::MetaSceneManagerFinishedShowingRewards;
inline constexpr const char* LeagueEntrance = MainMenuScrollBlockReasons::EndlessLeagueUnlockedShowFirstEnter;

}  // namespace Game::MetaScene::MenuBlocks
