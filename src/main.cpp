// Plays the game in a window, or by a script: see Usage.
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iostream>
#include <iterator>
#include <map>
#include <optional>

#include "board/play/LevelAlone.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/data/Files.h"
#include "engine/data/Templates.h"
#include "engine/device/Application.h"
#include "engine/device/Desktop.h"
#include "engine/device/DeviceOverlay.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Window.h"
#include "engine/frame/Loop.h"
#include "engine/input/Script.h"
#include "engine/objects/Scenes.h"
#include "engine/sound/Sounds.h"

using namespace Engine;

namespace {

constexpr const char* Usage =
    R"(knotwell [--size 540x960] [--data FOLDER] [--level ID]
knotwell --script FILE [--offscreen] [--size 1080x1920] [--seed N] [--data FOLDER] [--fast] [--strict]

  --script FILE    plays what the file says, one thing a line ("-" reads the standard input):
                     wait SECONDS, tap X Y, tap NAME, drag X Y X Y ..., key back, type TEXT, shot FILE.png,
                     dump FILE.json, quit, # a comment; places are units from the upper left of a screen 1080 wide
  --offscreen      draws without a desktop
  --size WxH       pixels of the window
  --seed N         what the game draws its lots from
  --level ID       plays this level and nothing else
  --data FOLDER    where the game keeps what outlives a run; a script has a new one unless this names it
  --fast           as fast as the machine can, drawing only what a picture needs
  --strict         an error that the game logs fails the script

A script ends with 0 when everything could be done, else with 1; with 3 when --strict found errors.
)";

enum Status { Done = 0, NotDone = 1, WrongCall = 2, HadErrors = 3 };

struct Options {
  std::string script, level;
  std::filesystem::path data;
  std::optional<Vec2Int> size;
  std::uint64_t seed = 1;
  bool isOffscreen = false, isFast = false, isStrict = false, wantsHelp = false;
};

// True when the whole text was read.
template <class... Numbers>
bool Scan(const std::string& text, const char* pattern, Numbers*... into) {
  int used = 0;
  return std::sscanf(text.c_str(), pattern, into..., &used) == sizeof...(into) && !text[static_cast<std::size_t>(used)];
}

// None when the call is wrong.
std::optional<Options> ReadOptions(int count, char** words) {
  Options options;
  const std::map<std::string, bool*> switches{{"--help", &options.wantsHelp},
                                              {"--offscreen", &options.isOffscreen},
                                              {"--fast", &options.isFast},
                                              {"--strict", &options.isStrict}};
  std::map<std::string, std::string> values{{"--script", ""}, {"--level", ""}, {"--data", ""}, {"--seed", "1"}, {"--size", ""}};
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
  if (!values["--data"].empty()) options.data = std::filesystem::absolute(values["--data"]);
  if (!Scan(values["--seed"], "%lu%n", &options.seed)) return std::nullopt;
  if (values["--size"].empty()) return options;
  Vec2Int size;
  if (!Scan(values["--size"], "%dx%d%n", &size.x, &size.y)) return std::nullopt;
  if (size.x < 1 || size.y < 1 || size.x > 8192 || size.y > 8192) return std::nullopt;
  options.size = size;
  return options;
}

// The data of a script that was given none.
class PassingFolder {
 public:
  PassingFolder() { std::filesystem::remove_all(Path); }
  ~PassingFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(Path, ignored);
  }
  const std::filesystem::path Path =
      std::filesystem::temp_directory_path() / ("knotwell-script-" + std::to_string(getpid()));
};

void LoadFirstScene(const Options& options) {
  if (options.level.empty()) return Scenes::Load(Scenes::Loading);
  LevelAlone::LevelId = options.level;
  Scenes::Load(LevelAlone::Scene);
}

// The log of the run before is kept beside it.
void BeginLogFile() {
  const std::filesystem::path file = DataRoot() / "log.txt";
  std::error_code ignored;
  std::filesystem::rename(file, DataRoot() / "log-before.txt", ignored);
  Log::SetFile(file.string());
}

int Play(const Options& options) {
  BeginLogFile();
  Loop loop;
#ifndef NDEBUG
  loop.Get<Templates>().Watch();
#endif
  loop.Get<DeviceOverlay>();
  loop.Get<Sounds>().isSilent = options.isOffscreen;
  Window window("Knotwell", options.size.value_or(Vec2Int(540, 960)));
  if (!window.CanDraw()) return NotDone;
  LoadFirstScene(options);
  Desktop(loop, window).Run();
  return Done;
}

int PlayScript(const Options& options, const std::string& lines) {
  std::optional<PassingFolder> passing;
  if (options.data.empty()) SetDataRoot(passing.emplace().Path);
  Random().Seed(options.seed);
  LooksRandom().Seed(options.seed);
  std::vector<std::string> errors;
  const int listener = Log::AddListener([&errors](LogLevel level, const std::string& line) {
    if (level == LogLevel::Error) errors.push_back(line);
  });
  std::vector<std::string> failures;
  {
    const ScriptClock clock;
    Loop loop;
    Window window("Knotwell", options.size.value_or(Vec2Int(1080, 1920)));
    Desktop desktop(loop, window);
    Script script(loop);
    loop.Get<DeviceOverlay>();
    loop.Get<Sounds>().isSilent = options.isOffscreen || options.isFast;
    loop.Get<Drawing>().drawsOnlyWhenNeeded = options.isFast;
    if (!options.isFast) script.Step = [&desktop](float seconds) { desktop.StepAlone(seconds); };
    LoadFirstScene(options);
    script.Run(lines);
    failures = script.Failures();
    if (!Application::Current().HasQuit()) script.Do("quit");
  }
  Log::RemoveListener(listener);
  if (!errors.empty()) std::cerr << errors.size() << " errors:\n";
  for (const std::string& error : errors) std::cerr << "  " << error << "\n";
  for (const std::string& failure : failures) std::cerr << "Not done: " << failure << "\n";
  if (!failures.empty()) return NotDone;
  return options.isStrict && !errors.empty() ? HadErrors : Done;
}

int Run(const Options& options) {
  if (options.isOffscreen) setenv("SDL_VIDEODRIVER", "offscreen", 1);
  if (!options.data.empty()) SetDataRoot(options.data);
  if (options.script.empty()) return Play(options);

  std::ifstream file(options.script == "-" ? "/dev/stdin" : options.script);
  if (!file || std::filesystem::is_directory(options.script)) {
    std::cerr << "There is no script " << options.script << "\n";
    return WrongCall;
  }
  setenv("SDL_NO_SIGNAL_HANDLERS", "1", 1);  // nobody listens for them in a fast run
  return PlayScript(options, std::string(std::istreambuf_iterator<char>(file), {}));
}

}  // namespace

int main(int count, char** words) {
  const std::optional<Options> options = ReadOptions(count, words);
  if (!options || options->wantsHelp) {
    (options ? std::cout : std::cerr) << Usage;
    return options ? Done : WrongCall;
  }
  try {
    return Run(*options);
  } catch (const std::exception& error) {  // such as a data folder that cannot be made
    std::cerr << error.what() << "\n";
    return NotDone;
  }
}
