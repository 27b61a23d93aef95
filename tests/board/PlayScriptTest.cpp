/*
 * Wins and loses a level through text alone. Each turn reads the dump, lets FindLink choose three
 * cells of one colour, sends them as a drag through the script and waits. It stops when the dump
 * shows an end state or after thirty turns.
 */
#include "engine/data/JsonValue.h"
#include "engine/input/Dump.h"
#include "engine/input/Script.h"
#include "support/PlayTest.h"

using Engine::JsonValue;

namespace {

// Plays with only what a script knows: the dump, and that three pieces of a colour can be linked.
class PlayScriptTest : public PlayTest {
 protected:
  static std::int64_t Number(const JsonValue& value) { return *value.AsWhole(); }

  // The positions of three connected cells of one colour.
  static std::string FindLink(const JsonValue& game, bool isWanted) {
    const std::int64_t wanted = Number(game["board"]["missions"].Items()[0]["id"]);
    const auto& cells = game["cells"].Items();
    const auto isNext = [](const JsonValue& a, const JsonValue& b) {
      const auto& from = a["cell"].Items();
      const auto& to = b["cell"].Items();
      // Comparing addresses keeps a cell from being its own neighbour. Diagonal neighbours count.
      return &a != &b && a["item"] == b["item"] && std::abs(Number(from[0]) - Number(to[0])) <= 1 &&
             std::abs(Number(from[1]) - Number(to[1])) <= 1;
    };
    std::string any;
    // Three linked cells have a middle that touches both others, so trying each cell as the middle
    // finds them. It is written after the first neighbour, which gives a path the finger can
    // follow.
    for (const JsonValue& middle : cells) {
      std::string link;
      int count = 1;
      const auto add = [&link](const JsonValue& cell) {
        for (const JsonValue& number : cell["at"].Items()) link += Format(" {}", Number(number));
      };
      for (const JsonValue& cell : cells) {
        if (!isNext(middle, cell) || count == 3) continue;
        add(cell);
        if (++count == 2) add(middle);
      }
      if (count < 3) continue;
      if ((Number(middle["item"]) == wanted) == isWanted) return link;
      // Serves as a fallback when no link has the requested kind; it stays empty if no three cells
      // connect.
      any = link;
    }
    return any;
  }

  std::string Play(bool isToWin) {
    Start("DL1");
    Engine::Script script(*World);
    script.Do("wait 1");
    for (int turn = 0; turn < 30; ++turn) {
      const JsonValue game = Engine::DumpGame();
      const std::string state = *game["board"]["state"].AsText();
      if (state == "GameSuccess" || state == "OutOfMove") return state;
      if (state == "UserControl") script.Do("drag" + FindLink(game, isToWin));
      script.Do("wait 3");
    }
    return "no end";
  }
};

TEST_F(PlayScriptTest, TouchesAloneWinALevel) { EXPECT_EQ(Play(true), "GameSuccess"); }
TEST_F(PlayScriptTest, TouchesAloneLoseALevel) { EXPECT_EQ(Play(false), "OutOfMove"); }

}  // namespace
