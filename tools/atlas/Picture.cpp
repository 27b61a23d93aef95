/*
 * Draws SVG text into pixels with librsvg and Cairo, shrinks pictures by half and writes them as
 * PNG. Render lets Cairo draw straight into the memory of the Picture and then reorders the colour
 * channels in place, so Halved and WritePng work on RGBA.
 */
#include "Picture.h"

#include <librsvg/rsvg.h>
#include <png.h>

#include <cmath>
#include <memory>
#include <stdexcept>

namespace Atlas {
namespace {

// Makes a deleter for unique_ptr out of a C release function, so that the objects are also freed
// when Check throws.
template <auto Free>
struct Release {
  void operator()(auto* object) const { Free(object); }
};

void Check(GError* error, bool done) {
  if (done) return;
  std::string message = error ? error->message : "cannot be drawn";
  // The message is copied by now, so the error can be freed before the throw. A null error is fine
  // here.
  g_clear_error(&error);
  // Only the end of the parser's message is about the drawing.
  if (std::size_t at = message.find("of data: "); at != std::string::npos) message.erase(0, at + 9);
  message.erase(message.find_last_not_of(" \n") + 1);
  throw std::runtime_error(message);
}

}  // namespace

Picture Render(const Drawing& drawing, double scale) {
  GError* error = nullptr;
  std::unique_ptr<RsvgHandle, Release<g_object_unref>> handle(
      rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(drawing.Svg.data()), drawing.Svg.size(), &error));
  Check(error, handle != nullptr);

  // A small scale could round a side to 0: a width of 20 at 0.02 is 0.4, which becomes 1.
  Picture picture(std::max(1, int(std::lround(drawing.Width * scale))),
                  std::max(1, int(std::lround(drawing.Height * scale))));
  // The surface borrows the pixels. It is declared after the picture, so it is gone before them if
  // something throws.
  std::unique_ptr<cairo_surface_t, Release<cairo_surface_destroy>> surface(
      cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(picture.Pixels.data()), CAIRO_FORMAT_ARGB32,
                                          picture.Width, picture.Height, picture.Width * 4));
  std::unique_ptr<cairo_t, Release<cairo_destroy>> context(cairo_create(surface.get()));
  // The drawing is fitted into this rectangle, which is how the scale takes effect.
  RsvgRectangle area{0, 0, double(picture.Width), double(picture.Height)};
  Check(error, rsvg_handle_render_document(handle.get(), context.get(), &area, &error));
  cairo_surface_flush(surface.get());

  // Cairo keeps blue in the lowest byte, textures keep red there.
  for (std::uint32_t& pixel : picture.Pixels)
    pixel = (pixel & 0xff00ff00u) | (pixel >> 16 & 0xff) | (pixel & 0xff) << 16;
  return picture;
}

Picture Halved(const Picture& picture) {
  Picture half(picture.Width / 2, picture.Height / 2);
  for (int y = 0; y < half.Height; ++y) {
    const std::uint32_t *upper = picture.Row(2 * y), *lower = picture.Row(2 * y + 1);
    for (int x = 0; x < half.Width; ++x)
      for (int shift = 0; shift < 32; shift += 8) {
        std::uint32_t sum = 2;  // rounds to the nearest
        for (const std::uint32_t pixel : {upper[2 * x], upper[2 * x + 1], lower[2 * x], lower[2 * x + 1]})
          sum += pixel >> shift & 0xff;
        // The new picture starts at zero, so |= can set each channel. The sum is at most 4 * 255 +
        // 2 = 1022, and a quarter of that still fits into 8 bits.
        half.Row(y)[x] |= sum / 4 << shift;
      }
  }
  return half;
}

void WritePng(const Picture& picture, const std::filesystem::path& path) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.width = picture.Width;
  image.height = picture.Height;
  image.format = PNG_FORMAT_RGBA;
  // Pages are rebuilt often and loaded at each start, so speed matters more than file size.
  image.flags = PNG_IMAGE_FLAG_FAST;
  // Writes beside the target and then renames, so a failed write leaves the former file as it was.
  std::filesystem::path draft = path.string() + ".new";
  if (!png_image_write_to_file(&image, draft.c_str(), 0, picture.Pixels.data(), 0, nullptr))
    throw std::runtime_error(path.string() + ": " + image.message);
  std::filesystem::rename(draft, path);
}

}  // namespace Atlas
