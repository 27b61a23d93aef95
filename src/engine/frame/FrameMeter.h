#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

double ThreadMilliseconds();  // the processor time of this thread, to which other programs add nothing

// Measures the processor time that the main thread spends in each frame and on what, and keeps the slowest frames. The
// engine marks its work with Part, which does nothing unless there is a meter.
class FrameMeter {
 public:
  enum class Work { Game, Layout, Assets, Drawing, Uploads, Server, Count };

  // Counts as one kind of work until it is destroyed. A part inside another does not count for that one.
  class Part {
   public:
    // The report names the part, if it takes long. `name` must live as long as the part.
    explicit Part(Work work, std::string_view name = {}) {
      if (current) Begin(work, name);
    }
    ~Part() {
      if (_meter) End();
    }
    Part(const Part&) = delete;
    Part& operator=(const Part&) = delete;

   private:
    friend class FrameMeter;
    void Begin(Work work, std::string_view name);
    void End();

    FrameMeter* _meter = nullptr;
    Part* _outer = nullptr;
    Work _work = Work::Game;
    std::string_view _name;
    double _time = 0;
  };

  // `describe` says what the player sees; it is called after a slow frame.
  explicit FrameMeter(std::function<std::string()> describe, std::function<double()> clock = ThreadMilliseconds);
  ~FrameMeter();
  FrameMeter(const FrameMeter&) = delete;
  FrameMeter& operator=(const FrameMeter&) = delete;

  static FrameMeter* Get() { return current; }
  static void BeginFrame() {
    if (current) current->EndFrame();
  }

  // Describes the slowest frames since the last report.
  std::string Report();

 private:
  struct Frame {
    double Times[static_cast<int>(Work::Count)] = {};   // ms
    std::vector<std::pair<double, std::string>> Parts;  // the long ones
    std::string Situation;

    double Of(Work work) const { return Times[static_cast<int>(work)]; }
    double Game() const { return Of(Work::Game) + Of(Work::Layout) + Of(Work::Assets); }
    double Drawing() const { return Of(Work::Drawing) + Of(Work::Uploads); }
  };
  using Total = double (Frame::*)() const;

  void CountTime();  // since the last call, for the innermost part
  void EndFrame();
  void Keep(std::vector<Frame>& slowest, Total total);

  static inline FrameMeter* current = nullptr;

  std::function<std::string()> _describe;
  std::function<double()> _clock;
  Part* _part = nullptr;
  double _counted = 0;
  Frame _frame;
  std::int64_t _frames = 0, _lateFrames = 0;
  double _gameTime = 0, _drawingTime = 0;
  std::vector<Frame> _slowestInGame, _slowestInDrawing;
};

double ResidentMegabytes();  // the memory of the process

}  // namespace Engine
