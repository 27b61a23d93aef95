#include "support/PictureTest.h"

#include <cstdlib>
#include <filesystem>

PictureTest::PictureTest() { SetWindow(270, 480); }

Engine::Window& PictureTest::Window() {
  static Engine::Window window("Knotwell", {270, 480}, true);
  return window;
}

void PictureTest::SetWindow(int width, int height) {
  Window().SetSize({width, height});
  Window().Measure();
}

void ExpectLooksLike(const std::string& name, const Engine::Picture& seen) {
  // Another driver rounds and filters a little differently.
  constexpr float Tolerance = 14;
  const std::string wanted = "tests/pictures/" + name + ".png";
  const char* mode = std::getenv("KNOTWELL_PICTURES");
  if (mode && std::string(mode) == "write") {
    EXPECT_TRUE(seen.Write(wanted)) << wanted;
    return;
  }
  ASSERT_TRUE(std::filesystem::exists(wanted)) << wanted;
  const float difference = Engine::Difference(Engine::Picture::Read(wanted), seen);
  if (difference <= Tolerance) return;
  const auto found = std::filesystem::temp_directory_path() / (name + "-seen.png");
  seen.Write(found.string());
  ADD_FAILURE() << found << " differs from " << wanted << " by " << difference;
}
