#include "support/ScreenPictures.h"

#include <cstdlib>
#include <filesystem>
#include <map>

#include "app/game/GameManager.h"
#include "engine/input/Seen.h"
#include "engine/objects/Objects.h"
#include "engine/objects/Scenes.h"
#include "support/PictureTest.h"
#include "ui/framework/APanelController.h"
#include "ui/framework/UIWindow.h"

namespace {

// Some screens close by themselves within a second, and others are still building up after two.
constexpr int PictureFrames[] = {1, 20, 40, 70, 110, 170};

const char* ScreenPictureFolder() { return std::getenv("KNOTWELL_SCREEN_PICTURES"); }

// Gives the window the size that pictures are wanted in; true when it had that size already.
bool UsePictureWindow() {
  const char* window = std::getenv("KNOTWELL_SCREEN_WINDOW");
  Vec2Int pixels;
  if (!window || std::sscanf(window, "%dx%d", &pixels.x, &pixels.y) != 2) return true;
  Engine::Drawing::Current().drawsOnlyWhenNeeded = true;
  if (Engine::Screen::Current().WindowPixels() == pixels) return true;
  PictureTest::Window().SetSize(pixels);
  PictureTest::Window().Measure();
  return false;
}

// The pages of the main menu are always open, but only one of them is scrolled into view.
bool IsInView(const UIScreen& screen) {
  const auto* panel = dynamic_cast<const UIPanel*>(&screen);
  if (!panel || panel->PageIndex() < 0) return true;
  const std::optional<Engine::Rect> seen = Engine::SeenRect(screen.GetObject());
  return seen && seen->width > Engine::Screen::Width - 1;
}

// The front popup, or else the front window. The level's window leaves the panels in view, and those that come and go
// cover the level in turn.
std::vector<const UIScreen*> UncoveredScreens() {
  const auto isLevel = [](const UIScreen* screen) {
    return screen->ScreenId() == "BoardGameplayWindow_Meta" || screen->ScreenId() == "SuperPowerPanel";
  };
  std::vector<const UIScreen*> uncovered;
  for (const UIScreen* screen : Engine::Objects::Current().Root().GetAllInChildren<UIScreen>()) {
    if (dynamic_cast<const UIWindow*>(screen) && !isLevel(screen)) uncovered.clear();
    if (screen->IsVisible() && IsInView(*screen)) uncovered.push_back(screen);
  }
  if (!std::all_of(uncovered.begin(), uncovered.end(), isLevel)) std::erase_if(uncovered, isLevel);
  return uncovered;
}

class ScreenPhotographer : public Engine::Service {
 public:
  explicit ScreenPhotographer(Engine::Loop& loop) : Service(loop) {
    loop.In(Engine::Phase::FrameEnd).Add(this, &ScreenPhotographer::OnFrameEnd);
  }

 private:
  void OnFrameEnd() {
    std::map<std::string, int> before = std::exchange(_uncoveredFrames, {});
    if (Engine::Scenes::IsLoaded(Engine::Scenes::Loading)) return;
    for (const UIScreen* screen : UncoveredScreens()) {
      const int frames = _uncoveredFrames[screen->ScreenId()] = before[screen->ScreenId()] + 1;
      if (std::find(std::begin(PictureFrames), std::end(PictureFrames), frames) != std::end(PictureFrames))
        Write(screen->ScreenId(), frames);
    }
  }

  // A picture of the whole game ranks above one of a screen that a test has opened on its own.
  static void Write(const std::string& screenId, int frames) {
    const int rank = (GameManager::Instance() ? 2000 : 1000) + frames;
    const std::string file = Format("{}/{}.{}.png", ScreenPictureFolder(), screenId, rank);
    if (std::filesystem::exists(file) || !Engine::FindActive("adDialog").empty()) return;
    // A test may have resized the window.
    if (UsePictureWindow()) Engine::Drawing::Current().Shoot().Write(file);
  }

  std::map<std::string, int> _uncoveredFrames;
};

}  // namespace

void ScreenPictures::Attach() {
  if (!ScreenPictureFolder()) return;
  UsePictureWindow();
  Engine::Loop::Of<ScreenPhotographer>();
}
