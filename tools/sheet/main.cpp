// Lays PNG pictures out on one contact sheet, each under its file name.
#include <cairo.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <vector>

namespace {

using Surface = std::unique_ptr<cairo_surface_t, decltype(&cairo_surface_destroy)>;

constexpr int Gap = 8, CaptionHeight = 22;

}  // namespace

int main(int argc, char** argv) {
  constexpr int firstPicture = 3;
  // Without a picture the number of columns stays 0, which leads to the usage text, as does a text
  // that is no number. Beyond that check there is at least one column and one picture.
  const int columns = argc > firstPicture ? std::atoi(argv[2]) : 0;
  if (columns < 1) {
    std::fputs("usage: sheet OUT.png COLUMNS PICTURE.png...\n", stderr);
    return 2;
  }

  std::vector<Surface> pictures;
  int cellWidth = 0, cellHeight = 0;
  for (int i = firstPicture; i < argc; ++i) {
    // Cairo reports a failed load through the status of the surface, not by a null pointer. The
    // surface is owned before the check, so it is released on the error path too.
    cairo_surface_t* picture =
        pictures.emplace_back(cairo_image_surface_create_from_png(argv[i]), &cairo_surface_destroy).get();
    if (cairo_surface_status(picture) != CAIRO_STATUS_SUCCESS) {
      std::fprintf(stderr, "%s is no readable PNG file\n", argv[i]);
      return 1;
    }
    // All cells take the size of the widest and the highest picture; pictures are not scaled.
    cellWidth = std::max(cellWidth, cairo_image_surface_get_width(picture) + Gap);
    cellHeight = std::max(cellHeight, cairo_image_surface_get_height(picture) + CaptionHeight + Gap);
  }

  // Rounds up, so that 7 pictures in 3 columns get 3 rows.
  const int count = static_cast<int>(pictures.size()), rows = (count + columns - 1) / columns;
  // Fewer pictures than columns make a narrower sheet. The additional gap is the left margin: two
  // pictures 100 wide need 2 * 108 + 8 = 224.
  const Surface sheet(
      cairo_image_surface_create(CAIRO_FORMAT_RGB24, std::min(columns, count) * cellWidth + Gap, rows * cellHeight),
      &cairo_surface_destroy);
  const std::unique_ptr<cairo_t, decltype(&cairo_destroy)> pen(cairo_create(sheet.get()), &cairo_destroy);
  cairo_set_source_rgb(pen.get(), 0.15, 0.15, 0.17);
  cairo_paint(pen.get());
  cairo_set_font_size(pen.get(), 14);
  for (int i = 0; i < count; ++i) {
    // The picture starts below the space for its caption, whose baseline lies 6 pixels above it.
    const int x = Gap + i % columns * cellWidth, y = i / columns * cellHeight + CaptionHeight;
    cairo_set_source_surface(pen.get(), pictures[i].get(), x, y);
    cairo_paint(pen.get());
    // The picture was the source until here; without a new colour the text would be painted with
    // it.
    cairo_set_source_rgb(pen.get(), 1, 1, 1);
    cairo_move_to(pen.get(), x, y - 6);
    // Picture i came from argument i + 3. Its caption leaves out the folder and the extension.
    cairo_show_text(pen.get(), std::filesystem::path(argv[firstPicture + i]).stem().c_str());
  }
  if (cairo_surface_write_to_png(sheet.get(), argv[1]) == CAIRO_STATUS_SUCCESS) return 0;
  std::fprintf(stderr, "%s could not be written\n", argv[1]);
  return 1;
}
