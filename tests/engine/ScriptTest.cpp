/*
 * Plays written commands such as taps, drags and key presses against a small canvas and checks
 * what the game receives and what a dump says of it. The script moves the world on through its
 * Step function, which some tests replace to watch or change the scene between frames. Scripts and
 * dumps count y from the top, while the scene's rectangles and the touches count it from the
 * bottom.
 */
#include "CanvasScene.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/RectMask.h"
#include "engine/data/Bytes.h"
#include "engine/device/Application.h"
#include "engine/device/Keyboard.h"
#include "engine/draw/Drawing.h"
#include "engine/input/Dump.h"
#include "engine/input/Script.h"
#include "engine/input/Seen.h"
#include "engine/objects/Scenes.h"
#include "engine/text/Label.h"
#include "support/EngineTest.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// A button with a picture and a word in it, which counts its clicks.
class ScriptTest : public EngineTest {
 protected:
  void SetUp() override {
    Play.Clicked.Add(&Play, [this] { ++Clicks; });
    Word.text = "Play!";
    Drawing::Current().drawsOnlyWhenNeeded = true;
    World->Step(0.1f);
  }

  CanvasScene Scene;
  // Members are made in the order they are declared, so the scene must come before the button, and
  // the button before the picture and the word inside it.
  Button& Play = Scene.Add<Button>("play", {100, 200, 300, 100});
  Image& Face = Scene.Add("face", {100, 200, 300, 100}, &Play.GetObject());
  Label& Word = Scene.Add<Label>("word", {150, 200, 200, 100}, &Play.GetObject());
  // The member hides the type of the same name, hence the full name of the type.
  Engine::Script Script{*World};
  int Clicks = 0;
};

TEST_F(ScriptTest, TapsWhatAFingerReaches) {
  for (const std::string way :
       {"tap 250 1750", "tap play", "tap word", "tap canvas/play", "tap play/face # by its path"}) {
    Clicks = 0;
    EXPECT_TRUE(Script.Run(way)) << way;
    EXPECT_EQ(Clicks, 1) << way;
  }
  EXPECT_TRUE(Script.Run("# tap play\n\n  wait 0.5 "));
  // The tap in the comment must not count, so the one click is still that of the loop's last
  // round.
  EXPECT_EQ(Clicks, 1);
}

TEST_F(ScriptTest, WaitsForWhatIsCoveredButNotForEver) {
  Image& cover = Scene.Add("cover", {0, 0, 1080, 2000});
  const double before = Time::UnscaledNow();
  Object& object = cover.GetObject();
  Script.Step = [&](float seconds) {
    World->Step(seconds);
    // The cover goes away after one second, while the script is still trying to tap.
    if (Time::UnscaledNow() > before + 1) object.SetActive(false);
  };
  EXPECT_TRUE(Script.Run("tap play"));
  EXPECT_EQ(Clicks, 1);
  EXPECT_NEAR(Time::UnscaledNow(), before + 1.1, 0.05);

  // This Step no longer takes the cover away, so the tap has to give up by itself.
  Script.Step = [&](float seconds) { World->Step(seconds); };
  object.SetActive(true);
  Scene.Add("gone", {3000, 0, 10, 10});
  // A failing line does not stop the script. Eight of the nine lines fail, each with a message of
  // its own, and only "wait 0" succeeds.
  EXPECT_FALSE(Script.Run("tap play\ntap gone\ntap nowhere\ntap\ndrag 1 2\nwait -1\nkey q\nfly\nwait 0"));
  EXPECT_THAT(
      Script.Failures(),
      ElementsAre(HasSubstr("line 1, tap play: the object is covered or input is blocked"), HasSubstr("not visible"),
                  HasSubstr("no active object"), HasSubstr("takes a position"), HasSubstr("two or more"),
                  HasSubstr("number of seconds"), HasSubstr("unknown key"), HasSubstr("unknown command")));
}

TEST_F(ScriptTest, WhatNobodyCouldDoIsNotDone) {
  // The canvas is 1080 by 2000, so the first two lines miss it by one. The device /dev/full can be
  // opened but refuses each write, so the dump must notice that writing failed.
  for (const char* line : {"tap 1081 5", "tap 5 2001", "drag -1 5 5 5", "drag 5 5 1e30 5", "wait 1e30", "wait 1 2",
                           "shot", "dump /dev/full"})
    EXPECT_FALSE(Script.Run(line)) << line;
}

