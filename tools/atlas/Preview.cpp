/*
 * Draws the matching sprites as a grid on one sheet, each with its name and size below. Preview
 * renders on several threads and collects failures in the drawings, so that they are reported
 * together before the layout starts. The cells share one width, while each row is only as tall as
 * its tallest picture needs.
 */
#include "Preview.h"

#include <cairo.h>

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <stdexcept>

#include "../common/Parallel.h"
#include "Picture.h"

namespace Atlas {
namespace {

constexpr int Gap = 12;
constexpr int LabelHeight = 32;
constexpr int Largest = 480;  // larger drawings are shown smaller

// The surface uses the pixels without a copy, so the picture must outlive it. The caller destroys
// the surface.
cairo_surface_t* SurfaceOf(Picture& picture) {
  return cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(picture.Pixels.data()),
                                             CAIRO_FORMAT_ARGB32, picture.Width, picture.Height, picture.Width * 4);
}

// Centres the text in the given width, with y as its baseline. Text that is too wide is squeezed
// sideways only: 220 pixels in a width of 110 give a factor of 0.5.
void DrawLabel(cairo_t* context, const std::string& text, double x, double y, double width) {
  cairo_text_extents_t extents;
  cairo_text_extents(context, text.c_str(), &extents);
  double squeeze = std::min(1.0, width / std::max(1.0, extents.x_advance));
  cairo_save(context);
  cairo_translate(context, x + (width - extents.x_advance * squeeze) / 2, y);
  cairo_scale(context, squeeze, 1);
  cairo_move_to(context, 0, 0);
  cairo_text_path(context, text.c_str());
  cairo_set_source_rgba(context, 0, 0, 0, 0.6);
  cairo_set_line_width(context, 3);
  // Keeps the path for the fill, which then covers the inner half of the outline. Black and white
  // look the same with red and blue swapped.
  cairo_stroke_preserve(context);
  cairo_set_source_rgb(context, 1, 1, 1);
  cairo_fill(context);
  cairo_restore(context);
}

}  // namespace

int Preview(const std::filesystem::path& art, const std::filesystem::path& out, const PreviewOptions& options) {
  std::vector<Drawing> drawings = ReadArt(art, options.Match);
  if (drawings.empty()) throw std::runtime_error("no sprite starts with '" + options.Match + "'");
  unsigned red, green, blue;
  if (std::sscanf(options.Background.c_str(), "#%2x%2x%2x", &red, &green, &blue) != 3)
    throw std::runtime_error("a background looks like #2c7b90");

  std::vector<Picture> pictures(drawings.size());
  // Each call touches only the drawing and the picture at its own index, so no lock is needed.
  Tools::ForEachIndex(drawings.size(), [&](std::size_t index) {
    Drawing& drawing = drawings[index];
    if (!drawing.Error.empty()) return;
    try {
      // The limit comes before the scale: a drawing 960 wide is fitted to 480, and a scale of 2
      // makes it 960 again. Small drawings are not enlarged to the limit.
      double fit = double(Largest) / std::max(drawing.Width, drawing.Height);
      pictures[index] = Render(drawing, options.Scale * std::min(1.0, fit));
    } catch (const std::exception& error) {
      drawing.Error = error.what();
    }
  });
  ThrowErrors(drawings);

  int cell = 110;
  for (const Picture& picture : pictures) cell = std::max(cell, picture.Width);
  int count = int(pictures.size());
  // Ten pictures give the root of 14, about 3.7, and so 4 columns.
  int columns = options.Columns > 0 ? options.Columns : std::max(1, int(std::ceil(std::sqrt(count * 1.4))));
  columns = std::min(columns, count);
  // Holds the top of each row and, as its last entry, the height of the sheet. Rows with pictures
  // 100 and 50 high give 12, 156 and 250.
  std::vector<int> tops{Gap};
  for (int first = 0; first < count; first += columns) {
    int height = 0;
    for (int i = first; i < std::min(count, first + columns); ++i) height = std::max(height, pictures[i].Height);
    tops.push_back(tops.back() + height + LabelHeight + Gap);
  }

  Picture sheet(Gap + columns * (cell + Gap), tops.back());
  cairo_surface_t* surface = SurfaceOf(sheet);
  cairo_t* context = cairo_create(surface);
  // The pictures are RGBA and Cairo expects BGRA, so colours are given with red and blue swapped.
  cairo_set_source_rgb(context, blue / 255.0, green / 255.0, red / 255.0);
  cairo_paint(context);
  cairo_select_font_face(context, "Dosis", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_BOLD);
  cairo_set_font_size(context, 15);
  for (int i = 0; i < count; ++i) {
    int x = Gap + i % columns * (cell + Gap), row = i / columns;
    // The bottom edge of the pictures in this row. They all stand on it, whatever their height.
    int labels = tops[row + 1] - LabelHeight - Gap;
    cairo_surface_t* picture = SurfaceOf(pictures[i]);
    cairo_set_source_surface(context, picture, x + (cell - pictures[i].Width) / 2, labels - pictures[i].Height);
    cairo_paint(context);
    cairo_surface_destroy(picture);
    const Drawing& drawing = drawings[i];
    DrawLabel(context, drawing.Name, x, labels + 15, cell);
    DrawLabel(context, std::to_string(drawing.Width) + " x " + std::to_string(drawing.Height), x, labels + 29, cell);
  }
  // Ends Cairo's use of the pixels before they are read for the file.
  cairo_destroy(context);
  cairo_surface_destroy(surface);
  WritePng(sheet, out);
  return count;
}

}  // namespace Atlas
