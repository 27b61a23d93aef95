/*
 * Compares the sounds that the game names with the clips that exist, and measures the recorded
 * samples. The first test gathers ids and clip names as sets from source and asset text, then
 * erases whatever has a counterpart, so that the leftovers are the errors. The second decodes the
 * clips one by one and checks loudness, offset and edges.
 */
#include <algorithm>
#include <cmath>
#include <set>

#include "engine/assets/AssetFile.h"
#include "engine/assets/Resources.h"
#include "engine/base/Folders.h"
#include "engine/data/EnumWords.h"
#include "engine/sound/SoundFile.h"
#include "guidance/audio/AudioSettings.h"
#include "support/EngineTest.h"

namespace {

class SoundAssetsTest : public EngineTest {
 protected:
  // Adds the word that follows each `prefix` in the files below `folder`.
  static void CollectWords(const std::filesystem::path& root, const char* folder, const char* ending,
                           std::string_view prefix, std::set<std::string>& words) {
    for (const std::string& name : Engine::ListAssets(root, folder, ending)) {
      const std::string text = Engine::ReadAssetFile(root / (name + ending)).value();
      // The search goes on behind the word just read. In "AudioEnum::Click, AudioEnum::Pop" the
      // first round stops at the comma and stores "Click", the second stores "Pop"; the set drops
      // repeats.
      for (std::size_t at = 0; (at = text.find(prefix, at)) != std::string::npos;) {
        const std::size_t start = at += prefix.size();
        while (std::isalnum(static_cast<unsigned char>(text[at])) || text[at] == '-') ++at;
        words.insert(text.substr(start, at - start));
      }
    }
  }
};

// An id without a clip plays nothing and logs nothing.
TEST_F(SoundAssetsTest, EveryIdInUseHasAClipAndEveryClipIsInUse) {
  std::set<std::string> ids, clips;
  for (const char* ending : {".cpp", ".h"}) CollectWords(KNOTWELL_SOURCE, "src", ending, "AudioEnum::", ids);
  CollectWords(KNOTWELL_SOURCE, "assets", ".json", R"("audioEnum": ")", ids);
  ids.erase("None");
  CollectWords(Engine::AssetRoot(), "Themes", ".json", R"("clip": ")", clips);

  const auto settings = Engine::Resources::Load<AudioSettings>("sound/sounds");
  ASSERT_TRUE(settings);
  // The order of the conditions matters: an id is erased only if its sound has a clip and a volume
  // above zero. A muted sound therefore leaves its id behind for the check below, and a sound
  // whose id is not in use adds no clip.
  for (const auto& [id, sound] : settings->sounds)
    if (sound.clip && sound.volume > 0 && ids.erase(Engine::EnumName(id))) clips.insert(sound.clip.Name());
  EXPECT_THAT(ids, testing::IsEmpty()) << "these are played, but silent";

  for (const AudioData& coin : settings->coinSounds) clips.insert(coin.clip.Name());
  clips.insert({settings->menuMusic.clip.Name(), settings->inGameMusic.clip.Name()});
  for (const std::string& name : Engine::SoundClip::Names()) EXPECT_TRUE(clips.erase(name)) << name << " is not used";
  EXPECT_THAT(clips, testing::IsEmpty()) << "these have no recipe";
}

TEST_F(SoundAssetsTest, NoClipIsSilentClipsOrClicks) {
  constexpr double Full = 32768;
  const std::vector<std::string> names = Engine::SoundClip::Names();
  ASSERT_GT(names.size(), 100u);
  for (const std::string& name : names) {
    SCOPED_TRACE(name);
    Engine::SoundFile file(Engine::GeneratedRoot() / ("sound/" + name + ".ogg"));
    const std::vector<std::int16_t> samples = file.Read(file.Count());
    int peak = 0;
    double sum = 0;
    for (const int sample : samples) {
      peak = std::max(peak, std::abs(sample));
      sum += sample;
    }
    EXPECT_THAT(peak / Full, testing::AllOf(testing::Gt(0.1), testing::Lt(0.95)));
    EXPECT_NEAR(sum / static_cast<double>(samples.size()) / Full, 0, 0.002) << "DC offset";
    if (name.starts_with("music-")) {
      // Music is stereo with interleaved samples, so begin()[0] and end()[-2] are the first and
      // last sample of channel 0, and begin()[1] and end()[-1] those of channel 1.
      for (int channel = 0; channel < 2; ++channel)
        EXPECT_NEAR(samples.begin()[channel] / Full, samples.end()[channel - 2] / Full, 0.005) << "at the loop point";
    } else {
      EXPECT_NEAR(samples.front() / Full, 0, 0.05);  // the compression smears a sharp attack
      EXPECT_NEAR(samples.back() / Full, 0, 0.005);
    }
  }
}

}  // namespace
