/*
 * Draws skeleton clips as a grid, one row per clip and one column per moment. The requested names
 * are first expanded to pairs of figure and clip, then each cell gets its own object with a
 * skeleton that is advanced once to its moment. Nothing is stepped over time: the whole grid
 * stands in one scene and is shot in a single picture. That picture is finally cut to the rows in
 * use.
 */
#include <iostream>

#include "Preview.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/Window.h"
#include "engine/objects/Object.h"
#include "engine/skeleton/SkeletonRenderer.h"

using namespace Engine;

namespace {

struct Row {
  std::shared_ptr<const SkeletonData> Figure;
  std::string Clip;
};

// Without a clip list a figure contributes all its clips; otherwise the same list applies to each
// figure, so two figures with "Idle,Hit" give four rows.
std::vector<Row> RowsOf(const std::vector<std::string>& names, const std::string& clips) {
  std::vector<Row> rows;
  for (const std::string& name : names) {
    const auto figure = SkeletonData::Find(name);
    if (clips.empty())
      for (const AnimationClip& clip : figure->Clips) rows.push_back({figure, clip.Name});
    else
      for (const std::string& clip : Split(clips)) rows.push_back({figure, clip});
  }
  return rows;
}

}  // namespace

Picture DrawClips(const std::vector<std::string>& figures, Options& options) {
  const std::vector<Row> rows = RowsOf(figures, options["--clips"]);
  if (rows.empty()) return {};
  const int frames = std::stoi(options["--frames"]);
  // The width of a cell in pixels of the art, which are also the world units of this scene.
  const float shown = options["--cell"].empty() ? 128 : std::stof(options["--cell"]);
  const auto middle = Split(options["--at"]);
  // A single number serves for both axes, since front and back are then the same element: "5"
  // means 5,5.
  const Vec2 at{std::stof(middle[0]), std::stof(middle.back())};

  Window window("Preview", {1080, 1920}, true);
  window.Measure();
  const Camera& camera = AddCamera(shown * static_cast<float>(frames), {0.17f, 0.48f, 0.56f, 1});
  const float top = camera.HalfSize().y, left = -camera.HalfSize().x;

  for (std::size_t row = 0; row < rows.size(); ++row) {
    const auto& [data, clip] = rows[row];
    // A clip that the figure lacks gets length 0, and its row is still listed.
    const float length = data->FindClip(clip) ? data->FindClip(clip)->Duration : 0;
    std::cout << row + 1 << " " << data->Name << " " << clip << " " << length << " s\n";
    for (int i = 0; i < frames; ++i) {
      Object& cell = Object::New("cell");
      cell.GetTransform().SetPosition({left + shown * (i + 0.5f), top - shown * (row + 0.5f), 0});
      // Darkens alternate cells like a chessboard, so that the borders between them can be seen.
      if ((i + row) % 2) {
        SpriteRenderer& back = cell.Add<SpriteRenderer>();
        back.sprite = Sprite::Make(Texture::White(), Texture::White()->Width() / shown);
        back.color = {0, 0, 0, 0.12f};
        back.order = -1;
      }
      Object& figure = Object::New("figure", &cell);
      // Moves the figure the opposite way, which brings its point `at` to the middle of the cell.
      figure.GetTransform().SetLocalPosition({-at.x, -at.y, 0});
      figure.GetTransform().SetLocalScale(data->PixelsPerUnit);  // one pixel of the art is one unit here
      SkeletonRenderer& skeleton = figure.Add<SkeletonRenderer>();
      // Gives each cell an order of its own, above the -1 of the backgrounds: with 12 frames, row
      // 1 and column 2 get 14.
      skeleton.order = static_cast<int>(row) * frames + i;
      skeleton.SetData(data);
      if (!options["--skin"].empty()) skeleton.SetSkin(options["--skin"]);
      skeleton.Play(clip);
      // Dividing by frames - 1 puts the last column at the very end of the clip: 12 frames of a
      // 1.1 s clip are 0.1 s apart.
      skeleton.Advance(length * i / (frames - 1));
    }
  }
  const Picture seen = Drawing::Current().Shoot();
  // Cells are square, so a row is as high as a column is wide: at 1080 pixels and 12 frames that
  // is 90, and three rows use 270. The height of the window is the limit.
  const int used = std::min(seen.height, static_cast<int>(rows.size()) * seen.width / frames);
  Picture cut(seen.width, used);
  std::copy_n(seen.bytes.begin(), cut.bytes.size(), cut.bytes.begin());
  return cut;
}
