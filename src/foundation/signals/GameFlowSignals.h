/*
 * Declares the messages about the game's state and the course of a level as empty types, with
 * their values given as ASignal arguments. Requests and reports are separate types, so asking for
 * a change cannot be mistaken for the change itself.
 */
#pragma once
#include "foundation/signals/Signals.h"

enum class GameState : int;

// The state of the game and the stages of a level.
struct GameStateChanged : ASignal<GameState, GameState> {};  // oldState, newState
struct LoadingFinished : ASignal<> {};
struct LevelLoaded : ASignal<> {};
struct GameSceneReloaded : ASignal<> {};
// Names only the wanted state, while GameStateChanged carries the old one as well.
struct RequestChangeGameState : ASignal<GameState> {};  // newGameState
struct LevelChanged : ASignal<> {};
struct LevelCreated : ASignal<> {};
struct LevelFinished : ASignal<bool> {};  // isSuccess
struct QuittingBonusLevel : ASignal<> {};
struct UserDataUpdatedByBackend : ASignal<> {};
struct OnLevelChangedByBackend : ASignal<> {};
struct OnSaveDataRestoreFinished : ASignal<> {};
struct GameIsClosedOrCrashedOnGameplay : ASignal<> {};
struct MenuShownAfterLevelFinished : ASignal<bool> {};  // isSuccess
struct RequestFinishLink : ASignal<> {};
struct ContinueWithExtraMoveUsed : ASignal<> {};
