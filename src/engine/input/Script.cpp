/*
 * Plays a script of text commands against the running loop, as a player would with touches and
 * keys. Run reads lines, and Do finds the command by its first word and hands it the rest.
 * Commands report errors by throwing, and Run collects the messages and goes on with the next
 * line. Whatever takes time goes through StepFrames, which stops once the game has quit.
 * ScriptClock replaces the system clocks, so that the game's time depends on the frames and not on
 * the computer's speed.
 */
#include "engine/input/Script.h"

#include <cmath>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>
#include <stdexcept>

#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/data/Bytes.h"
#include "engine/data/DateText.h"
#include "engine/device/Application.h"
#include "engine/device/DebugPanel.h"
#include "engine/device/Keyboard.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Screen.h"
#include "engine/frame/SteppedClock.h"
#include "engine/input/Dump.h"
#include "engine/input/Seen.h"
#include "engine/input/Touches.h"
#include "engine/objects/Object.h"
#include "engine/objects/Routines.h"
#include "engine/storage/Files.h"

namespace Engine {

namespace {
constexpr int TapFrames = 4;
constexpr float DragSpeed = 40;    // units a frame
constexpr double TapTimeout = 10;  // seconds that a tap waits for its object
constexpr double LongestWait = 30 * 24 * 3600;
// Bounds the work of a drag: two positions within this distance of the origin are at most 200000
// units apart, which is 5000 frames at DragSpeed.
constexpr float LongestStroke = 1e5f;  // units

template <class... Args>
[[noreturn]] void Fail(std::string_view pattern, const Args&... args) {
  throw std::runtime_error(Format(pattern, args...));
}

// All or nothing: "10 20" gives two numbers, but "10 box" gives none, so callers can tell
// positions from names.
std::vector<float> ReadNumbers(std::string_view text) {
  std::istringstream words{std::string(text)};
  std::vector<float> numbers;
  for (float number; words >> number;) numbers.push_back(number);
  // The loop above ends with a failed read, and without this the check for leftover text would
  // fail as well.
  words.clear();
  std::string rest;
  return words >> rest ? std::vector<float>() : numbers;
}

// Any line except `type` may end with a comment.
std::string_view WithoutComment(std::string_view line) {
  if (line.starts_with("type ")) return line;
  // A `#` inside a word belongs to it: "tap Item#2" stays whole, while "tap 5 6 # start" becomes
  // "tap 5 6".
  for (std::size_t i = 0; i < line.size(); ++i)
    if (line[i] == '#' && (i == 0 || line[i - 1] == ' ' || line[i - 1] == '\t')) return Trim(line.substr(0, i));
  return line;
}

void ExpectOnScreen(Vec2 place) {
  const Vec2 screen = Screen::Current().Size();
  if (place.x < 0 || place.y < 0 || place.x > screen.x || place.y > screen.y)
    Fail("the screen ends at {} {}", screen.x, std::floor(screen.y));
}

// Creates the missing folders on the way, but not the file itself.
std::filesystem::path NewFile(std::string_view name) {
  if (name.empty()) Fail("the name of a file is missing");
  const std::filesystem::path file(name);
  if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path());
  return file;
}

void Shoot(std::string_view name) {
  const Picture picture = Drawing::Current().Shoot();
  if (picture.IsEmpty()) Fail("a screenshot needs a window");
  if (!picture.Write(NewFile(name).string())) Fail("the picture cannot be written");
}

void Dump(std::string_view name) {
  if (name == "-") {
    // Ends the line and flushes, so that a program reading the output gets the dump at once.
    std::cout << ToText(DumpGame()) << std::endl;
    return;
  }
  // The flush is part of the condition because a write error may show only when the buffer is
  // emptied.
  if (!(std::ofstream(NewFile(name)) << DumpText() << std::flush)) Fail("the file cannot be written");
}

void Write(std::string_view text) {
  if (!Keyboard::Current().IsOpen()) Fail("no text field is open");
  Keyboard::Current().Type(text);
}

void PressKey(std::string_view name) {
  Touches& touches = Touches::Current();
  Keyboard& keyboard = Keyboard::Current();
  if (name == "enter") return keyboard.IsOpen() ? keyboard.Finish() : Fail("no text field is open");
  if (name == "erase") return keyboard.IsOpen() ? keyboard.Erase() : Fail("no text field is open");
  // An open text field takes "back" for itself and cancels the input. Only without one does the
  // key reach the game.
  if (name == "back" && keyboard.IsOpen()) return keyboard.Finish(KeyboardState::Canceled);
  if (name == "back") return touches.Press(Key::Back);
  if (name == "f1") return DebugPanel::Current().Toggle();
  if (name == "g") return touches.Press(Key::G);
  if (name == "h") return touches.Press(Key::H);
  if (name == "f7") return touches.Press(Key::F7);
  if (name == "f9") return touches.Press(Key::F9);
  Fail("unknown key; the keys are back f1 f7 f9 g h enter erase");
}

double ReadSeconds(std::string_view text) {
  const std::vector<float> numbers = ReadNumbers(text);
  // Text that is not purely a number arrives here as an empty list and gets the same message.
  if (numbers.size() != 1 || numbers[0] < 0 || numbers[0] > LongestWait)
    Fail("takes a number of seconds from 0 to {}", LongestWait);
  return numbers[0];
}

void TapCommand(Script& script, std::string_view arguments) {
  if (arguments.empty()) Fail("takes a position or a name");
  const std::vector<float> numbers = ReadNumbers(arguments);
  // Exactly two numbers are a position. Anything else is a name, even "7" or "Door 2".
  numbers.size() == 2 ? script.Tap(Vec2(numbers[0], numbers[1])) : script.Tap(arguments);
}

void DragCommand(Script& script, std::string_view arguments) {
  const std::vector<float> numbers = ReadNumbers(arguments);
  if (numbers.size() < 4 || numbers.size() % 2) Fail("takes two or more positions");
  std::vector<Vec2> places;
  for (std::size_t i = 0; i < numbers.size(); i += 2) places.emplace_back(numbers[i], numbers[i + 1]);
  script.Drag(places);
}

struct Command {
  std::string_view Verb, Syntax, Help;
  ScriptCommand::Handler Handler;
};

// Created on first use, so that a ScriptCommand in any source file can add to it while static data
// is set up. The built-in commands come first, and Do takes the first match, so an added command
// cannot replace one of them.
std::vector<Command>& Commands() {
  using Text = std::string_view;
  static std::vector<Command> commands{
      {"wait", "wait SECONDS", "runs frames for this long", [](Script& s, Text text) { s.Wait(ReadSeconds(text)); }},
      {"away", "away SECONDS", "puts the game into the background for this long; no frames run meanwhile",
       [](Script& s, Text text) { s.Away(ReadSeconds(text)); }},
      {"tap", "tap X Y | NAME", "taps a position, or an object by its name or the end of its path once it is touchable",
       TapCommand},
      {"drag", "drag X Y X Y ...", "presses at the first position and releases at the last", DragCommand},
      {"key", "key NAME", "presses back, f1, f7, f9, g or h; in a text field also enter and erase",
       [](Script& s, Text text) { PressKey(text), s.StepFrames(1); }},
      {"type", "type TEXT", "types into the open text field",
       [](Script& s, Text text) { Write(text), s.StepFrames(1); }},
      {"shot", "shot FILE.png", "saves a screenshot", [](Script&, Text text) { Shoot(text); }},
      {"dump", "dump FILE.json | -", "saves the state of the game, or prints it as one line to the standard output",
       [](Script&, Text text) { Dump(text); }},
      {"quit", "quit", "ends the game", [](Script& s, Text) { Application::Current().Quit(), s.StepFrames(1); }},
  };
  return commands;
}
}  // namespace

