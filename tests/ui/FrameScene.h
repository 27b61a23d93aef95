/*
 * Builds the UI frame on a private asset folder, so that a test can add its own screens beside the
 * game's real assets. The folder is made of links to the game's files, and FrameTest creates the
 * frame from it before a test body runs.
 */
#pragma once
#include "engine/canvas/Canvas.h"
#include "engine/input/Touches.h"
#include "engine/objects/Objects.h"
#include "support/AssetFolder.h"
#include "support/GameTest.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/framework/UISettings.h"

// The game's assets, with a screens folder that the test fills.
class ScreenFolder : public AssetFolder {
 public:
  ScreenFolder() {
    namespace fs = std::filesystem;
    const fs::path game = fs::path(KNOTWELL_SOURCE) / "assets", here = Engine::AssetRoot();
    fs::create_directories(here / "templates");
    // The templates folder is skipped as a link because it must be a real one: writing through a
    // link would change the game's files. Its screens are left out and come from WriteScreen.
    for (const fs::path& folder : {fs::path("."), fs::path("templates")})
      for (const auto& entry : fs::directory_iterator(game / folder))
        if (const fs::path name = entry.path().filename(); name != "templates" && name != "screens")
          fs::create_symlink(entry.path(), here / folder / name);
  }
  void WriteScreen(const std::string& screenId, const std::string& components, const std::string& more = {}) const {
    Write("templates/screens/" + screenId + ".json",
          R"({"rect": "fill", "components": [)" + components + "]" + (more.empty() ? "" : ", " + more) + "}");
  }
};

class FrameTest : public GameTest {
 protected:
  FrameTest() {
    World->Get<Engine::Objects>();
    Frame = UISettings().CreateUIInstance(false, {});
    World->Step(0);
  }

  // A step after the press and another after the release let the world see both.
  void Tap(Engine::Vec2 place) {
    auto& touches = Engine::Touches::Current();
    touches.Press(place);
    World->Step(0.02f);
    touches.Release(place);
    World->Step(0.02f);
  }

  ScreenFolder Assets;
  Ref<UIFrame> Frame;
};
