// Draws skeleton clips and particle effects as strips of frames, so that they can be reviewed at a glance.
#include <iostream>

#include "Preview.h"
#include "engine/base/Text.h"
#include "engine/frame/Loop.h"
#include "engine/objects/Object.h"

using namespace Engine;

namespace {
constexpr const char* Usage =
    "preview NAME,... [--out OUT.png] [--frames 12] [--cell 128]     a cell shows that many pixels of the art\n"
    "  one row of pictures for each clip of a skeleton, first and last frame included:\n"
    "    [--clips Idle,Hit] [--skin red] [--at 0,0]                  --at is the middle of a cell\n"
    "  one row for each effect, when the names are those of templates, \"particles/bombSize3ParticleSystem\":\n"
    "    [--seconds 1] [--piece red] [--speed 4] [--side 160]        the piece under the effect; its speed;\n"
    "                                                                the width of a cell in output pixels\n";
}

// The parts are views into `text`, so they are copied into strings that can outlive it.
std::vector<std::string> Split(const std::string& text) {
  const std::vector<std::string_view> parts = Engine::Split(text, ',');
  return {parts.begin(), parts.end()};
}

Camera& AddCamera(float unitsAcross, Color background) {
  Camera& camera = Object::New("camera").Add<Camera>();
  camera.clears = true;
  camera.background = background;
  camera.GetTransform().SetPosition({0, 0, -10});
  // The half width grows in proportion to the size, so it is measured at size 1 and scaled from
  // there. If it is 0.5 then, 4 units across need a size of 4. This fits the width whatever the
  // shape of the window.
  camera.size = 1;
  camera.size = unitsAcross / 2 / camera.HalfSize().x;
  return camera;
}

int main(int count, char** arguments) {
  // These are the only names accepted. An empty value leaves the choice to the drawing function:
  // --cell, for instance, becomes 128 for clips and 400 for effects.
  Options options{{"--out", "preview.png"}, {"--clips", ""}, {"--skin", ""},    {"--frames", "12"}, {"--cell", ""},
                  {"--at", "0,0"},          {"--piece", ""}, {"--seconds", ""}, {"--speed", ""},    {"--side", "160"}};
  // The program, the names and complete pairs of option and value make an even count.
  if (count < 2 || count % 2) return std::cerr << Usage, 2;
  for (int i = 2; i < count; i += 2) {
    if (!options.contains(arguments[i])) return std::cerr << Usage, 2;
    options[arguments[i]] = arguments[i + 1];
  }
  // The loop has to exist before anything is drawn; DrawEffects fetches it as the current one.
  Loop loop;
  const std::vector<std::string> names = Split(arguments[1]);
  const Picture seen =
      names[0].find('/') == std::string::npos ? DrawClips(names, options) : DrawEffects(names, options);
  // An empty picture, as from an unknown template, is not written and exits with 1.
  return !seen.IsEmpty() && seen.Write(options["--out"]) ? 0 : 1;
}
