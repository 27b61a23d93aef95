/*
 * Converts between PNG or JPEG files and RGBA pixels with 8 bits per channel, and scales and
 * compares pictures. Decoding picks the format by the first bytes of the file, while Write goes by
 * the path's extension. Decoders return an error text that is empty on success, and Decode logs it
 * and returns an empty picture. Both JPEG directions share an error handler that jumps back into
 * the function that called libjpeg.
 */
#include "engine/draw/Picture.h"

#include <csetjmp>
#include <cstdio>
// libjpeg needs the declarations of <cstdio>.
#include <jpeglib.h>
#include <png.h>

#include <fstream>

#include "engine/base/Log.h"

namespace Engine {

namespace {

constexpr int LongestSide = 16384;  // a larger image is treated as damaged or malicious

struct JpegError : jpeg_error_mgr {
  std::jmp_buf Back;
  char Text[JMSG_LENGTH_MAX];
};

// Makes libjpeg jump back on an error instead of exiting the process, and stops it from printing.
void InstallErrorHandler(JpegError& error) {
  jpeg_std_error(&error);
  error.error_exit = [](j_common_ptr info) {
    // libjpeg only knows the base struct; the cast is valid because info.err points to a JpegError
    // in both callers.
    auto& error = *static_cast<JpegError*>(info->err);
    info->err->format_message(info, error.Text);
    // libjpeg requires that error_exit does not return, so control goes back to the setjmp of the
    // caller.
    std::longjmp(error.Back, 1);
  };
  error.output_message = [](j_common_ptr) {};
}

std::string DecodeJpeg(std::string_view file, Picture& picture) {
  jpeg_decompress_struct info;
  JpegError error;
  info.err = &error;
  InstallErrorHandler(error);
  // Has to come before the first libjpeg call that can fail, because the handler jumps here.
  if (setjmp(error.Back)) {
    jpeg_destroy_decompress(&info);
    return error.Text;
  }
  jpeg_create_decompress(&info);
  jpeg_mem_src(&info, reinterpret_cast<const unsigned char*>(file.data()), file.size());
  jpeg_read_header(&info, TRUE);
  // Reading the header sets a default output format, so this must follow it and precede the start
  // of decompression. It yields four bytes per pixel, as Picture stores them.
  info.out_color_space = JCS_EXT_RGBA;
  jpeg_calc_output_dimensions(&info);
  // Checked before the pixels are allocated, so that a header with huge dimensions cannot claim
  // the memory.
  if (info.output_width > LongestSide || info.output_height > LongestSide) {
    jpeg_destroy_decompress(&info);
    return "it is too large";
  }
  picture = Picture(static_cast<int>(info.output_width), static_cast<int>(info.output_height));
  jpeg_start_decompress(&info);
  while (info.output_scanline < info.output_height) {
    // libjpeg writes straight into the picture's row and advances output_scanline, which ends the
    // loop.
    JSAMPROW row = picture.At(0, static_cast<int>(info.output_scanline));
    jpeg_read_scanlines(&info, &row, 1);
  }
  jpeg_finish_decompress(&info);
  jpeg_destroy_decompress(&info);
  return {};
}

std::string DecodePng(std::string_view file, Picture& picture) {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) return image.message;
  if (image.width > LongestSide || image.height > LongestSide) {
    // Finishing the read would free libpng's state, but this path never gets there.
    png_image_free(&image);
    return "it is too large";
  }
  // PNG_IMAGE_SIZE depends on the format, so this has to be set first.
  image.format = PNG_FORMAT_RGBA;
  // A quarter and a sixteenth of the size stay below the extra third: 256 x 256 pixels take 262144
  // bytes, two more levels 81920, and 349588 are reserved.
  picture.bytes.reserve(PNG_IMAGE_SIZE(image) / 3 * 4 + 64);  // room for the mipmaps that a texture appends
  picture.bytes.resize(PNG_IMAGE_SIZE(image));
  picture.width = static_cast<int>(image.width);
  picture.height = static_cast<int>(image.height);
  return png_image_finish_read(&image, nullptr, picture.bytes.data(), 0, nullptr) ? "" : image.message;
}

}  // namespace

