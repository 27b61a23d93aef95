/*
 * Draws one showcase screen with the profile frames and a timer in it and compares the result with
 * the stored picture "widgets". Everything that changes the look is set by hand first.
 */
#include "engine/assets/Templates.h"
#include "engine/objects/Objects.h"
#include "foundation/constants/ConstantsManager.h"
#include "foundation/utils/LocalizationUtils.h"
#include "support/PictureTest.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UISettings.h"
#include "ui/widgets/controls/ProfileFrame.h"
#include "ui/widgets/controls/TimerWidget.h"

namespace {

class WidgetsPictureTest : public PictureTest {};

TEST_F(WidgetsPictureTest, AllWidgetsMatchTheirPicture) {
  SetWindow(540, 960);
  Object& managers = Object::New("managers");
  managers.Add<ConstantsManager>();
  managers.Add<LocalizationUtils>();
  const Ref<UIFrame> frame = UISettings().CreateUIInstance(false, {});
  // A fixed background colour leaves nothing behind the widgets to chance.
  frame->camera->clears = true;
  frame->camera->background = {0.25f, 0.5f, 0.6f, 1};
  Object& canvas = frame->MainCanvas().GetObject();
  Object& screen = Engine::Templates::Find("ui/Showcase")->Copy(&canvas);
  int index = 0;
  for (ProfileFrame* profile : screen.GetAllInChildren<ProfileFrame>()) {
    // The frames get the initials a, b, c and so on, and only the third is golden.
    profile->UpdateFrame(std::string(1, static_cast<char>('a' + index)), index == 2, "", index, "");
    profile->UpdateProfileFrameBorder(index, index);
    ++index;
  }
  // Counted from now, so the time left does not depend on when the test runs.
  screen.GetInChildren<TimerWidget>()->SetWaitUntil(Time::Local() + std::chrono::hours(29));
  World->Run(0.5);
  ExpectLooksLike("widgets");
}

}  // namespace
