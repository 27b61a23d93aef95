// Draws clips as strips of pictures, so that motion can be judged at a glance.
#include <cstdlib>
#include <iostream>
#include <map>

#include "engine/base/Format.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/Window.h"
#include "engine/objects/Object.h"
#include "engine/skeleton/SkeletonRenderer.h"

using namespace Engine;

namespace {
constexpr const char* Usage =
    "skeleton-preview NAME,... [--out OUT.png] [--clips Idle,Hit] [--skin red] [--frames 12] [--cell 128] [--at 0,0]\n"
    "    one row of pictures for each clip, first and last frame included; a cell shows that many pixels of the\n"
    "    drawing, --at is its middle\n";

constexpr int Width = 1080, Height = 1920;

// The list starts with one empty part, so the result is never empty: "" gives one empty string,
// and "a,,b" gives three parts. Draw relies on this when it takes the front and the back of the
// list.
std::vector<std::string> Split(const std::string& text) {
  std::vector<std::string> parts{""};
  for (const char c : text)
    if (c == ',')
      parts.emplace_back();
    else
      parts.back() += c;
  return parts;
}

struct Row {
  std::shared_ptr<const SkeletonData> Figure;
  std::string Clip;
};

// Without a clip list, a figure brings its own clips in their stored order. With one, each figure
// is paired with each listed name, so "a,b" and "Idle,Hit" give the rows a Idle, a Hit, b Idle, b
// Hit.
std::vector<Row> RowsOf(const std::string& names, const std::string& clips) {
  std::vector<Row> rows;
  for (const std::string& name : Split(names)) {
    const auto figure = SkeletonData::Find(name);
    if (clips.empty())
      for (const AnimationClip& clip : figure->Clips) rows.push_back({figure, clip.Name});
    else
      for (const std::string& clip : Split(clips)) rows.push_back({figure, clip});
  }
  return rows;
}

int Draw(const std::string& names, std::map<std::string, std::string>& options) {
  const std::vector<Row> rows = RowsOf(names, options["--clips"]);
  if (rows.empty()) return 1;
  const int frames = std::atoi(options["--frames"].c_str());
  const float shown = std::atof(options["--cell"].c_str());
  const auto middle = Split(options["--at"]);
  // A single number serves for both axes, because front and back are then the same part.
  const Vec2 at{static_cast<float>(std::atof(middle[0].c_str())), static_cast<float>(std::atof(middle.back().c_str()))};

  Window window("Preview", {Width, Height}, true);
  window.Measure();
  Camera& camera = Object::New("camera").Add<Camera>();
  camera.clears = true;
  camera.background = {0.17f, 0.48f, 0.56f, 1};
  camera.GetTransform().SetPosition({0, 0, -10});
  camera.size = 1;
  // Size 1 was set first to learn the half width for one unit of size. 12 frames of 128 need a
  // half width of 768, so a half width of 0.5625 at size 1 leads to a size of about 1365. The
  // edges below must be read after this.
  camera.size = shown * frames / 2 / camera.HalfSize().x;
  const float top = camera.HalfSize().y, left = -camera.HalfSize().x;

  for (std::size_t row = 0; row < rows.size(); ++row) {
    const auto& [data, clip] = rows[row];
    // A name the figure lacks counts as length 0, so its row is still listed, with time 0 in each
    // cell.
    const float length = data->FindClip(clip) ? data->FindClip(clip)->Duration : 0;
    std::cout << row + 1 << " " << data->Name << " " << clip << " " << length << " s\n";
    for (int i = 0; i < frames; ++i) {
      Object& cell = Object::New("cell");
      // The half steps address the middle of a cell: with the left edge at -768 and cells of 128,
      // the first middle is at -704. Rows go down, hence the minus.
      cell.GetTransform().SetPosition({left + shown * (i + 0.5f), top - shown * (row + 0.5f), 0});
      // Shades alternate cells like a chessboard, so that neighbouring frames can be told apart.
      if ((i + row) % 2) {
        SpriteRenderer& back = cell.Add<SpriteRenderer>();
        back.sprite = Sprite::Make(Texture::White(), Texture::White()->Width() / shown);
        back.color = {0, 0, 0, 0.12f};
        back.order = -1;
      }
      Object& figure = Object::New("figure", &cell);
      // Moves the figure the opposite way, which brings the point given by --at to the middle of
      // the cell.
      figure.GetTransform().SetLocalPosition({-at.x, -at.y, 0});
      figure.GetTransform().SetLocalScale(data->PixelsPerUnit);  // its pixels are units here
      SkeletonRenderer& skeleton = figure.Add<SkeletonRenderer>();
      skeleton.order = static_cast<int>(row) * frames + i;
      skeleton.SetData(data);
      if (!options["--skin"].empty()) skeleton.SetSkin(options["--skin"]);
      skeleton.Play(clip);
      // Dividing by one less than the number of frames puts the last picture at the clip's end: 12
      // frames of a 1.1 s clip are 0.1 s apart.
      skeleton.Advance(length * i / (frames - 1));
    }
  }
  const Picture seen = Drawing::Current().Shoot();
  // Cells are square, so a row is as high as the picture's width divided by the frames.
  // Multiplying first loses less to rounding. Three rows of 12 frames in a width of 1080 use 270
  // lines; rows below the window's edge are cut off.
  const int used = std::min(seen.height, static_cast<int>(rows.size()) * seen.width / frames);
  Picture cut(seen.width, used);
  // One plain copy is enough, as both pictures have the same width and only lines at the end are
  // dropped.
  std::copy_n(seen.bytes.begin(), cut.bytes.size(), cut.bytes.begin());
  return cut.Write(options["--out"]) ? 0 : 1;
}
}  // namespace

int main(int count, char** arguments) {
  std::map<std::string, std::string> options{{"--out", "preview.png"}, {"--clips", ""},   {"--skin", ""},
                                             {"--frames", "12"},       {"--cell", "128"}, {"--at", "0,0"}};
  // The program, the names and pairs of option and value always make an even count.
  if (count < 2 || count % 2) return std::cerr << Usage, 2;
  for (int i = 2; i < count; i += 2) {
    // The defaults double as the list of known options, so a new option needs an entry there.
    if (!options.contains(arguments[i])) return std::cerr << Usage, 2;
    options[arguments[i]] = arguments[i + 1];
  }
  Loop loop;
  return Draw(arguments[1], options);
}
