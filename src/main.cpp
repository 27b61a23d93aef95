// The entry point: runs the game in a window or under a script. See Usage.
#include <SDL.h>
#include <malloc.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <map>
#include <optional>
#include <random>

#include "app/game/ChooseServer.h"
#include "app/game/GameDump.h"
#include "app/game/GameStartUp.h"
#include "engine/assets/AssetWatch.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/data/DateText.h"
#include "engine/device/Application.h"
#include "engine/device/Desktop.h"
#include "engine/device/DeviceOverlay.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Window.h"
#include "engine/frame/FrameMeter.h"
#include "engine/frame/Loop.h"
#include "engine/input/Script.h"
#include "engine/objects/Scenes.h"
#include "engine/sound/Sounds.h"
#include "engine/storage/DataFolderClaim.h"
#include "engine/storage/Files.h"
#include "guidance/tutorials/TutorialManager.h"
#include "sdk/core/remote_config/LocalRemoteConfigPlatform.h"

using namespace Engine;

namespace {

// Ends with the heading of the commands, because main prints ScriptUsage() directly behind it.
constexpr const char* Usage =
    R"(knotwell [--size 540x960] [--data FOLDER] [--server ADDRESS] [--level ID] [--remote FILE] [--debug] [...]
knotwell --script FILE [--offscreen] [--size 1080x1920] [--seed N] [--date TIME] [--fast | --live] [--strict] [...]

  --size WxH       size of the window in pixels
  --data FOLDER    folder for saves and logs; without it scripts and --level use an empty temporary folder
  --server ADDRESS joins a server that ./serve has started; "none" plays without a network. An address with http works
                   on this machine, in its network and in a VPN; any other needs https. Whoever runs a server can
                   change the games that are played on it, so join those of people you trust
  --level ID       starts in this level, as a player who has come that far
  --remote FILE    a JSON object of remote config values that override the built-in ones
  --debug          enables the debug panel (F1) and the debug keys, and uses changed templates and art at once
  --no-tutorials   starts on the home page and shows no tutorial or announcement
  --script FILE    runs the commands in the file; "-" runs each line of the standard input as it arrives
  --offscreen      draws without a desktop
  --seed N         seed of the random generator
  --date TIME      date and time at which the script starts, such as 2026-03-07T18:00:00
  --live           runs on the device's clocks and lets other threads work beside the frames, as for a player
  --fast           runs as fast as possible and draws only the frames that a screenshot needs
  --strict         fails the script when the game logs an error

A script exits with 0 when all its lines succeeded, with 1 when one failed, and with 3 when --strict found errors.
Positions are measured from the upper left of a screen that is 1080 units wide. # starts a comment. The commands:

)";

// The exit codes of the process. InvalidArguments also covers a remote config file that cannot be
// read and a script that cannot be opened.
enum Status { Done = 0, NotDone = 1, InvalidArguments = 2, HadErrors = 3 };

// An empty string, path or optional means that the option was not given. Run and the two play
// functions then choose the default.
struct Options {
  std::string script, level, server;
  std::filesystem::path data, remote;
  std::optional<DateTime> date;
  std::optional<Vec2Int> size;
  std::uint64_t seed = 1;
  bool isOffscreen = false, isFast = false, isStrict = false, isLive = false, isDebug = false;
  bool skipsTutorials = false, wantsHelp = false;
};

// Returns true when the pattern matches the whole text.
template <class... Numbers>
bool Scan(const std::string& text, const char* pattern, Numbers*... into) {
  // The pattern must end in %n, which stores how many characters were read and is not counted in
  // the result of sscanf. "540x960" gives 2 numbers and used = 7, the end of the text. "540x960px"
  // also gives 2, but text[7] is 'p', so it is refused.
  int used = 0;
  return std::sscanf(text.c_str(), pattern, into..., &used) == sizeof...(into) && !text[static_cast<std::size_t>(used)];
}

