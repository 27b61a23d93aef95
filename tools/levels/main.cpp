// Composes, tunes and checks the level files. docs/levels.md describes the work with it.
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <iostream>
#include <map>
#include <thread>

#include "Files.h"
#include "Tuner.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/draw/Window.h"
#include "engine/frame/Time.h"
#include "engine/storage/Files.h"

using namespace Levels;

namespace {

constexpr const char* Usage = R"(usage: levels COMMAND [--from N] [--to N] [--every N] [--games N] [--jobs N]
  compose   composes the levels whose files are missing, with rough move counts
  redo      replaces composed levels by those of their next seeds, with rough move counts
  tune      sets the move counts, and the help after losses; a composed level without a good count is composed again
  check     measures the win rates on other seeds
  check60   the same at 60 frames a second, which takes several times as long
  report    writes the plots and the table of the check into docs/
  pictures  draws the boards into build/levels/pictures/
)";

using Command = std::string (Tuner::*)(const LevelPlan&);
// "report" is not in this table because it runs once in the parent process, without a Tuner or
// jobs; main accepts and handles it by name.
const std::map<std::string, Command> Commands{{"compose", &Tuner::ComposeMissing},
                                              {"redo", &Tuner::Redo},
                                              {"tune", &Tuner::Tune},
                                              {"check", &Tuner::Check},
                                              {"check60", &Tuner::CheckAtFullRate},
                                              {"pictures", &Tuner::Photograph}};

// The board is made of singletons, so each job is a process. They take the next level from a shared counter.
bool Work(Command command, std::atomic<int>& next, int last, int step, int games) {
  Engine::Log::SetConsole(false);
  // Each job starts its clock at the same fixed instant, so the date of the run does not enter the
  // results.
  Engine::Time::UseSteppedClock(Engine::DateTime(std::chrono::hours(24 * 365 * 50)));
  Engine::SetDataRoot(SourcePath("build/levels/data"));
  const bool draws = command == &Tuner::Photograph;
  Tuner tuner(games, draws);
  std::optional<Engine::Window> window;
  // Only pictures need a window. It is declared outside the loop, so one window serves all levels
  // that this job takes.
  if (draws) window.emplace("Knotwell", Engine::Vec2Int(216, 384), true);
  bool isFine = true;
  // fetch_add returns the old value, so no two jobs get the same level. With --from 1, --every 5
  // and a last level of 12, the jobs share out 1, 6 and 11; whoever gets 16 or more stops.
  for (int number; (number = next.fetch_add(step)) <= last;) {
    const LevelPlan& plan = PlanOf(number);
    std::string line;
    // A level that throws is reported as a line and the job goes on with the next one. Only the
    // exit status of the job remembers the failure.
    try {
      line = (tuner.*command)(plan);
    } catch (const std::exception& error) {
      line = std::string("FAILED: ") + error.what();
      isFine = false;
    }
    // The whole line is formatted first and flushed at once, because the job ends with _exit,
    // which does not flush the streams. An empty result prints nothing.
    if (!line.empty())
      std::cout << Engine::Format("[{}/{}] {} {}\n", number, last, plan.KindCode(), line) << std::flush;
  }
  return isFine;
}

int RunJobs(Command command, std::map<std::string, int>& options) {
  // Ordinary memory would be copied by fork, and each job would count for itself. A shared mapping
  // stays common to all of them, so the counter has to be built in it before the first fork.
  void* shared = mmap(nullptr, sizeof(std::atomic<int>), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  if (shared == MAP_FAILED) throw std::runtime_error("Cannot share memory between the jobs");
  auto& next = *new (shared) std::atomic<int>(options["--from"]);
  const int last = std::min(options["--to"], LevelCount);
  for (int job = 0; job < options["--jobs"]; ++job) {
    const pid_t child = fork();
    if (child == -1) throw std::runtime_error("Cannot start a job");
    // _exit keeps the child from returning into main and from running the exit handlers it
    // inherited from the parent.
    if (child == 0) _exit(Work(command, next, last, options["--every"], options["--games"]) ? 0 : 1);
  }
  bool isFine = true;
  // wait returns -1 once no child is left, which ends the loop. A status other than 0 means a
  // failed level or a signal, and either makes the whole run fail. After a crash the other jobs
  // still take the remaining levels.
  for (int status = 0; wait(&status) > 0;) {
    if (WIFSIGNALED(status)) std::cerr << "A job crashed; its level is not done\n";
    isFine &= status == 0;
  }
  return isFine ? 0 : 1;
}

}  // namespace

// The drivers are set here, before any fork, so that the jobs inherit them and need neither a
// screen nor a sound device.
int main(int argc, char** argv) try {
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  // hardware_concurrency may return 0 when the number is unknown; at least one job must start.
  const int cores = static_cast<int>(std::max(std::thread::hardware_concurrency(), 1u));
  std::map<std::string, int> options{
      {"--from", 1}, {"--to", LevelCount}, {"--every", 1}, {"--games", 320}, {"--jobs", cores}};
  const std::string name = argc > 1 ? argv[1] : "";
  // An even argc means the program, a command and complete pairs: "levels tune --from 3" has 4.
  bool isValid = argc % 2 == 0 && (Commands.contains(name) || name == "report");
  // atoi gives 0 for text that is no number, so this refuses it along with zero and negative
  // values. A step of at least 1 is what lets the loop in Work end.
  for (int i = 2; isValid && i < argc; i += 2)
    isValid = options.contains(argv[i]) && (options[argv[i]] = std::atoi(argv[i + 1])) > 0;
  if (!isValid) {
    std::cerr << Usage;
    return 2;
  }
  if (name != "report") return RunJobs(Commands.at(name), options);
  WriteReport();
} catch (const std::exception& error) {
  std::cerr << error.what() << '\n';
  return 1;
}
