/*
 * Runs the atlas builder on small drawings in a temporary folder and checks the index and the
 * pages that it writes. SetUp provides a shared gradient and two drawings, to which the tests add
 * files or which they replace before they build. Sprite reads the index anew and keeps it in
 * _index, where Pixel then looks up the page's file, so Sprite has to be called after the build
 * and before Pixel. The process id in the folder's name keeps test runs at the same time apart.
 */
#include <gtest/gtest.h>
#include <png.h>
#include <unistd.h>

#include <boost/json.hpp>
#include <fstream>

#include "atlas/Build.h"

namespace {

namespace fs = std::filesystem;

class AtlasTest : public testing::Test {
 protected:
  void SetUp() override {
    // A run that was killed may have left a folder of the same name.
    fs::remove_all(_folder);
    // The two gradients differ in their quotes, and the first has no content, so finding "warm"
    // takes more than one simple pattern. This file gives no sprite of its own.
    Write("shared/colours.svg",
          "<svg><defs><linearGradient id='none'/><linearGradient id=\"warm\"><stop stop-color=\"#ff0000\"/>"
          "</linearGradient></defs></svg>");
    Write("pieces/dot.svg",
          "<svg width='40' height='30'><rect x='10' y='5' width='8' height='6' fill='url(#warm)'/></svg>");
    Write("kit/frame.svg",
          "<svg viewBox='0 0 20 20' data-border='4 5 6 7' data-pivot='0 1'>"
          "<rect x='4' width='16' height='20' fill='#00ff00' opacity='.5'/></svg>");
  }
  void TearDown() override { fs::remove_all(_folder); }

  void Write(const std::string& name, const std::string& text) {
    fs::create_directories((_folder / "art" / name).parent_path());
    std::ofstream(_folder / "art" / name) << text;
  }
  // The output stays in place between the builds of one test, which lets the next build find what
  // it can keep.
  Atlas::Report Build() { return Atlas::Build(_folder / "art", _folder / "out"); }

  boost::json::value Sprite(const std::string& name) {
    std::ifstream stream(_folder / "out/atlas.json");
    _index = boost::json::parse(std::string(std::istreambuf_iterator<char>(stream), {}));
    // The name is the path below the art folder without its ending. A missing sprite throws and so
    // fails the test.
    return _index.at("sprites").at(name);
  }

  // Returns the page's pixel at a position relative to the sprite's corner, as 0xAABBGGRR.
  std::uint32_t Pixel(const boost::json::value& sprite, int x, int y) {
    auto page = sprite.at("page").to_number<std::size_t>();
    fs::path file = _folder / "out" / _index.at("pages").at(page).at("file").as_string().c_str();
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    png_image_begin_read_from_file(&image, file.c_str());
    // Set between the two calls, this makes libpng convert whatever the file holds to four bytes a
    // pixel. Read as one number on a little-endian machine, red is the lowest byte.
    image.format = PNG_FORMAT_RGBA;
    std::vector<std::uint32_t> pixels(std::size_t(image.width) * image.height);
    png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr);
    // From here on x and y count from the page's corner. They may point beyond the sprite, into
    // its padding.
    x += sprite.at("rect").at(0).to_number<int>(), y += sprite.at("rect").at(1).to_number<int>();
    return pixels.at(std::size_t(y) * image.width + x);
  }

  fs::path _folder = fs::temp_directory_path() / ("knotwell-atlas-test-" + std::to_string(getpid()));
  boost::json::value _index;
};

TEST_F(AtlasTest, EachSceneFolderHasPagesOfItsOwn) {
  // The first two share a folder, the third has another, and the last lies directly in scenes and
  // so belongs to no scene folder.
  for (const char* name : {"scenes/town/well", "scenes/town/tree", "scenes/farm/barn", "scenes/level"})
    Write(std::string(name) + ".svg", "<svg width='8' height='8'><rect width='8' height='8'/></svg>");
  Build();
  const auto folderOf = [this](const std::string& name) {
    const auto page = Sprite(name).at("page").to_number<std::size_t>();
    // Null for a page without a folder, which the test reads as an empty name.
    const auto* folder = _index.at("pages").at(page).as_object().if_contains("folder");
    return folder ? std::string(folder->as_string()) : "";
  };
  EXPECT_EQ(Sprite("scenes/town/well").at("page"), Sprite("scenes/town/tree").at("page"));
  EXPECT_EQ(folderOf("scenes/town/well"), "scenes/town");
  EXPECT_EQ(folderOf("scenes/farm/barn"), "scenes/farm");
  EXPECT_EQ(folderOf("scenes/level"), "");
}

