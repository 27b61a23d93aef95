/*
 * Turns a folder of JSON recipes into Ogg clips and renders only those whose stored key no longer
 * matches. Build reads the instruments, expands the recipes into a list of clips on one thread,
 * and then renders in parallel, where each worker changes only its own clip. Render makes the
 * samples of one clip, either from music tracks in a looping stereo mix or from the layers of an
 * effect. Errors are gathered and thrown together, and old clips are removed only after a build
 * without errors.
 */
#include "Build.h"

#include <atomic>
#include <fstream>
#include <set>
#include <stdexcept>

#include "../common/Hash.h"
#include "../common/Parallel.h"
#include "Finish.h"
#include "Mix.h"
#include "Ogg.h"
#include "Player.h"

namespace Sound {
namespace {

namespace fs = std::filesystem;
namespace json = boost::json;

constexpr const char* Version = "1";  // a change of the synthesiser makes every clip stale
constexpr const char* InstrumentFile = "voices.json";
constexpr const char* GameFile = "sounds.json";  // maps the game's sounds to clips

struct Clip {
  std::string Name, File, Key, Error;
  json::value Recipe;
};

json::value ReadJson(const fs::path& path) {
  std::ifstream stream(path, std::ios::binary);
  std::string text(std::istreambuf_iterator<char>(stream), {});
  json::parse_options options;
  options.allow_comments = options.allow_trailing_commas = true;
  json::error_code error;
  json::stream_parser parser({}, options);
  std::size_t used = parser.write_some(text, error);
  // Text that merely stops early, such as "[1,", is no error until the parser is told that nothing
  // follows.
  if (!error) parser.finish(error);
  if (error) {
    auto line = 1 + std::count(text.begin(), text.begin() + std::ptrdiff_t(used), '\n');
    throw std::runtime_error(path.string() + ":" + std::to_string(line) + ": " + error.message());
  }
  return parser.release();
}

// Walks the whole tree and takes the value of each "clip" key as a name. Unknown names are
// appended to the errors instead of thrown, so one run reports them together.
void CheckClipNames(const json::value& value, const std::set<std::string>& clips, std::string& errors) {
  if (value.is_array())
    for (const json::value& part : value.as_array()) CheckClipNames(part, clips, errors);
  if (!value.is_object()) return;
  for (const auto& [key, part] : value.as_object())
    if (key != "clip")
      CheckClipNames(part, clips, errors);
    else if (!clips.contains(std::string(part.as_string())))
      errors += std::string(GameFile) + ": there is no recipe for '" + std::string(part.as_string()) + "'\n";
}

}  // namespace

std::vector<Samples> Render(const Sound& sound, const Instruments& instruments, const std::string& name) {
  // Seeding with the name makes a clip come out the same in each build, while variants of one
  // recipe, such as hit-1 and hit-2, still differ.
  Random random(std::stoull(Tools::Hash(name), nullptr, 16));
  if (!sound.Music.Order.empty()) {
    Mix mix(LengthOf(sound.Music));
    for (const auto& [trackName, track] : sound.Music.Tracks) {
      Layer layer;
      layer.Voice = track.Voice;
      layer.GainSpread = 0.12;
      std::vector<Note> notes = ReadTrack(sound.Music, trackName);
      // Slight timing jitter sounds less mechanical.
      for (Note& note : notes) note.Start += 0.006 * random.Part();
      PlayAll(layer, notes, instruments, random, [&](const Samples& samples, double seconds, double gain) {
        mix.Add(samples, seconds, gain * track.Gain, track.Pan, track.Reverb);
      });
    }
    // The reverb amount is 1 here because each track has already scaled its own send.
    std::vector<Samples> channels = mix.Finish(1, sound.Room);
    FinishLoop(channels, sound.Level);
    return channels;
  }

  Mix mix;
  for (std::size_t i = 0; i < sound.Layers.size(); ++i) try {
      const Layer& layer = sound.Layers[i];
      std::vector<Note> notes = ReadNotes(layer.Notes.empty() ? "X" : layer.Notes);
      // Converts beats to seconds: with a beat of 0.25, a note at 3 starts at 0.75 s.
      for (Note& note : notes) note.Start *= layer.Beat, note.Length *= layer.Beat;
      PlayAll(layer, notes, instruments, random,
              [&](const Samples& samples, double seconds, double gain) { mix.Add(samples, seconds, gain); });
    } catch (const std::exception& error) {
      // The message starts with the place inside the recipe. Build looks for that leading slash
      // when it joins the message to the clip's name.
      throw std::runtime_error("/layers/" + std::to_string(i) + ": " + error.what());
    }
  // An effect is mono. Its layers are added without panning, so the left channel alone holds the
  // full dry sound.
  Samples samples = std::move(mix.Finish(sound.Reverb, sound.Room)[0]);
  if (samples.empty()) throw std::runtime_error("it has no layers");
  FinishEffect(samples, sound.Length, sound.Level);
  return {samples};
}

Report Build(const fs::path& recipes, const fs::path& out) {
  if (!fs::is_directory(recipes)) throw std::runtime_error(recipes.string() + ": is no folder");
  fs::create_directories(out);
  // The set sorts the paths, so clips and messages keep one order whatever the folder listing
  // gives.
  std::set<fs::path> files;
  for (const auto& entry : fs::directory_iterator(recipes))
    if (entry.path().extension() == ".json") files.insert(entry.path());

  json::value voices = ReadJson(recipes / InstrumentFile);
  Instruments instruments;
  try {
    instruments = ReadInstruments(voices);
  } catch (const std::exception& error) {
    throw std::runtime_error((recipes / InstrumentFile).string() + error.what());
  }
  // Goes into each clip's key, so a change to one instrument makes all clips stale. Serializing
  // the parsed value leaves out comments and spacing, so editing those renders nothing anew.
  std::string shared = Version + json::serialize(voices);

  std::vector<Clip> clips;
  std::set<std::string> names;
  std::string errors;
  for (const fs::path& file : files) {
    if (file.filename() == InstrumentFile || file.filename() == GameFile) continue;
    json::value list = ReadJson(file);
    for (const auto& [name, recipe] : list.as_object()) {
      const json::value* variants = recipe.as_object().if_contains("variants");
      int count = variants ? variants->to_number<int>() : 1;
      for (int i = 1; i <= count; ++i) {
        Clip& clip = clips.emplace_back();
        // Three variants of "hit" become hit-1, hit-2 and hit-3; a single one keeps the plain
        // name.
        clip.Name = std::string(name) + (count > 1 ? "-" + std::to_string(i) : "");
        clip.File = file.string();
        clip.Recipe = recipe;
        // The name is hashed too, because it seeds the random generator.
        clip.Key = Tools::Hash(shared + clip.Name + json::serialize(recipe));
        // Expanded names can clash as well: "hit" with two variants collides with a recipe called
        // "hit-1".
        if (!names.insert(clip.Name).second) errors += clip.File + ": there are two recipes for " + clip.Name + "\n";
      }
    }
  }

  std::atomic<int> rendered = 0;
  Tools::ForEachIndex(clips.size(), [&](std::size_t index) {
    Clip& clip = clips[index];
    fs::path path = out / (clip.Name + ".ogg");
    try {
      // A missing file yields an empty key, so a new clip is rendered like a changed one.
      if (ReadKey(path) == clip.Key) return;
      WriteOgg(path, Render(ReadSound(clip.Recipe), instruments, clip.Name), clip.Key);
      ++rendered;
    } catch (const std::exception& error) {
      std::string what = error.what();
      // Gives "hit/layers/0: ..." when the message starts with a place, and "hit: ..." otherwise.
      clip.Error = clip.File + ": " + clip.Name + (what.starts_with('/') ? "" : ": ") + what;
    }
  });
  // Collected after the parallel part, in clip order, so the report does not depend on which
  // worker finished first.
  for (const Clip& clip : clips)
    if (!clip.Error.empty()) errors += clip.Error + "\n";
  if (fs::exists(recipes / GameFile)) CheckClipNames(ReadJson(recipes / GameFile), names, errors);
  if (!errors.empty()) {
    errors.pop_back();
    throw std::runtime_error(errors);
  }
  for (const auto& entry : fs::directory_iterator(out))
    if (entry.path().extension() == ".ogg" && !names.contains(entry.path().stem().string())) fs::remove(entry.path());
  return {int(clips.size()), rendered};
}

}  // namespace Sound
