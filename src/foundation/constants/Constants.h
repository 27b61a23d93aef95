/*
 * Holds fixed values for levels, menus and resource paths, plus one amplifier that can change at
 * run time. The amplifier stays 1 until InitWithConfiguration runs, so code that needs the remote
 * value must run after it.
 */
#pragma once
#include "engine/base/Math.h"

// Constants that a level's rules and visuals share.
namespace Game::Common::Constants {

inline constexpr const char* LevelsResourcesPath = "Levels";
inline constexpr const char* EventResourcesPath = "EventJsons";
inline constexpr float PieceScaleDownDuration = 0.15f;
inline constexpr float MissionCompleteSpecialPieceMaxTotalDelayDuration = 1.5f;
inline constexpr float MissionCompleteSpecialPieceFireDelay = 0.135f;
inline constexpr float SuperPowerSelectionBackgroundFadeInSeconds = 0.2f;
inline constexpr float ConnectModeConnectDistance = 0.2f;

inline constexpr Engine::Vec2 BoardCellSize{1.024f, 1.024f};  // in world units
inline constexpr Engine::Vec3 BoardStartPosition;
inline constexpr Engine::Vec3 InitialVisualContainerScale{0.76f, 0.76f, 0.76f};
// Half a cell's width, 1.024 / 2 = 0.512 world units, so it follows a change to BoardCellSize.x.
inline constexpr float LinkingPieceCoverageRadius = BoardCellSize.x / 2;
// The alpha is 200 / 255, about 0.78; with two integers the division would give 0.
inline constexpr Engine::Color SuperPowerSelectionBackgroundColor{0, 0, 0, 200.0f / 255};
inline constexpr int EndlessLeagueFirstRandomSeed = 123847612;
inline constexpr float NavigationMenuTransitionDuration = 0.45f;

inline float LinkCoverageAmplifier = 1;  // InitWithConfiguration sets it from remote config

void InitWithConfiguration();
constexpr int GetNavigationMenuItemCount() { return 5; }

}  // namespace Game::Common::Constants