// Returns nothing when the arguments are invalid.
std::optional<Options> ReadOptions(int count, char** words) {
  Options options;
  // Each name points at its flag in the local options, which lets the loop below set it without a
  // branch per switch.
  const std::map<std::string, bool*> switches{
      {"--help", &options.wantsHelp}, {"--offscreen", &options.isOffscreen},
      {"--debug", &options.isDebug},  {"--no-tutorials", &options.skipsTutorials},
      {"--fast", &options.isFast},    {"--strict", &options.isStrict},
      {"--live", &options.isLive}};
  std::map<std::string, std::string> values{{"--script", ""}, {"--level", ""}, {"--data", ""},   {"--seed", "1"},
                                            {"--size", ""},   {"--date", ""},  {"--remote", ""}, {"--server", ""}};
  // A named option takes the next word whatever it looks like, so "--level --fast" asks for a
  // level called "--fast". A missing or empty value and an unknown word make the arguments
  // invalid. When an option is repeated, the last value wins.
  for (int i = 1; i < count; ++i) {
    if (const auto found = switches.find(words[i]); found != switches.end())
      *found->second = true;
    else if (const auto named = values.find(words[i]); named != values.end() && i + 1 < count && *words[i + 1])
      named->second = words[++i];
    else
      return std::nullopt;
  }
  options.script = values["--script"];
  options.level = values["--level"];
  options.server = values["--server"];
  if (!options.server.empty() && options.server != "none" && !options.server.starts_with("http")) return std::nullopt;
  if (!values["--data"].empty()) options.data = std::filesystem::absolute(values["--data"]);
  if (!values["--remote"].empty()) options.remote = std::filesystem::absolute(values["--remote"]);
  if (!values["--date"].empty() && !(options.date = ParseDateTime(values["--date"]))) return std::nullopt;
  if (!Scan(values["--seed"], "%lu%n", &options.seed)) return std::nullopt;
  // A live run follows the device's clocks, which rules out both a chosen date and a faster pace.
  if (options.isLive && (options.isFast || options.date)) return std::nullopt;
  // Without a size the optional stays empty: a script then gets 1080x1920, while Play hands the
  // window a size of zero.
  if (values["--size"].empty()) return options;
  Vec2Int size;
  if (!Scan(values["--size"], "%dx%d%n", &size.x, &size.y)) return std::nullopt;
  if (size.x < 1 || size.y < 1 || size.x > 8192 || size.y > 8192) return std::nullopt;
  options.size = size;
  return options;
}

// A temporary data folder for a script or a single level that runs without --data.
class TemporaryFolder {
 public:
  // Process ids are used again, so an earlier run that was cut off may have left a folder of this
  // name. Path is already set here, since members are initialized before the constructor's body
  // runs.
  TemporaryFolder() { std::filesystem::remove_all(Path); }
  ~TemporaryFolder() {
    // The overload with an error code does not report failures by throwing; an exception that
    // leaves a destructor would end the program.
    std::error_code ignored;
    std::filesystem::remove_all(Path, ignored);
  }
  const std::filesystem::path Path =
      std::filesystem::temp_directory_path() / ("knotwell-script-" + std::to_string(getpid()));
};

// Needs a living Loop, so both callers create theirs first. The settings come before the load, so
// that the first scene already finds them.
void LoadFirstScene(const Options& options) {
  DebugPanel::Current().IsAllowed = options.isDebug;
  if (options.isDebug) Loop::Of<AssetWatch>();
  TutorialManager::AreTutorialsDisabled = options.skipsTutorials;
  GameStartUp::FirstLevelId = options.level;
  ChooseServer(Loop::Current(), options.server);
  Scenes::Load(Scenes::Loading);
}

// Says why the game cannot start. A player who has clicked on an icon sees no console.
void TellPlayer(const Options& options, const std::string& text) {
  std::cerr << text << "\n";
  // The box waits for a click, which would hold up a script or a run without a desktop.
  if (options.script.empty() && !options.isOffscreen)
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Knotwell", text.c_str(), nullptr);
}

// Run has to set the data root before this, because the log file is opened there.
int Play(const Options& options) {
  std::signal(SIGPIPE, SIG_IGN);  // the game goes on when nobody reads its warnings any more
  VisualRandom().Seed(std::random_device{}());
  Log::SetFile((DataRoot() / "log.txt").string());
  if (!options.isDebug) Log::SetConsole(true, LogLevel::Warning);
  Loop loop;
  loop.Get<DeviceOverlay>();
  loop.Get<Sounds>().isSilent = options.isOffscreen;
  Window window("Knotwell", options.size.value_or(Vec2Int()));
  // A window that can draw but is on no desktop is accepted just for --offscreen. The check comes
  // before the first scene is loaded.
  if (!window.CanDraw() || (!window.IsOnDesktop() && !options.isOffscreen)) {
    TellPlayer(options, window.CanDraw() ? "Knotwell needs a desktop to show its window on."
                                         : "Knotwell cannot draw: the graphics driver offers no OpenGL ES 3.");
    return NotDone;
  }
  LoadFirstScene(options);
  Desktop(loop, window).Run();
  return Done;
}

