/*
 * Measures a frame of a busy particle scene, first by itself and then with its draw lists. Both
 * benchmarks build the same scene, whose constructor runs it for a while, so the timed steps meet
 * effects already under way.
 */
#include <benchmark/benchmark.h>

#include "engine/base/Log.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Drawing.h"
#include "engine/objects/Object.h"
#include "engine/particles/ParticleSystem.h"

using namespace Engine;

namespace {

// Ten effects with all that a busy one has: 2,000 particles at any time.
struct Fireworks {
  Loop World;
  Fireworks() {
    Log::SetConsole(false);
    Object::New("camera").Add<Camera>().size = 10;
    for (int i = 0; i < 10; ++i) {
      ParticleSystem& system = Object::New("effect").Add<ParticleSystem>();
      system.looping = true;
      // Ten effects at 200 a second start 2,000 particles each second, so the number alive also
      // depends on how long a particle lives, which is not set here.
      system.emission.rateOverTime = 200;
      system.startSpeed = {1, 4};
      system.startRotation = {0, 360};
      system.startSize = 0.3f;
      system.gravity = 3;
      system.speedLimit = {true, 0.5f, 0.1f};
      system.rotationOverLifetime = {-180, 180};
      // White up to 60% of the lifetime, then a fade to clear over the last 40%.
      system.colorOverLifetime = Gradient({{0, Color::White}, {0.6f, Color::White}, {1, Color::Clear}});
      system.sizeOverLifetime = Curve({{0, 0.5f, 2, 2}, {0.3f, 1, 0, 0}, {1, 0, 0, 0}});
      system.sprites = {Sprite::Find("effects/star"), Sprite::Find("effects/spark")};
      system.Play();
    }
    // Without this the first timed frames would have few particles and pull the average down.
    World.Run(2);
  }
};

void ParticlesFly(benchmark::State& state) {
  Fireworks show;
  for (auto _ : state) show.World.Step(1.0f / 60);
}
BENCHMARK(ParticlesFly);

void ParticlesFlyAndAreDrawn(benchmark::State& state) {
  Fireworks show;
  for (auto _ : state) {
    show.World.Step(1.0f / 60);
    benchmark::DoNotOptimize(&Drawing::Current().Collect());
  }
}
BENCHMARK(ParticlesFlyAndAreDrawn);

}  // namespace