ScriptCommand::ScriptCommand(const char* verb, const char* syntax, const char* help, Handler handler) {
  // The list keeps views of these strings and does not copy them, so they must live as long as the
  // program, as literals do.
  Commands().push_back({verb, syntax, help, handler});
}

std::string ScriptUsage() {
  constexpr std::size_t syntaxWidth = 20;
  std::string usage;
  for (const Command& command : Commands()) {
    std::string syntax(command.Syntax);
    // Pads to the column width but never cuts: "key NAME" gets 12 spaces, and a longer syntax
    // pushes its help to the right.
    syntax.resize(std::max(syntax.size(), syntaxWidth), ' ');
    usage += Format("  {} {}\n", syntax, command.Help);
  }
  return usage;
}

// Getting both services here makes sure that they exist before the first frame. The default Step
// refers to the loop, which must outlive the script.
Script::Script(Loop& loop) : Step([&loop](float seconds) { loop.Step(seconds); }), _loop(loop) {
  loop.Get<Touches>();
  loop.Get<Application>();
}

bool Script::Run(std::string_view lines) {
  std::istringstream stream{std::string(lines)};
  // Does not stop at quit, so commands left after it are reported as failures.
  return Run(stream, false);
}

bool Script::Run(std::istream& lines, bool stopsAtQuit) {
  // The result covers this call only; failures of earlier runs stay in the list.
  const std::size_t before = _failures.size();
  std::string line;
  // Quit is checked before reading, so that no further line is awaited from a stream after the
  // game has ended. Blank lines and comments count in the line numbers too.
  for (int number = 1; !(stopsAtQuit && Application::Current().HasQuit()) && std::getline(lines, line); ++number) {
    try {
      Do(Trim(line));
    } catch (const std::exception& error) {
      _failures.push_back(Format("line {}, {}: {}", number, Trim(line), error.what()));
      if (OnFailure) OnFailure(_failures.back());
    }
  }
  return _failures.size() == before;
}

void Script::Do(std::string_view line) {
  line = WithoutComment(line);
  if (line.empty()) return;
  // Comes after the check for an empty line, so blank lines and comments may follow `quit`.
  if (Application::Current().HasQuit()) Fail("the game has ended");
  // For a verb without arguments this is the length of the line, which makes the arguments below
  // empty.
  const std::size_t gap = std::min(line.find_first_of(" \t"), line.size());
  std::string verbs;
  for (const Command& command : Commands()) {
    if (command.Verb == line.substr(0, gap)) return command.Handler(*this, Trim(line.substr(gap)));
    verbs += Format(" {}", command.Verb);
  }
  Fail("unknown command; the commands are{}", verbs);
}

