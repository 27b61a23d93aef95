/*
 * Saves the report of the running level as a JSON file and reads such files back for a replay. A
 * loaded level clears the file name, the first write after that chooses a new one, and later
 * writes for the same level go to the same file. A write follows when the level finishes, when the
 * board reaches success or runs out of moves, or in the frame after an error was logged during
 * gameplay. The debug options switch recording on and start a recorded level again.
 */
#include "app/debug/ErrorReportFiles.h"

#include "app/debug/DebugOptions.h"
#include "board/level/LevelManager.h"
#include "board/play/BoardManager.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/data/DateText.h"
#include "engine/device/DebugOption.h"
#include "engine/storage/Files.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/signals/GameFlowSignals.h"
#include "player/GlobalSaveData.h"

ENGINE_COMPONENT(ErrorReportFiles);

using Engine::DebugOption;
using Engine::Files;

namespace {

// Names sort by their time.
std::string NewReportName(const std::string& levelId) {
  std::string time = Engine::ToText(std::chrono::floor<std::chrono::seconds>(Time::Utc()));
  std::erase_if(time, [](char letter) { return letter == ':' || letter == '-'; });
  return Format("{}-{}.json", time, levelId);
}

void ReplayReport(const std::string& name) {
  DebugOptions::RequireMenuOrLevel();
  ErrorReport::Json report = ErrorReportFiles::Read(name);
  // Copied before the report is moved into PrepareReplay, since its fields cannot be relied on
  // afterwards.
  const ErrorReport::SetUp setUp = report.setUp;
  ErrorReport::PrepareReplay(std::move(report));
  // The player's own streaks and level are overwritten before the level starts, and nothing here
  // puts them back.
  GlobalSaveData::_boosterWinStreakCount = setUp.winStreak;
  GlobalSaveData::_loseStreakCount = setUp.loseStreak;
  GlobalSaveData::SetLevelForDebug(setUp.playerLevel);
  DebugOptions::StartLevel({});
}

const DebugOption reportOptions[] = {
    DebugOption::Switch(
        "Error reports", "record", [] { return RemoteConfigs::IsReportingActive; },
        [](bool isOn) {
          RemoteConfigs::IsReportingActive = isOn;
          // A record begins when its level is created, which for the next level has already happened.
          if (GameStatus::CurrentGameState == GameState::Menu) LevelManager::Instance()->CreateLevel();
        }),
    DebugOption::Command("Error reports", "replay", "[FILE]", ReplayReport),
};

}  // namespace

void ErrorReportFiles::OnCreated() {
  Signals::Get<LevelLoaded>().AddListener(this, [this] { _fileName.clear(); });
  Signals::Get<LevelFinished>().AddListener(this, &ErrorReportFiles::Write);
  Signals::Get<BoardStateChanged>().AddListener(this, [this](BoardState, BoardState now) {
    if (now == BoardState::GameSuccess || now == BoardState::OutOfMove) Write();
  });
  // The listener may run on any thread, so it only raises the flag and leaves the writing to
  // OnFrame.
  _logListener = Log::AddListener([this](Engine::LogLevel level, const std::string&) {
    if (level == Engine::LogLevel::Error) _hasError = true;
  });
}

void ErrorReportFiles::OnDestroyed() {
  Log::RemoveListener(_logListener);
  ErrorReport::IsActiveTest = false;
}

void ErrorReportFiles::OnFrame() {
  // The exchange reads and clears the flag in one step, so an error logged meanwhile is kept for
  // the next frame. It stands first in the condition, so an error outside gameplay is dropped and
  // not written later.
  if (_hasError.exchange(false) && GameStatus::CurrentGameState == GameState::Gameplay) Write();
}

void ErrorReportFiles::Write() {
  ErrorReport::Json& report = ErrorReport::ErrorReportJson;
  if (!ErrorReport::IsRecording() || report.setUp.levelText.empty()) return;
  report.boardState = BoardManager::Instance()->BoardState;
  if (_fileName.empty()) _fileName = NewReportName(report.setUp.levelId);
  try {
    Files::Write(Files::Path(Folder) / _fileName, Engine::WriteJson(report));
    const std::vector<std::string> names = List();
    // The oldest names come first: with 23 files, i runs from 0 to 2 and three are deleted. Adding
    // to i, not subtracting from the size, keeps the unsigned numbers from wrapping when there are
    // fewer than 20.
    for (std::size_t i = 0; i + MostFiles < names.size(); ++i) Files::Delete(Files::Path(Folder) / names[i]);
  } catch (const std::exception& error) {
    Log::Warning("The error report cannot be written: {}", error.what());  // an error would ask for another report
  }
}

std::vector<std::string> ErrorReportFiles::List() { return Files::List(Folder); }

ErrorReport::Json ErrorReportFiles::Read(const std::string& name) {
  const std::vector<std::string> names = List();
  std::optional<std::string> text;
  // With neither a name nor a recorded file nothing is read, which also keeps back() from being
  // called on an empty list.
  if (!name.empty() || !names.empty()) text = Files::Read(Files::Path(Folder) / (name.empty() ? names.back() : name));
  // A name that is not in the folder is tried as a path, a relative one from the working
  // directory.
  if (!text && !name.empty()) text = Files::Read(std::filesystem::absolute(name));
  if (!text) {
    std::string message = names.empty() ? "no report has been recorded" : "takes a path, or one of";
    for (const std::string& known : names) message += " " + known;
    throw std::runtime_error(message);
  }
  ErrorReport::Json report;
  std::string error;
  if (!Engine::ReadJson(*text, report, error)) throw std::runtime_error("the report is unreadable: " + error);
  return report;
}