// The name only serves the log message. After a failure the partly filled picture is dropped.
Picture Picture::Decode(std::string_view file, std::string_view name) {
  Picture picture;
  std::string error = "it is neither PNG nor JPEG";
  if (file.starts_with("\x89PNG")) error = DecodePng(file, picture);
  if (file.starts_with("\xff\xd8")) error = DecodeJpeg(file, picture);
  if (error.empty()) return picture;
  Log::Error("{} cannot be read: {}", name, error);
  return {};
}

Picture Picture::Read(const std::string& path) {
  std::ifstream stream(path, std::ios::binary);
  if (!stream) {
    Log::Error("{} cannot be opened", path);
    return {};
  }
  return Decode(std::string(std::istreambuf_iterator<char>(stream), {}), path);
}

std::string Picture::ToPng() const {
  png_image image{};
  image.version = PNG_IMAGE_VERSION;
  image.format = PNG_FORMAT_RGBA;
  image.width = static_cast<png_uint_32>(width);
  image.height = static_cast<png_uint_32>(height);
  // An upper bound for the encoded size, so one write is enough. The write then stores the real
  // size, to which the string is cut.
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  std::string file(size, 0);
  if (!png_image_write_to_memory(&image, file.data(), &size, 0, bytes.data(), 0, nullptr)) return {};
  file.resize(size);
  return file;
}

std::string Picture::ToJpeg(int quality) const {
  jpeg_compress_struct info;
  JpegError error;
  unsigned char* out = nullptr;
  unsigned long size = 0;
  info.err = &error;
  InstallErrorHandler(error);
  if (setjmp(error.Back)) {
    jpeg_destroy_compress(&info);
    std::free(out);
    return {};
  }
  jpeg_create_compress(&info);
  jpeg_mem_dest(&info, &out, &size);
  info.image_width = static_cast<JDIMENSION>(width);
  info.image_height = static_cast<JDIMENSION>(height);
  info.input_components = 4;
  info.in_color_space = JCS_EXT_RGBA;
  // The defaults depend on in_color_space, so that is set before. The quality comes after, because
  // the defaults would reset it.
  jpeg_set_defaults(&info);
  jpeg_set_quality(&info, quality, TRUE);
  jpeg_start_compress(&info, TRUE);
  while (info.next_scanline < info.image_height) {
    auto* row = const_cast<JSAMPROW>(At(0, static_cast<int>(info.next_scanline)));
    jpeg_write_scanlines(&info, &row, 1);
  }
  jpeg_finish_compress(&info);
  jpeg_destroy_compress(&info);
  std::string file(reinterpret_cast<char*>(out), size);
  // jpeg_mem_dest allocates the buffer but leaves freeing it to the caller.
  std::free(out);
  return file;
}

// Any path that doesn't end in lower case ".png" gets a JPEG. Returns false if the file cannot be
// opened or written.
bool Picture::Write(const std::string& path) const {
  std::ofstream stream(path, std::ios::binary);
  stream << (path.ends_with(".png") ? ToPng() : ToJpeg());
  return static_cast<bool>(stream.flush());
}

