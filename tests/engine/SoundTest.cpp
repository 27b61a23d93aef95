/*
 * Drives one sound source on simulated time and compares what the source reports with what the
 * mixer lets through. The fixture gives the source the clip "bomb"; a test then starts or changes
 * it, advances World and checks IsPlaying against Heard, which lists the audible clips in the
 * mixer's order. The two may differ, since a delayed or muted sound is playing but not heard. Two
 * tests work at a lower level: one reads a music file in chunks, the other runs the output.
 */
#include <thread>

#include "engine/base/Folders.h"
#include "engine/device/Application.h"
#include "engine/objects/Object.h"
#include "engine/sound/SoundFile.h"
#include "engine/sound/SoundTweens.h"
#include "engine/sound/Sounds.h"
#include "support/EngineTest.h"

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class SoundTest : public EngineTest {
 protected:
  SoundTest() { Source.clip = Bomb; }
  std::vector<std::string> Heard() {
    std::vector<std::string> names;
    for (const SoundClip& clip : Mixer.Audible()) names.push_back(clip.Name());
    return names;
  }

  const SoundClip Bomb = SoundClip::Find("bomb"), Click = SoundClip::Find("button-click");
  Sounds& Mixer = Sounds::Current();
  SoundSource& Source = Object::New("source").Add<SoundSource>();
};

TEST_F(SoundTest, ADelayedSoundCountsAsPlayingAndIgnoresTheTimeScale) {
  Time::SetScale(0.25f);
  Source.PlayAfter(1);
  EXPECT_TRUE(Source.IsPlaying());
  World->Run(0.9, 0.1f);
  EXPECT_THAT(Heard(), IsEmpty());
  // After 0.9 + 0.1 seconds the delay of 1 is over, although at scale 0.25 only a quarter of a
  // second of scaled time has passed.
  World->Run(0.1, 0.1f);
  EXPECT_THAT(Heard(), ElementsAre("bomb"));
  World->Run(Bomb.Length() - 0.01);
  EXPECT_TRUE(Source.IsPlaying());
  World->Run(0.02);
  EXPECT_FALSE(Source.IsPlaying());
  EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(SoundTest, PitchIsTheSpeedAndALoopHasNoEnd) {
  Source.pitch = 4;
  Source.Play();
  // At pitch 4 an eighth of the length plays 4/8, which is half of the clip.
  World->Run(Bomb.Length() / 8);
  EXPECT_TRUE(Source.IsPlaying());
  Source.pitch = 0.5f;  // half of it is left, which now takes as long as the whole
  World->Run(Bomb.Length() * 0.75);
  EXPECT_TRUE(Source.IsPlaying());
  World->Run(Bomb.Length() * 0.3);
  EXPECT_FALSE(Source.IsPlaying());

  Source.loop = true;
  Source.Play();
  World->Run(60, 1);
  EXPECT_TRUE(Source.IsPlaying());
  Source.loop = false;
  EXPECT_FALSE(Source.IsPlaying());
}

TEST_F(SoundTest, OneShotsPlayAlongsideTheClip) {
  Source.Play();
  for (int i = 0; i < 3; ++i) Source.PlayOnce(Click, 0.5f);
  EXPECT_THAT(Heard(), ElementsAre("bomb", "button-click", "button-click", "button-click"));
  // Playing again restarts the clip instead of adding a second one, so "bomb" moves behind the
  // one-shots, which go on.
  Source.Play();
  EXPECT_THAT(Heard(), ElementsAre("button-click", "button-click", "button-click", "bomb"));
  EXPECT_EQ(Source.clip, Bomb);
  Source.SetOn(false);
  EXPECT_THAT(Heard(), IsEmpty());
  // A start while the source is off is dropped, not kept until it is on again.
  Source.Play();
  Source.SetOn(true);
  World->Step(0.1f);
  EXPECT_FALSE(Source.IsPlaying());
}

TEST_F(SoundTest, TheMixerMutesAndFades) {
  Source.group = "Sound";
  Source.Play();
  Source.mute = true;
  EXPECT_THAT(Heard(), IsEmpty());
  EXPECT_TRUE(Source.IsPlaying());
  Source.mute = false;
  Mixer.SetParameter("VolumeOfSound", -100);
  EXPECT_EQ(Mixer.GetParameter("VolumeOfSound"), -80);
  EXPECT_THAT(Heard(), IsEmpty());
  Mixer.SetParameter("VolumeOfSound", 30);
  EXPECT_EQ(Mixer.GetParameter("VolumeOfSound"), 20);
  EXPECT_THAT(Heard(), ElementsAre("bomb"));
  Tweens::Fade(Source, 0, 0.1f);
  World->Run(0.2);
  EXPECT_EQ(Source.volume, 0);
  EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(SoundTest, PausingTheGamePausesEverySound) {
  Source.Play();
  Application::Current().Pause(true);
  World->Step(0.01f);
  World->Run(60, 1);
  Application::Current().Pause(false);
  // Even if the short step above still counted as playing time, 0.01 + Length - 0.05 would stay
  // below the length.
  World->Run(Bomb.Length() - 0.05);
  EXPECT_TRUE(Source.IsPlaying());
  World->Run(0.1);
  EXPECT_FALSE(Source.IsPlaying());
}

TEST_F(SoundTest, ALongSoundIsReadInChunksAndLoops) {
  SoundFile whole(GeneratedRoot() / "sound/music-menu.ogg"), looped(GeneratedRoot() / "sound/music-menu.ogg");
  const auto start = whole.Read(1000), again = [&] {
    // Reads up to 500 frames before the end, so that the looping read of 1500 gives those 500 and
    // then the first 1000 again. A count of 250000 would be read as 100000, 100000 and 49500.
    for (std::int64_t left = looped.Count() - 500; left > 0; left -= 100000)
      looped.Read(std::min<std::int64_t>(left, 100000));
    return looped.Read(1500, true);
  }();
  ASSERT_EQ(again.size(), 1500u * static_cast<unsigned>(looped.Channels()));
  EXPECT_TRUE(std::equal(start.begin(), start.end(), again.end() - static_cast<std::ptrdiff_t>(start.size())));
  // 1000 frames are read already, so without looping fewer than Count are left.
  EXPECT_LT(whole.Read(whole.Count()).size(), static_cast<std::size_t>(whole.Count() * whole.Channels()));
}

// This must pass with or without an audio device.
TEST_F(SoundTest, OutputPlaysPausesAndStopsWithoutErrors) {
  Mixer.StartOutput();
  Source.clip = SoundClip::Find("music-menu");
  Source.priority = 0;
  Source.loop = true;
  Source.Play();
  for (int i = 0; i < 40; ++i) Source.PlayOnce(Click);
  for (int i = 0; i < 10; ++i) {
    World->Step(0.02f);
    std::this_thread::sleep_for(std::chrono::milliseconds(5));
  }
  Application::Current().Pause(true);
  World->Step(0.02f);
  Application::Current().Pause(false);
  Source.Stop();
  World->Step(0.02f);
  EXPECT_THAT(Heard(), IsEmpty());
}

TEST_F(SoundTest, AnUnknownNameLogsOneError) {
  EXPECT_FALSE(SoundClip::Find("nothing"));
  EXPECT_THAT(TakeErrors(), ElementsAre("There is no sound nothing"));
}

}  // namespace