TEST_F(AtlasTest, SpritesKeepTheirPlaceSizeAndColours) {
  Build();
  auto dot = Sprite("pieces/dot");
  EXPECT_EQ(boost::json::serialize(dot.at("offset")), "[9,4]");  // one empty pixel stays on each side
  EXPECT_EQ(boost::json::serialize(dot.at("size")), "[40,30]");
  // The rectangle is 8 by 6 pixels, and the empty pixel on each side makes it 10 by 8.
  EXPECT_EQ(dot.at("rect").at(2), 10);
  EXPECT_EQ(dot.at("rect").at(3), 8);
  EXPECT_EQ(dot.at("ppu"), 95);
  EXPECT_EQ(Pixel(dot, 0, 0), 0u);
  // The rectangle's first pixel, in the red of the shared gradient: alpha and red are full, green
  // and blue zero.
  EXPECT_EQ(Pixel(dot, 1, 1), 0xff0000ffu);

  auto frame = Sprite("kit/frame");
  EXPECT_EQ(boost::json::serialize(frame.at("border")), "[4,5,6,7]");
  EXPECT_EQ(boost::json::serialize(frame.at("pivot")), "[0,1]");
  // The drawing is empty up to x = 4, yet its whole width of 20 is kept.
  EXPECT_EQ(frame.at("rect").at(2), 20);  // borders need the real edges
  // The mask takes out red and blue, which must be zero in a green drawing.
  EXPECT_EQ(Pixel(frame, 19, 10) & 0xff00ffu, 0u);
  // Half of 255 is 127.5. Without premultiplying, green would be 255 here.
  EXPECT_NEAR(int(Pixel(frame, 19, 10) >> 8 & 0xff), 128, 1);  // premultiplied
  EXPECT_EQ(Pixel(frame, 21, 10), Pixel(frame, 19, 10));       // the edge is repeated into the padding
}

TEST_F(AtlasTest, APivotIsAFractionOrWholePixels) {
  // Whole numbers are pixels of the 20 by 20 drawing: 12 / 20 = 0.6 and 5 / 20 = 0.25. Numbers
  // with a point are fractions already and may lie outside 0 to 1. The "0 1" from SetUp stays as
  // it is, too.
  const std::pair<const char*, const char*> cases[] = {{"12 5", "[0.6,0.25]"}, {"1.2 -0.5", "[1.2,-0.5]"}};
  for (const auto& [written, expected] : cases) {
    Write("kit/frame.svg",
          std::string("<svg viewBox='0 0 20 20' data-pivot='") + written + "'><rect width='9' height='9'/></svg>");
    Build();
    EXPECT_EQ(Sprite("kit/frame").at("pivot"), boost::json::parse(expected));
  }
}

TEST_F(AtlasTest, DrawsOnlyWhatChanged) {
  // The dot and the frame; the shared file is not drawn.
  EXPECT_EQ(Build().Drawn, 2);
  Atlas::Report again = Build();
  EXPECT_EQ(again.Drawn, 0);
  EXPECT_EQ(again.PagesWritten, 0);
  Write("kit/frame.svg", "<svg viewBox='0 0 9 9'><rect width='9' height='9'/></svg>");
  Atlas::Report changed = Build();
  EXPECT_EQ(changed.Drawn, 1);
  EXPECT_EQ(changed.PagesWritten, 1);
  EXPECT_EQ(Sprite("kit/frame").at("size").at(0), 9);
  // Turns the gradient blue without touching the dot's own file, so the builder has to know which
  // drawings use it.
  Write("shared/colours.svg",
        "<svg><defs><linearGradient id='warm'><stop stop-color='#0000ff'/></linearGradient></defs></svg>");
  EXPECT_EQ(Build().Drawn, 1);  // the frame does not use the shared art
  EXPECT_EQ(Pixel(Sprite("pieces/dot"), 1, 1), 0xffff0000u);
}

TEST_F(AtlasTest, NamesEachBrokenFile) {
  // Four different faults: a tag that is never closed, a gradient that does not exist, no size,
  // and too great a width.
  Write("kit/open.svg", "<svg viewBox='0 0 9 9'><rect></svg>");
  Write("kit/missing.svg", "<svg viewBox='0 0 9 9'><rect fill='url(#nowhere)'/></svg>");
  Write("kit/sizeless.svg", "<svg><rect/></svg>");
  Write("kit/huge.svg", "<svg width='5000' height='10'><rect/></svg>");
  try {
    Build();
    FAIL() << "broken art was accepted";
  } catch (const std::exception& error) {
    std::string message = error.what();
    // Three line breaks separate four messages. The build must therefore go on after the first
    // broken file and report them together.
    EXPECT_EQ(std::count(message.begin(), message.end(), '\n'), 3) << message;
    for (const char* file : {"open.svg: ", "missing.svg: ", "sizeless.svg: ", "huge.svg: "})
      EXPECT_NE(message.find(file), std::string::npos) << message;
  }
}

}  // namespace
