/*
 * Draws particle effects as a sheet with one row per template and one column per moment. Each
 * effect is copied onto a stage of its own, either a canvas or a piece of board, and simulated in
 * steps of a sixtieth of a second. Time runs on from one column to the next, so a row shows a
 * single continuous run. At each moment the window is shot and its central square is pasted into
 * the sheet. The stage and its camera are destroyed before the next row begins.
 */
#include <iostream>

#include "Preview.h"
#include "engine/assets/Templates.h"
#include "engine/canvas/Canvas.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/Window.h"
#include "engine/particles/ParticleGraphic.h"
#include "engine/particles/ParticleSystem.h"

using namespace Engine;

namespace {

// Turns the --cell option, given in pixels of the art, into world units: the default of 400 shows
// 4 units.
constexpr int PixelsPerUnit = 100;
constexpr float CellSize = 1.024f;

// Adds part of a full board, so that effects are seen against their real background.
void AddBoard(Object& parent, float across, const std::string& piece) {
  const char* pieces[] = {"red", "blue", "yellow", "green", "purple"};
  // Enough cells to each side to fill the view: 4 units across give a reach of 2, hence 5 cells or
  // 5.12 units.
  const int reach = static_cast<int>(across / 2 / CellSize + 1);
  const auto add = [&parent](const std::string& sprite, int x, int y, int order) {
    SpriteRenderer& shown = Object::New("cell", &parent).Add<SpriteRenderer>();
    shown.sprite = Sprite::Find(sprite);
    shown.order = order;
    shown.GetTransform().SetPosition({static_cast<float>(x) * CellSize, static_cast<float>(y) * CellSize, 0});
  };
  for (int y = -reach; y <= reach; ++y)
    for (int x = -reach; x <= reach; ++x) {
      add((x + y) % 2 ? "board/cell-dark" : "board/cell-light", x, y, 0);
      // Neighbours in a row differ by 1 and those in a column by 2, so no two touching sides have
      // the same colour. The 50 is a multiple of 5 that keeps the index from going negative left
      // of and below the centre. The centre itself stays free unless a piece is asked for.
      if (x || y)
        add(std::string("pieces/") + pieces[(x + 2 * y + 50) % 5], x, y, 30);
      else if (!piece.empty())
        add("pieces/" + piece, x, y, 56);  // drawn on top, like a linked piece
    }
}

// Returns how long the effect is visible, in seconds.
float LengthOf(const std::vector<ParticleSystem*>& systems) {
  // The longest system counts: its highest delay plus its highest lifetime, divided by its speed,
  // so 0.2 s and 0.8 s at speed 2 give 0.5 s. A looping system counts 1 in place of the lifetime.
  // The minimum keeps the length above zero, as the default speed divides by it.
  float length = 0.1f;
  for (const ParticleSystem* system : systems)
    length = std::max(length, (system->startDelay.High() + (system->looping ? 1 : system->startLifetime.High())) /
                                  system->simulationSpeed);
  return length;
}

// Copies the central square of a picture to the sheet, leaving a thin gap to the next one.
void Paste(const Picture& from, Picture& to, int x, int y) {
  // For a shot of 160 by 320 the side is 158. The copy skips one column at the left and starts at
  // row 81, leaving two pixels free at the right and bottom of the cell. A pixel has 4 bytes.
  const int side = from.width - 2;
  for (int row = 0; row < side; ++row)
    std::copy_n(from.At(1, row + (from.height - side) / 2), side * 4, to.At(x, y + row));
}

}  // namespace

Picture DrawEffects(const std::vector<std::string>& templates, Options& options) {
  const int frames = std::stoi(options["--frames"]);
  const float shown = (options["--cell"].empty() ? 400 : std::stof(options["--cell"])) / PixelsPerUnit;
  const int side = std::stoi(options["--side"]);
  Window window("Preview", {side, side * 2}, true);
  window.Measure();
  Picture sheet(side * frames, side * static_cast<int>(templates.size()));
  Loop& loop = Loop::Current();

  for (std::size_t row = 0; row < templates.size(); ++row) {
    const Ref<Object> prototype = Templates::Find(templates[row]);
    // An unknown template gives up the whole sheet; main turns the empty picture into a failing
    // exit code.
    if (!prototype) return {};
    Object& stage = Object::New("stage");
    Camera& camera = AddCamera(shown, {0.96f, 0.88f, 0.74f, 1});
    Object* parent = &stage;
    // Effects with a ParticleGraphic are drawn on a canvas and get no board. The scale makes
    // `shown` units of 100 pixels fill the width of the canvas, so both kinds appear at the same
    // size.
    if (prototype->GetInChildren<ParticleGraphic>(true)) {
      Canvas& canvas = Object::New("canvas", &stage).Add<Canvas>();
      canvas.SetCamera(&camera);
      parent = &Object::New("zoom", &canvas.GetObject());
      parent->GetTransform().SetLocalScale(canvas.Width() / PixelsPerUnit / shown);
    } else {
      AddBoard(stage, shown, options["--piece"]);
    }
    Object& effect = prototype->Copy(parent);
    const auto systems = effect.GetAllInChildren<ParticleSystem>();
    const float length = options["--seconds"].empty() ? LengthOf(systems) : std::stof(options["--seconds"]);
    std::cout << row + 1 << " " << templates[row] << " " << length << " s\n";
    // A system that emits by distance shows nothing from that while it stands still, so such an
    // effect is moved by default.
    const bool flies = std::any_of(systems.begin(), systems.end(), [](const ParticleSystem* system) {
      return !system->emission.rateOverDistance.IsZero();
    });
    // The default speed crosses the cell once during the effect: 4 units in 0.5 s are 8 units a
    // second.
    const float speed = options["--speed"].empty() ? (flies ? shown / length : 0) : std::stof(options["--speed"]);
    // Converts the units of a cell to world units for the flight. Below a canvas one such unit is
    // 100 local ones, scaled by the parent.
    const float zoom = parent->GetTransform().WorldScale().x * (parent == &stage ? 1 : PixelsPerUnit);
    int most = 0;
    for (ParticleSystem* system : systems) system->Play(false);
    float time = 0;
    for (int i = 0; i < frames; ++i) {
      // The first picture is taken after one frame, because nothing is visible at time 0.
      const float until = i == 0 ? 1.0f / 60 : length * static_cast<float>(i) / static_cast<float>(frames - 1);
      // The tolerance keeps rounding errors in the summed time from adding a step.
      for (; time < until - 1e-4f; time += 1.0f / 60) {
        // The effect is placed where it should be at the end of the coming step, starting from the
        // left edge of the view.
        if (speed != 0) effect.GetTransform().SetPosition({zoom * (speed * (time + 1.0f / 60) - shown / 2), 0, 0});
        loop.Step(1.0f / 60);
        int count = 0;
        for (const ParticleSystem* system : systems) count += system->Count();
        // The peak is taken over all steps, not only those that are drawn.
        most = std::max(most, count);
      }
      Paste(Drawing::Current().Shoot(), sheet, side * i, side * static_cast<int>(row));
    }
    std::cout << "    at most " << most << " particles\n";
    stage.DestroyNow();
    // The camera is not a child of the stage and has to go separately.
    camera.GetObject().DestroyNow();
  }
  return sheet;
}
