/*
 * Runs the sound builder on short recipes in a temporary folder and checks the clips that it
 * writes, then tests the reading of a score by itself. A test writes its recipes as JSON next to
 * the voices from SetUp, builds, and decodes the resulting Ogg files to look at their samples.
 * Later builds in a test find the output of the earlier ones, which shows what is rendered again
 * and what is removed.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include <cmath>
#include <fstream>

#include "sound/Build.h"
#include "sound/Ogg.h"
#include "sound/Score.h"

namespace {

namespace fs = std::filesystem;

constexpr const char* Voices = R"({"voices": {
  "organ": [{"wave": "sine", "envelope": [0.01, 0.01, 1, 0.05]}]
}})";

class SoundTest : public testing::Test {
 protected:
  void SetUp() override {
    fs::remove_all(_folder);
    fs::create_directories(_folder);
    Write("voices", Voices);
  }
  void TearDown() override { fs::remove_all(_folder); }

  void Write(const std::string& name, const std::string& text) { std::ofstream(_folder / (name + ".json")) << text; }
  Sound::Report Build() { return Sound::Build(_folder, _folder / "out"); }
  // One entry for each channel: the effects here have one, the music has two.
  std::vector<Sound::Samples> Clip(const std::string& name) {
    return Sound::ReadOgg(_folder / "out" / (name + ".ogg"));
  }

  fs::path _folder = fs::temp_directory_path() / ("knotwell-sound-test-" + std::to_string(getpid()));
};

// The default of -1 becomes the largest possible number, which the loop then cuts to the clip's
// length. An empty range gives 0.
float Peak(const Sound::Samples& samples, std::size_t from = 0, std::size_t to = -1) {
  float peak = 0;
  for (std::size_t i = from; i < std::min(to, samples.size()); ++i) peak = std::max(peak, std::abs(samples[i]));
  return peak;
}

TEST_F(SoundTest, AnEffectHasItsRecipesLengthAndEndsInSilence) {
  // The first effect cuts off a layer of 2 seconds at 0.75, with a drive that makes it loud. The
  // second gives no length and takes that of its layer.
  Write("effects", R"({
    "long": {"length": 0.75, "layers": [{"wave": "square", "pitch": "A4", "length": 2, "drive": 4}]},
    "click": {"layers": [{"wave": "noise", "length": 0.01}]}
  })");
  Build();
  for (auto [name, seconds] : {std::pair{"long", 0.75}, std::pair{"click", 0.01}}) {
    auto channels = Clip(name);
    ASSERT_EQ(channels.size(), 1u);
    EXPECT_NEAR(double(channels[0].size()) / Sound::Rate, seconds, 0.001) << name;
    EXPECT_LT(Peak(channels[0]), 1) << name;
    EXPECT_GT(Peak(channels[0]), 0.1) << name;
    // A clip that stopped at a high value would end with an audible click.
    EXPECT_LT(std::abs(channels[0].back()), 0.02) << name;
  }
}

TEST_F(SoundTest, ALoopHasNoSeam) {
  // The last note starts before the end and sounds on over the start: 4 beats of half a second.
  Write("music", R"({"loop": {"music": {"tempo": 120, "order": "A", "tracks": {"tune": {"voice": "organ", "reverb": 0}},
    "sections": {"A": {"chords": "C", "tracks": {"tune": ".:3 A4:3"}}}}}})");
  EXPECT_THROW(Build(), std::runtime_error);  // 6 beats do not fill a bar of 4
  Write("music",
        R"({"loop": {"music": {"tempo": 120, "order": "A A", "tracks": {"tune": {"voice": "organ", "reverb": 0}},
    "sections": {"A": {"chords": "C C", "tracks": {"tune": ".:7 A4:1"}}}}}})");
  Build();
  auto channels = Clip("loop");
  ASSERT_EQ(channels.size(), 2u);
  const Sound::Samples& left = channels[0];
  // Section A has two bars of 4 beats and is played twice, which makes 16 beats of half a second.
  // What rings on after the last beat must not make the file longer.
  ASSERT_EQ(left.size(), std::size_t(8 * Sound::Rate));
  // The largest jump between neighbouring samples near the end serves as the measure. The jump
  // from the last sample back to the first may be hardly larger, or the loop would click.
  float step = 0;
  for (std::size_t i = left.size() - 1000; i + 1 < left.size(); ++i)
    step = std::max(step, std::abs(left[i + 1] - left[i]));
  EXPECT_LT(std::abs(left.front() - left.back()), 1.5f * step);
  // The tune begins with a rest of 7 beats, so a sound in the first 500 samples can come only from
  // the last note, which starts at 7.5 seconds and fades out past the end.
  EXPECT_GT(Peak(left, 0, 500), 0.5f * Peak(left)) << "what rang on at the end is missing at the start";
}

TEST_F(SoundTest, RendersOnlyWhatChanged) {
  Write(
      "effects",
      R"({"a": {"layers": [{"voice": "organ", "notes": "C4"}]}, "b": {"variants": 2, "layers": [{"voice": "organ"}]}})");
  // One clip for "a" and two variants of "b".
  EXPECT_EQ(Build().Rendered, 3);
  EXPECT_EQ(Build().Rendered, 0);
  // Changes the note of "a" and drops "b", whose clips must then disappear from the output.
  Write("effects", R"({"a": {"layers": [{"voice": "organ", "notes": "D4"}]}})");
  EXPECT_EQ(Build().Rendered, 1);
  EXPECT_FALSE(fs::exists(_folder / "out/b-1.ogg"));
}

TEST_F(SoundTest, ErrorsNameTheirFileAndLocation) {
  // Each recipe comes with a part of the message it must cause: a misspelt key with its path, an
  // unknown note, an unknown voice, and broken JSON with its line, here the second.
  for (auto [recipe, message] : std::initializer_list<std::pair<const char*, const char*>>{
           {R"({"a": {"layers": [{"wave": "sine", "pich": 3}]}})", "effects.json: a/layers/0: 'pich'"},
           {R"({"a": {"layers": [{"voice": "organ", "notes": "C4 H4"}]}})", "'H4' is no note"},
           {R"({"a": {"layers": [{"voice": "lute"}]}})", "there is no voice 'lute'"},
           {"{\"a\":\n{]}", "effects.json:2: "}}) {
    Write("effects", recipe);
    try {
      Build();
      // Does not end the test, so the remaining recipes are tried as well.
      ADD_FAILURE() << recipe << " was accepted";
    } catch (const std::exception& error) {
      EXPECT_NE(std::string(error.what()).find(message), std::string::npos) << error.what();
    }
  }
}

TEST(ScoreTest, PatternsFollowTheChords) {
  Sound::Tune tune;
  tune.Tempo = 60;
  tune.Order = "A";
  tune.Tracks["t"].From = "C4";
  tune.Sections["A"].Chords = "C:2 Am/E:2";
  std::vector<int> pitches;
  // Counted up from C4, the first tone of C major is 60 and the fourth is the C an octave higher,
  // 72. Under Am/E both r and f give the E above C4, 64, which is the chord's bass and also its
  // fifth.
  tune.Sections["A"].Tracks["t"] = "1 4 | r f";
  // The formula turns a frequency into a note number: 440 gives 69, and about 261.6 gives 60.
  // Rounding takes up the small error.
  for (const Sound::Note& note : Sound::ReadTrack(tune, "t"))
    pitches.push_back(int(std::lround(69 + 12 * std::log2(note.Pitch / 440))));
  EXPECT_EQ(pitches, (std::vector{60, 72, 64, 64}));
}

}  // namespace
