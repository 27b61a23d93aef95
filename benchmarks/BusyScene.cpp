// The engine's reference scene: 1,500 sprites, 40 labels and 2,000 particles.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iostream>

#include "engine/base/Log.h"
#include "engine/canvas/Canvas.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Screen.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/Window.h"
#include "engine/frame/Time.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/text/Label.h"

using namespace Engine;

namespace {

// Two of every three sprites move, and every label changes in each frame.
class BusyScene {
 public:
  explicit BusyScene(Loop& loop) : _loop(loop) {
    Log::SetConsole(false);
    Screen::Current().SetWindow({1080, 1920});
    Camera& camera = Object::New("camera").Add<Camera>();
    camera.size = 22;
    camera.clears = true;
    AddSprites();
    AddLabels(camera);
    for (int i = 0; i < 10; ++i) AddEffect({static_cast<float>(i) - 5, 0});
  }

  void Step() {
    const auto time = static_cast<float>(Time::Now());
    for (std::size_t i = 0; i < _moved.size(); ++i)
      _moved[i]->SetLocalPosition(PlaceOf(i / 2) + Vec3(0, 0.2f * std::sin(3 * time + static_cast<float>(i))));
    for (std::size_t i = 0; i < _labels.size(); ++i) _labels[i]->text = Format("Score {}", Time::Frame() + i);
    _loop.Step(1.0f / 60);
  }

  int ParticleCount() const {
    int count = 0;
    for (const ParticleSystem* effect : _effects) count += effect->Count();
    return count;
  }

 private:
  // Nearer rows lie over farther ones, as on a board.
  static Vec3 PlaceOf(std::size_t cell) {
    const float x = static_cast<float>(cell % 20) - 9.5f, y = static_cast<float>(cell / 20) - 12;
    return {x, y, 0.001f * x - 0.02f * y};
  }

  void AddSprites() {
    const char* pieces[] = {"pieces/red", "pieces/green", "pieces/blue", "pieces/yellow", "pieces/purple"};
    const char* marks[] = {"effects/star", "icons/star", "kit/badge-red"};
    for (std::size_t cell = 0; cell < 500; ++cell) {
      int order = 0;
      for (const char* name : {"board/cell", pieces[cell * 7 % 5], marks[cell % 3]}) {
        SpriteRenderer& shown = Object::New(name).Add<SpriteRenderer>();
        shown.sprite = Sprite::Find(name);
        shown.order = order++;
        shown.GetTransform().SetLocalPosition(PlaceOf(cell));
        if (shown.order > 0) _moved.push_back(&shown.GetTransform());
      }
    }
  }

  void AddLabels(Camera& camera) {
    Canvas& canvas = Object::New("canvas").Add<Canvas>();
    canvas.SetCamera(&camera);
    const char* looks[] = {"white-blue", "white-brown", "white-green", "brown"};
    for (int i = 0; i < 40; ++i) {
      Label& label = Object::New("label", &canvas.GetObject()).Add<Label>();
      label.material = Material::Find(looks[i % 4]);
      label.GetRect().SetSize({260, 60});
      label.GetRect().SetAnchoredPosition(Vec2Int(i % 4 * 260 - 390, i / 4 * 170 - 800));
      _labels.push_back(&label);
    }
  }

  // Adds an effect that uses most features and has 200 live particles.
  void AddEffect(Vec3 place) {
    ParticleSystem& effect = Object::New("effect").Add<ParticleSystem>();
    effect.GetTransform().SetLocalPosition(place);
    effect.order = 10;
    effect.looping = effect.prewarm = true;
    effect.emission.rateOverTime = 200;
    effect.startSpeed = {1, 4};
    effect.startRotation = {0, 360};
    effect.startSize = 0.3f;
    effect.gravity = 3;
    effect.speedLimit = {true, 0.5f, 0.1f};
    effect.rotationOverLifetime = {-180, 180};
    effect.colorOverLifetime = Gradient({{0, Color::White}, {0.6f, Color::White}, {1, Color::Clear}});
    effect.sizeOverLifetime = Curve({{0, 0.5f, 2, 2}, {0.3f, 1, 0, 0}, {1, 0, 0, 0}});
    effect.sprites = {Sprite::Find("effects/star"), Sprite::Find("effects/spark")};
    effect.Play();
    _effects.push_back(&effect);
  }

  Loop& _loop;
  std::vector<Transform*> _moved;
  std::vector<Label*> _labels;
  std::vector<ParticleSystem*> _effects;
};

// The CPU time of one frame, up to and including the draw list.
void BusySceneFrame(benchmark::State& state) {
  Loop loop;
  BusyScene scene(loop);
  for (auto _ : state) {
    scene.Step();
    benchmark::DoNotOptimize(&Drawing::Current().Collect());
  }
  const DrawList& list = Drawing::Current().Collect();
  state.counters["draw calls"] = list.CallCount();
  state.counters["things drawn"] = list.ItemCount();
  state.counters["particles"] = scene.ParticleCount();
}
BENCHMARK(BusySceneFrame)->Unit(benchmark::kMillisecond);

constexpr const char* FirstFrameOnly = "KNOTWELL_FIRST_FRAME_ONLY";

// Draws the first frame, prints the peak memory in kilobytes, and exits the process.
[[noreturn]] void DrawFirstFrame() {
  Loop loop;
  Window window("Knotwell", {1080, 1920});
  BusyScene scene(loop);
  Drawing::Current().drawsOnlyWhenNeeded = true;
  scene.Step();
  const bool isDrawn = !Drawing::Current().Shoot().IsEmpty();
  std::ifstream status("/proc/self/status");
  for (std::string word; isDrawn && status >> word;)
    if (word == "VmHWM:" && status >> word) std::cout << word << std::endl;
  std::_Exit(0);
}

// Measured in a new process with nothing loaded. Without a GPU, time and memory include the software renderer.
void BusySceneFirstFrame(benchmark::State& state) {
  if (std::getenv(FirstFrameOnly)) DrawFirstFrame();
  const std::string command =
      Format("{}=1 /proc/{}/exe --benchmark_filter=BusySceneFirstFrame 2>/dev/null", FirstFrameOnly, getpid());
  double kilobytes = 0;
  for (auto _ : state) {
    const std::unique_ptr<FILE, int (*)(FILE*)> child(popen(command.c_str(), "r"), pclose);
    if (!child || std::fscanf(child.get(), "%lf", &kilobytes) != 1) return state.SkipWithError("nothing was drawn");
  }
  state.counters["most memory, MB"] = kilobytes / 1024;
}
BENCHMARK(BusySceneFirstFrame)->UseRealTime()->Iterations(3)->Unit(benchmark::kMillisecond);

}  // namespace