int PlayScript(const Options& options, std::istream& lines) {
  // Both generators get the same given seed, so that a script can be repeated; Play seeds the
  // visual one differently on each start.
  Random().Seed(options.seed);
  VisualRandom().Seed(options.seed);
  std::vector<std::string> errors;
  // The listener holds a reference to the local list, so it must be removed before this function
  // returns.
  const int listener = Log::AddListener([&errors](LogLevel level, const std::string& line) {
    if (level == LogLevel::Error) errors.push_back(line);
  });
  bool hasFailed = false;
  {
    // The inner block ends the game before the errors are counted, so those logged during the
    // shutdown are included. Destruction runs backwards, which keeps the clock alive until the
    // loop is gone.
    std::optional<ScriptClock> clock;
    if (!options.isLive) clock.emplace(options.date);
    Loop loop;
    Window window("Knotwell", options.size.value_or(Vec2Int(1080, 1920)));
    Desktop desktop(loop, window);
    Script script(loop);
    loop.Get<DeviceOverlay>();
    loop.Get<Sounds>().isSilent = options.isOffscreen || options.isFast;
    loop.Get<Drawing>().drawsOnlyWhenNeeded = options.isFast;
    // A fast run keeps the script's own step; otherwise the desktop steps the frames and its input
    // is left out.
    if (!options.isFast) script.Step = [&desktop](float seconds) { desktop.StepWithoutInput(seconds); };
    LoadFirstScene(options);
    script.OnFailure = [](const std::string& failure) { std::cerr << "Not done: " << failure << "\n"; };
    hasFailed = !script.Run(lines, options.script == "-");
    // Also reached after a failed line, so the game still gets its regular end unless the script
    // has quit already.
    if (!Application::Current().HasQuit()) script.Do("quit");
  }
  Log::RemoveListener(listener);
  if (!errors.empty()) std::cerr << errors.size() << " errors:\n";
  for (const std::string& error : errors) std::cerr << "  " << error << "\n";
  // A failed line outranks logged errors: with both, a strict run returns 1 and not 3.
  if (hasFailed) return NotDone;
  return options.isStrict && !errors.empty() ? HadErrors : Done;
}

int Run(const Options& options) {
  // SDL reads this variable when its video part starts, so it must be set before a window is
  // created.
  if (options.isOffscreen) setenv("SDL_VIDEODRIVER", "offscreen", 1);
  // Declared before the claim and therefore destroyed after it: the folder is deleted once the
  // claim on it has ended.
  std::optional<TemporaryFolder> temporary;
  // A given folder wins over the temporary one, also for scripts. With neither --data, --script
  // nor --level, the data root is left as it is.
  if (!options.data.empty())
    SetDataRoot(options.data);
  else if (!options.script.empty() || !options.level.empty())
    SetDataRoot(temporary.emplace().Path);
  const DataFolderClaim claim;
  if (claim.IsHeldByAnother()) {
    TellPlayer(options, "Knotwell is already running with the data in " + DataRoot().string());
    return NotDone;
  }
  if (!options.remote.empty()) try {
      LocalRemoteConfigPlatform::Overrides = LocalRemoteConfigPlatform::ReadFile(options.remote);
    } catch (const std::exception& error) {
      std::cerr << "Cannot read " << options.remote.string() << ": " << error.what() << "\n";
      return InvalidArguments;
    }
  std::optional<FrameMeter> meter;
  if (options.isLive || options.isDebug) meter.emplace(OpenScreens);
  if (options.script.empty()) return Play(options);

  setenv("SDL_NO_SIGNAL_HANDLERS", "1", 1);  // a fast run does not poll SDL's events
  setenv("LC_ALL", "C", 0);                  // a script runs the same in each country, unless LC_ALL names one
  if (options.script == "-") return PlayScript(options, std::cin);
  std::ifstream file(options.script);
  // On Linux, opening a directory as a file can succeed, so the stream's state alone does not show
  // the mistake.
  if (!file || std::filesystem::is_directory(options.script)) {
    std::cerr << "There is no script " << options.script << "\n";
    return InvalidArguments;
  }
  return PlayScript(options, file);
}

}  // namespace

int main(int count, char** words) {
  // Larger blocks go back to the system when they are freed. By default the allocator learns to keep them, such as the
  // pictures of the atlas and the 16 MB that the server takes for a password hash.
  mallopt(M_MMAP_THRESHOLD, 1 << 20);
  // The two limits are 1 MiB and 16 MiB. Setting them also turns off the allocator's automatic
  // adjustment.
  mallopt(M_TRIM_THRESHOLD, 16 << 20);
  const std::optional<Options> options = ReadOptions(count, words);
  // Requested help goes to the standard output with status 0; invalid arguments print the same
  // text as an error with status 2.
  if (!options || options->wantsHelp) {
    (options ? std::cout : std::cerr) << Usage << ScriptUsage();
    return options ? Done : InvalidArguments;
  }
  try {
    return Run(*options);
  } catch (const std::exception& error) {  // such as a data folder that cannot be made
    TellPlayer(*options, error.what());
    return NotDone;
  }
}
