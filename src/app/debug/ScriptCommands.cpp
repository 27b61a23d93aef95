// The script commands that need the game: debug and autoplay.
#include <stdexcept>

#include "app/debug/autoplay/AutoPlayer.h"
#include "board/play/BoardManager.h"
#include "engine/base/Text.h"
#include "engine/device/Application.h"
#include "engine/device/DebugOption.h"
#include "engine/input/Script.h"
#include "foundation/managers/GameStatus.h"
#include "ui/framework/UIFrameHelper.h"

using Engine::DebugOption;
using Engine::DebugPanel;
using Engine::Script;

namespace {

// This makes 1200 frames. UseDebugOption waits that long for an option to become ready, and
// AutoPlay accepts as many frames without a move.
constexpr int TimeoutFrames = 20 * 60;

// Groups that hold nothing but lines are left out. Each group begins with a line break, so the
// list can directly follow the error message.
std::string ListOptions(DebugPanel& panel) {
  std::string list;
  for (const DebugPanel::Group& group : panel.Groups()) {
    std::string names;
    for (const DebugPanel::Item& item : group.Items)
      if (!item->IsLine()) names += " " + item->title;
    if (!names.empty()) list += Format("\n  {}:{}", group.Title, names);
  }
  return list;
}

void UseDebugOption(Script& script, std::string_view arguments) {
  DebugPanel& panel = DebugPanel::Current();
  DebugOption::AddAllTo(panel);
  // Without a blank the search gives npos, which min turns into the length, so the value becomes
  // empty and substr does not throw. For "moves 12" the gap is 5 and the trimmed value is "12".
  const std::size_t gap = std::min(arguments.find_first_of(" \t"), arguments.size());
  for (int waited = 0;; ++waited) {
    try {
      const GameState state = GameStatus::CurrentGameState;
      DebugOption::Require(state != GameState::None && state != GameState::Loading, "the game is still loading");
      const DebugPanel::Item item = panel.Find(arguments.substr(0, gap));
      if (!item || item->IsLine()) throw std::runtime_error("unknown option; the options are" + ListOptions(panel));
      item->Use(Engine::Trim(arguments.substr(gap)));
      // Gives the game one frame to act on the option before the script goes on.
      return script.StepFrames(1);
    } catch (const DebugOption::NotReady&) {
      // Only NotReady is waited out, and after the last attempt its own message reaches the
      // script. Other errors, such as an unknown option, leave the loop at once.
      if (waited == TimeoutFrames) throw;
      script.StepFrames(1);
    }
  }
}

void AutoPlay(Script& script, std::string_view arguments) {
  constexpr int longestLink = 8, mostMoves = 1000;
  if (!arguments.empty()) throw std::runtime_error("takes no value");
  AutoPlayer player(Engine::Loop::Current());
  // Frames go through the script here, in place of the player's default of stepping the loop
  // directly.
  player.StepFrame = [&script] { script.StepFrames(1); };
  player.Strategy = Strategies::ForTheMissions(longestLink);
  for (int idleFrames = 0; !Engine::Application::Current().HasQuit(); ++idleFrames) {
    const bool isInLevel = GameStatus::CurrentGameState == GameState::Gameplay;
    const BoardState state = isInLevel ? BoardManager::Instance()->BoardState : BoardState::None;
    if (state == BoardState::GameSuccess || state == BoardState::OutOfMove) return;
    // Once the end of the level has begun no more moves are expected, so it gets 7200 frames where
    // an idle board gets 1200.
    if (LevelEnd::HasBegun(state) ? idleFrames > 6 * TimeoutFrames : idleFrames > TimeoutFrames)
      throw std::runtime_error(isInLevel
                                   ? Format("no move is possible; the board is in state {}", Engine::EnumName(state))
                                   : "no level is running");
    if (player.Moves == mostMoves) throw std::runtime_error(Format("the level is not over after {} moves", mostMoves));
    // The tap has already stepped two frames. The idle count still grows, so a control that never
    // goes away ends in the timeout.
    if (player.TapTutorialControl()) continue;
    if (state == BoardState::UserControl && UIFrameHelper::CanUserGiveInput() && player.Move()) idleFrames = 0;
    script.StepFrames(1);
  }
}

const Engine::ScriptCommand debugCommand("debug", "debug NAME [VALUE]",
                                         "uses an option of the debug panel; an unknown name lists all of them",
                                         UseDebugOption);
const Engine::ScriptCommand autoplayCommand("autoplay", "autoplay",
                                            "plays the running level until it is won or out of moves", AutoPlay);

}  // namespace