TEST_F(ScriptTest, ADragPassesAllPlacesNoFasterThanAHand) {
  std::vector<Vec2> seen;
  Script.Step = [&](float seconds) {
    World->Step(seconds);
    for (const Touch& touch : Touches::Current().All()) seen.push_back(touch.Position);
  };
  EXPECT_TRUE(Script.Run("drag 100 100 180 100 180 200"));
  ASSERT_EQ(seen.size(), 7u);
  // 100 from the top is 2000 - 100 = 1900 from the bottom. The first leg of 80 takes two steps of
  // 40, and the corner itself is touched before the drag turns.
  EXPECT_EQ(seen[0], Vec2(100, 1900));
  EXPECT_EQ(seen[1], Vec2(140, 1900));
  EXPECT_EQ(seen[2], Vec2(180, 1900));
  EXPECT_EQ(seen[6], Vec2(180, 1800));
}

TEST_F(ScriptTest, WhatIsSeenIsCutAndFaded) {
  const auto place = [this] { return ToText(DumpPlace(Word.GetObject())); };
  EXPECT_EQ(place(), "[150,1700,200,100]");
  Object& parent = Play.GetObject();
  auto& mask = parent.Add<RectMask>();
  // The word still reaches from 150 to 350, so the mask leaves only its middle 100.
  parent.GetRect().SetWidth(100);  // from 200 to 300
  EXPECT_EQ(place(), "[200,1700,100,100]");
  mask.SetOn(false);
  parent.Add<CanvasGroup>().alpha = 0;
  EXPECT_EQ(place(), "null");
  // Full opacity returns first, so that the next null can come only from the canvas.
  parent.Get<CanvasGroup>()->alpha = 1;
  Scene.Main.SetOn(false);
  EXPECT_EQ(place(), "null");
}

TEST_F(ScriptTest, TypesOnlyWhereATextIsWritten) {
  EXPECT_FALSE(Script.Run("type a"));
  const auto text = Keyboard::Current().Open("", 10);
  // The space inside the typed text counts: erasing the "e" leaves "Ann " and the "y" completes
  // it.
  EXPECT_TRUE(Script.Run("type Ann e\nkey erase\ntype y\nkey enter"));
  EXPECT_EQ(text->text, "Ann y");
  EXPECT_EQ(text->state, KeyboardState::Done);
}

TEST_F(ScriptTest, ADumpTellsTextsAndButtons) {
  const JsonValue game = DumpGame();
  EXPECT_EQ(ToText(game["texts"]), R"([{"path":"canvas/play/word","text":"Play!","at":[150,1700,200,100]}])");
  EXPECT_EQ(ToText(game["buttons"]), R"([{"path":"canvas/play","text":"Play!","at":[100,1700,300,100],"works":true}])");
  JsonValue read;
  std::string error;
  EXPECT_TRUE(ParseJson(DumpText(), read, error)) << error;
  // No frame passes between the two dumps, so the text must read back as exactly the same value.
  EXPECT_EQ(read, game);
}

TEST_F(ScriptTest, NewIdsFollowFromTheMoment) {
  std::string ids[2];
  for (std::string& id : ids) {
    // Each round makes a new clock and ends it, which sets time and chance back to the same start.
    // Outside the clock the ids differ again.
    const ScriptClock clock;
    id = RandomUuid();
  }
  EXPECT_EQ(ids[0], ids[1]);
  EXPECT_NE(ids[0], RandomUuid());
}

TEST_F(ScriptTest, TheGameHearsOfItsEndAndTheClockGoesOnFromThere) {
  DateTime first, second;
  {
    const ScriptClock clock;
    first = Time::Utc();
    EXPECT_TRUE(Script.Run("wait 60\nquit"));
  }
  EXPECT_TRUE(Application::Current().HasQuit());
  EXPECT_FALSE(Script.Run("wait 1"));
  {
    const ScriptClock clock;
    second = Time::Utc();
  }
  // The second clock goes on where the first ended: 60 s of waiting and one more frame. The
  // tolerance of 0.01 is smaller than a frame of about 0.017 s, so a missing frame would show.
  EXPECT_NEAR(std::chrono::duration<double>(second - first).count(), 60 + 1.0 / 60, 0.01);
}

}  // namespace
