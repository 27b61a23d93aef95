/*
 * Brings up one level straight from LevelId: a coroutine waits for the level and pool managers,
 * then loads the levels, builds the board and announces the start of play. Focus changes go
 * directly to the board's input.
 */
#include "board/play/LevelAlone.h"

#include "board/effects/particles/ParticleManager.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "board/pool/PoolManager.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/constants/Constants.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/GameFlowSignals.h"

ENGINE_COMPONENT(LevelAlone);

// In the full game the SDK forwards these events to the board.
void LevelAlone::OnFocusChanged(bool hasFocus) { BoardManager::Instance()->Input.OnApplicationPreFocus(hasFocus); }

Engine::Task<> LevelAlone::Play() {
  co_await Engine::Until(
      [] { return LevelManager::Instance()->IsInitialized() && PoolManager::Instance()->IsInitialized(); });
  Game::Common::Constants::InitWithConfiguration();
  RemoteConfigs::LevelOrder = LevelId;  // there is no remote config in this mode
  LevelManager::Instance()->LoadLevels();
  BoardManager::Instance()->InitializeAfterRemote();
  ParticleManager::Instance()->Initialize();
  // The level manager has to create the level first, because the board is built from CurrentLevel,
  // which is dereferenced in the next call. The signals go out once both calls are done.
  LevelManager::Instance()->CreateLevel(LevelId);
  BoardManager::Instance()->CreateLevel(*LevelManager::Instance()->CurrentLevel(), false);
  Signals::Get<LevelLoaded>().Dispatch();
  GameStatus::CurrentGameState = GameState::Gameplay;
  Signals::Get<GameStateChanged>().Dispatch(GameState::Menu, GameState::Gameplay);
}
