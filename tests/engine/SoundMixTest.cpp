/*
 * Plays sounds through the game's own mixer and judges the samples it puts out, with no need to
 * listen. Recording starts in the fixture; running the world produces samples, and each Record
 * hands over what has gathered since the last. The samples are floats with the two channels in
 * turn, and the tests compare their energy, peaks and jumps.
 */
#include <algorithm>
#include <cmath>
#include <span>

#include "engine/base/Folders.h"
#include "engine/objects/Object.h"
#include "engine/sound/SoundFile.h"
#include "engine/sound/Sounds.h"
#include "support/EngineTest.h"

namespace {

// Measures the samples that the audio library sends to the speakers.
class SoundMixTest : public EngineTest {
 protected:
  SoundMixTest() { Engine::Sounds::Current().StartRecording(); }

  std::vector<float> Record(double seconds, float frame = 1.0f / 60) {
    World->Run(seconds, frame);
    return Engine::Sounds::Current().TakeRecording();
  }
  void Play(const char* clip) {
    Source.clip = Engine::SoundClip::Find(clip);
    Source.Play();
  }

  template <class Sample>
  static double Energy(const std::vector<Sample>& samples) {
    // Summed as double, so squares of 16-bit samples cannot overflow.
    double sum = 0;
    for (const double sample : samples) sum += sample * sample;
    return sum;
  }
  // The largest jump between two samples of one channel.
  static float LargestStep(std::span<const float> samples) {
    float step = 0;
    // Two places back is the previous sample of the same channel.
    for (std::size_t i = 2; i < samples.size(); ++i) step = std::max(step, std::abs(samples[i] - samples[i - 2]));
    return step;
  }

  Engine::SoundSource& Source = Engine::Object::New("source").Add<Engine::SoundSource>();
};

TEST_F(SoundMixTest, MonoEffectsAndStereoMusicAreAmplifiedAlike) {
  constexpr int Seconds = 2;
  const auto decibelsOf = [&](const char* clip) {
    Engine::SoundFile file(Engine::GeneratedRoot() / Engine::Format("sound/{}.ogg", clip));
    // Energy per channel, with 16-bit samples scaled to the range of the recorded floats. A mono
    // clip sent unchanged to both speakers gives twice its energy, halved below, and so 0
    // decibels.
    const double stored = Energy(file.Read(Seconds * file.Rate())) / file.Channels() / (32768.0 * 32768);
    Play(clip);
    return 10 * std::log10(Energy(Record(Seconds)) / 2 / stored);
  };
  const double effect = decibelsOf("reward-screen");
  EXPECT_NEAR(effect, decibelsOf("music-menu"), 0.5);
  EXPECT_NEAR(effect, 0, 3);
}

TEST_F(SoundMixTest, ManyLoudSoundsAtOnceDoNotClip) {
  for (int i = 0; i < 10; ++i) Source.PlayOnce(Engine::SoundClip::Find("bomb"));
  const std::vector<float> mix = Record(1);
  // The lowest and highest of an empty range are undefined.
  ASSERT_FALSE(mix.empty());
  const auto [lowest, highest] = std::ranges::minmax(mix);
  // The lower bound rules out a mix that avoids clipping merely by being quiet.
  EXPECT_THAT(std::max(-lowest, highest), testing::AllOf(testing::Gt(0.7f), testing::Le(1)));
}

TEST_F(SoundMixTest, AStoppedSoundEndsWithoutAClick) {
  // Ten different moments, so that the stop meets the wave at different heights.
  for (int frames = 15; frames < 25; ++frames) {
    Play("seven-streak-down-fall");  // a smooth tone
    std::vector<float> mix = Record(frames / 60.0);
    const float playing = LargestStep(mix);
    Source.Stop();
    const std::vector<float> ending = Record(0.05);
    // Joined to the part before, so that a jump at the very moment of stopping counts too.
    mix.insert(mix.end(), ending.begin(), ending.end());
    EXPECT_LE(LargestStep(mix), 1.2f * playing) << "stopped after " << frames << " frames";
    EXPECT_EQ(Energy(Record(0.05)), 0);
  }
}

// The sound starts at the end of a slow frame, and the game's clock learns of that frame's length only in the next.
TEST_F(SoundMixTest, ASlowFrameDoesNotCutOffTheSoundThatItStarted) {
  Play("button-locked");
  const double whole = Energy(Record(0.5));
  ASSERT_GT(whole, 0);
  Play("button-locked");
  World->Step(1.0f / 60);
  // Nothing is taken in between, so the last recording also holds what these two frames produced.
  World->Step(0.25f);
  EXPECT_NEAR(Energy(Record(0.5)), whole, 0.01 * whole);
}

TEST_F(SoundMixTest, StoppedSoundsGiveTheirVoicesBack) {
  Source.loop = true;
  for (int i = 0; i < 100; ++i) {
    // Every tenth start is music, and each start replaces a sound that is still looping.
    Play(i % 10 ? "well-done-success" : "music-level");
    World->Step(1.0f / 60);
  }
  Source.Stop();
  Record(0.05);
  // Heard only if a voice is free after 100 starts. It also has to end, although the source is set
  // to loop.
  Source.PlayOnce(Engine::SoundClip::Find("button-click"));
  EXPECT_GT(Energy(Record(0.2)), 1);
  EXPECT_EQ(Energy(Record(0.2)), 0);
}

}  // namespace
