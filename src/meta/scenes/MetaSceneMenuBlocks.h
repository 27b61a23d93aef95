#pragma once
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ScreenSignals.h"

namespace Game::MetaScene {

// The reasons under which the meta scenes block the main menu.
namespace MenuBlocks {
inline constexpr const char* Purchase = "RequestMetaSceneTaskComplete";
inline constexpr const char* FinishSequence = "MetaSceneManagerFinishedShowingRewards";
inline constexpr const char* LeagueEntrance = "EndlessLeagueUnlockedShowFirstEnter";
}  // namespace MenuBlocks

// Blocks or releases both input and the scrolling of the pages.
inline void SetMenuBlocked(const char* reason, bool isBlocked) {
  Signals::Get<UIManagerChangeUserInputBlocking>().Dispatch(reason, isBlocked);
  Signals::Get<MainMenuChangeScrollableStateRequest>().Dispatch(reason, !isBlocked);
}

}  // namespace Game::MetaScene
