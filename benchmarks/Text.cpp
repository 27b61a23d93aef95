/*
 * Measures the frame cost of text on a canvas, with labels that stay the same and labels that
 * change, and the cost of finding letters in empty pages. The label benchmarks share a screen
 * whose Frame steps the loop and then collects the draw lists, so both parts are in the time.
 */
#include <benchmark/benchmark.h>

#include "engine/base/Format.h"
#include "engine/canvas/Canvas.h"
#include "engine/draw/Drawing.h"
#include "engine/text/Label.h"
#include "engine/text/LetterPages.h"

using namespace Engine;

namespace {

// A screen with 100 labels.
struct Labels {
  Loop World;
  std::vector<Label*> All;

  Labels() {
    Camera& camera = Object::New("camera").Add<Camera>();
    Canvas& canvas = Object::New("canvas").Add<Canvas>();
    canvas.SetCamera(&camera);
    for (int i = 0; i < 100; ++i) {
      Label& label = Object::New("label", &canvas.GetObject()).Add<Label>();
      label.material = Material::Find("white-blue");
      label.text = Format("Label {}", i);
      All.push_back(&label);
    }
    // Shows the new labels once before the timing, so their first frame is not measured.
    Frame();
  }
  void Frame() {
    World.Step(0.01f);
    Drawing::Current().Collect();
  }
};

void QuietLabels(benchmark::State& state) {
  Labels labels;
  for (auto _ : state) labels.Frame();
}
BENCHMARK(QuietLabels)->Unit(benchmark::kMicrosecond);

void CountingLabels(benchmark::State& state) {
  Labels labels;
  int count = 0;
  for (auto _ : state) {
    // The count runs on across labels and frames, so no label gets a text it had before. The
    // argument is the number of labels changed and must not exceed the 100 that exist.
    for (int i = 0; i < state.range(0); ++i) labels.All[i]->text = ToText(++count);
    labels.Frame();
  }
}
BENCHMARK(CountingLabels)->Arg(1)->Arg(100)->Unit(benchmark::kMicrosecond);

// The letters of a first screen.
void NewLetters(benchmark::State& state) {
  TextLayout layout;
  layout.Read("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789.,!?/+", {});
  for (auto _ : state) {
    // New pages in each iteration, as letters found earlier would otherwise still be there. The
    // layout is read once, outside the time.
    LetterPages pages;
    for (const auto& glyph : layout.Glyphs()) pages.Find(*glyph.file, glyph.id, 0);
  }
}
BENCHMARK(NewLetters)->Unit(benchmark::kMillisecond);

}  // namespace