void Script::Away(double seconds) {
  Application& application = Application::Current();
  application.ChangeFocus(false);
  application.Pause(true);
  // Lets the game run one frame in the paused state before the time passes.
  StepFrames(1);
  // In stepped mode the date and real time jump without any waiting. The frame clocks stand still
  // in both cases, as no frame runs.
  if (Time::IsStepped())
    SkipSteppedClock(seconds);
  else
    std::this_thread::sleep_for(std::chrono::duration<double>(seconds));
  application.Pause(false);
  application.ChangeFocus(true);
  StepFrames(1);
}

void Script::StepFrames(int count) {
  for (int i = 0; i < count && !Application::Current().HasQuit(); ++i) {
    if (Time::IsStepped()) FinishPoolWork();  // so that it finishes in the same frame in every run
    Step(Frame);
  }
}

// Rounds to whole frames, so a wait shorter than half a frame runs none.
void Script::Wait(double seconds) { StepFrames(static_cast<int>(std::lround(seconds / Frame))); }

void Script::Tap(Vec2 place) {
  // Checked before the press, so that a refused tap leaves no touch behind.
  ExpectOnScreen(place);
  Touches& touches = _loop.Get<Touches>();
  touches.Press(ToScreen(place));
  StepFrames(TapFrames);
  touches.Release(ToScreen(place));
  StepFrames(1);
}

// Searches again before every frame, since objects may appear, move or vanish meanwhile. The limit
// counts frames and not real time.
void Script::Tap(std::string_view name) {
  for (int waited = 0; waited < TapTimeout / Frame; ++waited) {
    for (const Object* object : FindActive(name))
      if (const std::optional<Vec2> point = TouchablePoint(*object)) return Tap(ToScreen(*point));
    StepFrames(1);
  }
  // The time is up. The rest only finds out which reason to report.
  const std::vector<Object*> found = FindActive(name);
  if (found.empty()) Fail("there is no active object with this name");
  for (const Object* object : found)
    if (SeenRect(*object)) Fail("the object is covered or input is blocked");
  Fail("the object is not visible");
}

void Script::Drag(const std::vector<Vec2>& places) {
  // An empty list throws here. This and the next check come before the press, so a refused drag
  // leaves no touch down.
  ExpectOnScreen(places.at(0));  // the later positions may be off screen
  for (const Vec2 place : places)
    if (Length(place) > LongestStroke) Fail("a position is too far off the screen");
  Touches& touches = _loop.Get<Touches>();
  Vec2 at = ToScreen(places[0]);
  touches.Press(at);
  StepFrames(1);
  for (std::size_t i = 1; i < places.size(); ++i) {
    const Vec2 from = at, to = ToScreen(places[i]);
    // 100 units take 3 steps of 33.3 each. At least one step is needed, or two equal positions
    // would divide by zero below.
    const int steps = std::max(1, static_cast<int>(std::ceil(Distance(from, to) / DragSpeed)));
    for (int step = 1; step <= steps; ++step) {
      // Worked out from the start of the stroke each time, so that rounding errors do not add up.
      at = from + (to - from) * (static_cast<float>(step) / static_cast<float>(steps));
      touches.Move(at);
      StepFrames(1);
    }
  }
  touches.Release(at);
  StepFrames(1);
}

// Turns y around between counting from the top and from the bottom. It is its own inverse: at a
// height of 800, 300 becomes 500 and 500 becomes 300.
Vec2 Script::ToScreen(Vec2 place) const { return {place.x, _loop.Get<Screen>().Height() - place.y}; }

namespace {
constexpr const char* ClockFile = "script-clock.txt";
constexpr DateTime FirstMoment = std::chrono::sys_days(std::chrono::year(2025) / 1 / 6) + std::chrono::hours(9);
}  // namespace

ScriptClock::ScriptClock(std::optional<DateTime> start) {
  const std::optional<std::string> last = Files::Read(ClockFile);
  // A given start wins over the saved time. Without either, the clock begins at FirstMoment, so
  // successive runs continue one another's time.
  if (!start && last) start = ParseDateTime(*last);
  Time::UseSteppedClock(start.value_or(FirstMoment));
  // Uses the stepped time set above, so runs with the same start get the same seed.
  SeedUuids(static_cast<std::uint64_t>(Time::Utc().time_since_epoch().count()));
}

ScriptClock::~ScriptClock() {
  try {
    // Must run while the clock is still stepped; after UseDeviceClock, Utc would give the system's
    // date. The catch is needed because an exception that leaves a destructor ends the program.
    Files::Write(ClockFile, ToText(Time::Utc()));
  } catch (const std::exception& error) {
    Log::Error("The time of this run is lost: {}", error.what());
  }
  Time::UseDeviceClock();
  SeedUuids(std::nullopt);
}

}  // namespace Engine
