#include <benchmark/benchmark.h>

#include "engine/draw/Camera.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/SpriteMask.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/Window.h"
#include "engine/objects/Object.h"

using namespace Engine;

namespace {

// A full board: tiles, pieces under masks, effects, and a screen's worth of pictures above it.
void BuildBoard() {
  const auto camera = [](float size, LayerSet layers, int order) {
    Camera& made = Object::New("camera").Add<Camera>();
    made.size = size;
    made.layers = layers;
    made.drawOrder = order;
    made.clears = order == 0;
  };
  camera(11, {0, 1}, 0);
  camera(11, {5}, 1);
  const auto add = [](const char* name, Vec3 place, int order, int layer = 0) -> SpriteRenderer& {
    Object& object = Object::New(name);
    object.SetLayer(layer);
    object.GetTransform().SetPosition(place);
    SpriteRenderer& renderer = object.Add<SpriteRenderer>();
    renderer.sprite = Sprite::Find(name);
    renderer.order = order;
    return renderer;
  };
  const char* pieces[] = {"pieces/red", "pieces/green", "pieces/blue", "pieces/yellow", "pieces/purple"};
  const char* effects[] = {"effects/star", "effects/spark", "effects/puff"};
  const char* kit[] = {"kit/tile", "icons/star", "kit/badge-red"};
  for (int i = 0; i < 100; ++i) {
    const float x = static_cast<float>(i % 10) * 0.9f - 4, y = static_cast<float>(i / 10) * 0.9f - 4;
    add("board/cell", {x, y, 0.1f}, 0);
    add(pieces[i * 7 % 5], {x, y, 0.001f * x - 0.02f * y}, 20).maskMode = MaskMode::VisibleOutside;
    for (int effect = 0; effect < 3; ++effect) add(effects[effect], {x + 0.1f * effect, y, 0}, 40, 1);
    add(kit[i % 3], {x, y > 0 ? y + 6 : y - 6, 0}, 0, 5).sortingLayer = SortingLayer::UI;
  }
  SpriteMask& mask = Object::New("mask").Add<SpriteMask>();
  mask.sprite = Sprite::Find("board/mask");
  mask.GetTransform().SetPosition({-3, 3, 0});
}

}  // namespace

static void CollectBoard(benchmark::State& state) {
  Loop loop;
  BuildBoard();
  for (auto _ : state) benchmark::DoNotOptimize(Drawing::Current().Collect());
  state.counters["calls"] = Drawing::Current().Collect().CallCount();
}
BENCHMARK(CollectBoard)->Unit(benchmark::kMicrosecond);

static void DrawBoard(benchmark::State& state) {
  Loop loop;
  Window window("Knotwell", {1080, 1920}, true);
  BuildBoard();
  for (auto _ : state) {
    loop.Step(1.0f / 60);
    window.Present();
  }
}
BENCHMARK(DrawBoard)->Unit(benchmark::kMicrosecond);
