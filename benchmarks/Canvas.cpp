#include "engine/canvas/Canvas.h"

#include <benchmark/benchmark.h>

#include "engine/base/Log.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/SizeToContent.h"
#include "engine/canvas/Stack.h"
#include "engine/draw/Drawing.h"
#include "engine/input/Touches.h"

using namespace Engine;

namespace {

// A screen of 300 images: 20 rows in a stack, 15 images each.
struct FullScreen {
  Loop World;
  Object* List = nullptr;

  FullScreen() {
    Log::SetConsole(false);
    Camera& camera = Object::New("camera").Add<Camera>();
    Canvas& canvas = Object::New("canvas").Add<Canvas>();
    canvas.SetCamera(&camera);
    List = &Object::New("list", &canvas.GetObject());
    List->Add<Stack>().spacing = 10;
    List->Add<SizeToContent>();
    const Sprite sprites[] = {Sprite::Find("kit/popup"), Sprite::Find("kit/button-green")};
    for (int i = 0; i < 20; ++i) {
      Object& row = Object::New("row", List);
      row.GetRect().SetSize({1000, 90});
      for (int j = 0; j < 15; ++j) {
        Image& image = Object::New("image", &row).Add<Image>();
        image.sprite = sprites[j % 2];
        image.type = j % 3 ? ImageType::Simple : ImageType::Sliced;
        image.GetRect().SetAnchoredPosition({static_cast<float>(j) * 60 - 420, 0});
        image.GetRect().SetSize({58, 80});
      }
    }
    Pass();
  }
  void Pass() {
    World.Step(1.0f / 60);
    benchmark::DoNotOptimize(&Drawing::Current().Collect());
  }
};

void CanvasAtRest(benchmark::State& state) {
  FullScreen screen;
  for (auto _ : state) screen.World.Step(1.0f / 60);
}
BENCHMARK(CanvasAtRest);

void CanvasAtRestIsDrawn(benchmark::State& state) {
  FullScreen screen;
  for (auto _ : state) screen.Pass();
}
BENCHMARK(CanvasAtRestIsDrawn);

void CanvasIsScrolled(benchmark::State& state) {
  FullScreen screen;
  float y = 0;
  for (auto _ : state) {
    screen.List->GetRect().SetAnchoredY(y += 0.1f);
    screen.Pass();
  }
}
BENCHMARK(CanvasIsScrolled);

void CanvasRowChangesItsSize(benchmark::State& state) {
  FullScreen screen;
  float height = 90;
  for (auto _ : state) {
    screen.List->Child(3).GetRect().SetHeight(height = 180 - height + 1);
    screen.Pass();
  }
}
BENCHMARK(CanvasRowChangesItsSize);

void CanvasListsItsGraphicsAnew(benchmark::State& state) {
  FullScreen screen;
  for (auto _ : state) {
    screen.List->Child(3).SetLastSibling();
    screen.Pass();
  }
}
BENCHMARK(CanvasListsItsGraphicsAnew);

void CanvasFindsWhatIsTouched(benchmark::State& state) {
  FullScreen screen;
  Touches::Current().Press({5, 5});
  for (auto _ : state) screen.World.Step(1.0f / 60);
}
BENCHMARK(CanvasFindsWhatIsTouched);

}  // namespace
