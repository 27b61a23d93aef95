#pragma once
#include <unistd.h>

#include <filesystem>
#include <optional>

#include "app/game/GameManager.h"
#include "engine/base/Random.h"
#include "engine/frame/Loop.h"
#include "engine/objects/Scenes.h"
#include "engine/storage/Files.h"
#include "foundation/managers/GameStatus.h"
#include "guidance/tutorials/TutorialManager.h"

// A headless game for a new player. It runs deterministically.
class FreshGame {
 public:
  FreshGame() {
    Log::SetConsole(false);
    Time::UseSteppedClock(Engine::DateTime(std::chrono::hours(24 * 365 * 50)));
    std::filesystem::remove_all(_data);  // of a killed process with the same id
    Engine::SetDataRoot(_data);
    TutorialManager::AreTutorialsDisabled = true;
    World.emplace();
    Engine::Scenes::Load(Engine::Scenes::Loading);
    World->RunUntil([] { return GameStatus::CurrentGameState == GameState::Menu; }, 200);
    World->Run(2);
  }
  ~FreshGame() {
    World.reset();
    std::filesystem::remove_all(_data);
    Time::UseDeviceClock();
  }

  static void Start(std::int64_t level, std::uint64_t seed) {
    Engine::Random().Seed(seed);
    Engine::VisualRandom().Seed(seed);
    GameManager::Instance()->StartGameplay(Format("DL{}", level));
  }

  std::optional<Engine::Loop> World;

 private:
  const std::filesystem::path _data =
      std::filesystem::temp_directory_path() / Format("knotwell-benchmark-{}", getpid());
};