// Averages the source area under each new pixel, counting pixels at its border by the part
// covered. From width 3 to 2, the step is 1.5, so the first pixel takes column 0 fully and column
// 1 by half.
Picture Picture::Scaled(int newWidth, int newHeight) const {
  Picture scaled(newWidth, newHeight);
  if (IsEmpty()) return scaled;
  const float stepX = static_cast<float>(width) / newWidth, stepY = static_cast<float>(height) / newHeight;
  for (int y = 0; y < newHeight; ++y) {
    const float top = y * stepY, bottom = std::min(top + stepY, static_cast<float>(height));
    for (int x = 0; x < newWidth; ++x) {
      const float left = x * stepX, right = std::min(left + stepX, static_cast<float>(width));
      float sum[4] = {}, weight = 0;
      for (int v = static_cast<int>(top); v < bottom; ++v)
        for (int u = static_cast<int>(left); u < right; ++u) {
          const float part = (std::min(v + 1.0f, bottom) - std::max(static_cast<float>(v), top)) *
                             (std::min(u + 1.0f, right) - std::max(static_cast<float>(u), left));
          const std::uint8_t* pixel = At(u, v);
          // Colours are weighted by alpha, so that invisible pixels don't tint the result. Opaque
          // red beside a transparent pixel stays pure red, with alpha 128.
          const float alpha = pixel[3] * part;
          for (int i = 0; i < 3; ++i) sum[i] += pixel[i] * alpha;
          sum[3] += alpha;
          weight += part;
        }
      std::uint8_t* pixel = scaled.At(x, y);
      for (int i = 0; i < 3; ++i) pixel[i] = static_cast<std::uint8_t>(sum[3] > 0 ? sum[i] / sum[3] + 0.5f : 0);
      pixel[3] = static_cast<std::uint8_t>(sum[3] / weight + 0.5f);
    }
  }
  return scaled;
}

// Adding 127 rounds to the nearest value: 200 at alpha 128 becomes 25727 / 255 = 100. A second
// call would darken the picture again.
void Picture::MultiplyByAlpha() {
  for (std::size_t i = 0; i < bytes.size(); i += 4)
    for (std::size_t part = i; part < i + 3; ++part)
      bytes[part] = static_cast<std::uint8_t>((bytes[part] * bytes[i + 3] + 127) / 255);
}

namespace {
// Returns how far one channel of a pixel is outside the range of the other picture's 3 x 3 pixels at that position.
int Excess(const Picture& picture, const Picture& other, int x, int y, int part) {
  // The window is clipped at the picture's edges. If it spans 100 to 120, a value of 130 gives 10
  // and 110 gives 0, so a shift by one pixel goes unnoticed.
  int low = 255, high = 0;
  for (int v = std::max(y - 1, 0); v <= std::min(y + 1, other.height - 1); ++v)
    for (int u = std::max(x - 1, 0); u <= std::min(x + 1, other.width - 1); ++u) {
      low = std::min<int>(low, other.At(u, v)[part]);
      high = std::max<int>(high, other.At(u, v)[part]);
    }
  const int value = picture.At(x, y)[part];
  return std::max({low - value, value - high, 0});
}
}  // namespace

// Returns the worst average difference of any 4 x 4 block and channel, from 0 to 255; pictures of
// different sizes count as entirely different.
float Difference(const Picture& a, const Picture& b) {
  if (a.width != b.width || a.height != b.height) return 255;
  constexpr int Block = 4;
  // Copies, because multiplying works in place. It keeps the colour of fully transparent pixels
  // from counting.
  Picture both[] = {a, b};
  for (Picture& picture : both) picture.MultiplyByAlpha();
  int most = 0;
  for (int top = 0; top < a.height; top += Block)
    for (int left = 0; left < a.width; left += Block)
      for (int part = 0; part < 4; ++part) {
        // Excess adds up without sign, while gain lets brighter and darker pixels cancel out. The
        // smaller one counts: 16 pixels that are all 40 brighter than a flat area give 640 for
        // both, and 640 / 16 = 40.
        int excess = 0, gain = 0;
        for (int y = top; y < std::min(top + Block, a.height); ++y)
          for (int x = left; x < std::min(left + Block, a.width); ++x)
            if (const int more = both[0].At(x, y)[part] - both[1].At(x, y)[part]) {
              gain += more;
              excess += std::max(Excess(both[0], both[1], x, y, part), Excess(both[1], both[0], x, y, part));
            }
        // A thin line that is only blurred has no net difference.
        most = std::max(most, std::min(excess, std::abs(gain)));
      }
  return static_cast<float>(most) / (Block * Block);
}

}  // namespace Engine
