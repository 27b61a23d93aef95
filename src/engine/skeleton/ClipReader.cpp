/*
 * Reads animation clips from JSON into keyed values, steps and events. ReadClips first completes a
 * clip that is based on an earlier one, then ReadClip walks through its members. The caller's find
 * function turns each target's name into an index and rest values. Numeric channels go through
 * ReadValues, and pictures and orders, which change in steps, through ReadSteps. Key times are
 * checked for order and against the clip's duration as they are read.
 */
#include "engine/skeleton/ClipReader.h"

#include <algorithm>
#include <span>

#include "engine/data/Record.h"

namespace Engine {

namespace {
using Key = KeyedValue::Key;

// One JSON name can drive several channels. Their order is that of the numbers in a key, so the
// first number of "move" is x and the second y.
struct ValueName {
  std::string_view Name;
  std::vector<Channel> Channels;
};

const std::vector<ValueName>& ValueNames() {
  using enum Channel;
  // The list is static and constant, so the pointers that FindValue returns stay valid.
  static const std::vector<ValueName> names{
      {"x", {X}},
      {"y", {Y}},
      {"move", {X, Y}},
      {"turn", {Turn}},
      {"scaleX", {ScaleX}},
      {"scaleY", {ScaleY}},
      {"scale", {ScaleX, ScaleY}},
      {"squash", {Squash}},
      {"shear", {Shear}},
      {"alpha", {Alpha}},
      {"color", {Red, Green, Blue}},
  };
  return names;
}

const ValueName* FindValue(std::string_view name) {
  for (const ValueName& known : ValueNames())
    if (known.Name == name) return &known;
  return nullptr;
}

// A single number is used for all components.
std::vector<float> ReadParts(std::span<const JsonValue> from, std::size_t count, JsonReader& reader) {
  std::vector<float> parts;
  // Only "color" has three channels, so a single text here is a colour. Its alpha is not used.
  if (count == 3 && from.size() == 1 && from[0].IsText()) {
    Color color;
    JsonOf<Color>::Read(from[0], color, reader);
    return {color.r, color.g, color.b};
  }
  for (const JsonValue& value : from) JsonOf<float>::Read(value, parts.emplace_back(), reader);
  // A "scale" of 2 becomes 2 and 2. An empty list has nothing to repeat and fails the check below.
  if (parts.size() == 1) parts.resize(count, parts[0]);
  if (parts.size() != count) reader.Fail(Format("expected {} numbers, found {}", count, parts.size()));
  return parts;
}

// Tells keys from a constant: [1, 2] is one pair of numbers, whereas [[0, 1], [1, 2]] is two keys.
bool IsListOfKeys(const JsonValue& value) { return value.IsList() && value.Size() > 0 && value.Items()[0].IsList(); }

// Lets a lone value be read like a list of one. The span refers to the caller's value without
// copying it, so that value must outlive it.
std::span<const JsonValue> ItemsOf(const JsonValue& value) {
  return value.IsList() ? std::span<const JsonValue>(value.Items()) : std::span(&value, 1);
}

float ReadTime(const JsonValue& from, float after, float duration, JsonReader& reader) {
  float time = 0;
  JsonOf<float>::Read(from, time, reader);
  // A time equal to the previous one is allowed, as is one exactly at the duration.
  if (time < after || time > duration) reader.Fail(Format("its time {} is out of order or outside of the clip", time));
  return time;
}

void ReadInterpolation(const std::string& word, Key& key, JsonReader& reader) {
  Ease ease;
  if (word == "Hold") {
    key.Reached = KeyedValue::Interpolation::Hold;
  } else if (Ease::Read(word, ease)) {
    key.Reached = KeyedValue::Interpolation::Eased;
    key.Shape = ease.GetName();
  } else {
    reader.Fail("there is no ease " + word);
  }
}

struct ClipTime {
  float Duration;
  bool Loops;
};

// Splits the value into one key list per channel, all with the same times, because each channel is
// stored as a move of its own.
void ReadValues(const ValueName& value, const JsonValue& from, const ClipTarget& target, ClipTime time,
                AnimationClip& into, JsonReader& reader) {
  const std::size_t count = value.Channels.size();
  std::vector<std::vector<Key>> keys(count);
  const auto add = [&](float at, const std::vector<float>& parts, const Key& way) {
    for (std::size_t i = 0; i < count; ++i) {
      // Copies the interpolation from the given key, then fills in this channel's time and value.
      keys[i].push_back(way);
      keys[i].back().Time = at;
      keys[i].back().Value = parts[i];
    }
  };
  if (!IsListOfKeys(from)) {
    add(0, ReadParts(ItemsOf(from), count, reader), {});
  } else {
    float last = 0;
    for (std::size_t i = 0; i < from.Size(); ++i) {
      const JsonWalk::Step step(reader, i);
      std::span<const JsonValue> items = from.Items()[i].Items();
      if (items.size() < 2) reader.Refuse(from.Items()[i], "a key [time, value]");
      last = ReadTime(items[0], last, time.Duration, reader);
      // Without a key at 0, the target's rest values are put there. For y resting at 0, [[0.5, 1],
      // [1, 0]] gets a first key of 0 at time 0.
      if (i == 0 && last > 0) {
        std::vector<float> rest;
        for (const Channel channel : value.Channels) rest.push_back(target.Rest[static_cast<int>(channel)]);
        add(0, rest, {});
      }
      Key way;
      // A text counts as the interpolation only after a time and a value. In a key of two items, a
      // last text is the value itself, such as a colour.
      const std::string* word = items.size() > 2 ? items.back().AsText() : nullptr;
      if (word) ReadInterpolation(*word, way, reader);
      // Leaves out the time, and the word if there is one: [0.5, 1, 2, "Hold"] passes on 1 and 2.
      add(last, ReadParts(items.subspan(1, items.size() - (word ? 2 : 1)), count, reader), way);
    }
    // Closes the loop by returning to the first value at the end. Keys of 0 at 0 and 1 at 0.5 in a
    // clip of length 1 get another 0 at 1, so the value does not jump on wrapping.
    if (time.Loops && last < time.Duration)
      for (auto& one : keys) one.push_back({time.Duration, one.front().Value});
  }
  for (std::size_t i = 0; i < count; ++i)
    into.Moves.push_back({target.Index, value.Channels[i], KeyedValue(std::move(keys[i]), time.Loops)});
}

// Reads pictures or orders, depending on the member pointer. The result has at least one step,
// which Steps::At relies on.
template <class T>
std::vector<AnimationClip::Step> ReadSteps(const JsonValue& from, T AnimationClip::Step::*member, const T& rest,
                                           float duration, JsonReader& reader) {
  std::vector<AnimationClip::Step> steps;
  if (!IsListOfKeys(from)) {
    JsonOf<T>::Read(from, steps.emplace_back().*member, reader);
    return steps;
  }
  for (std::size_t i = 0; i < from.Size(); ++i) {
    const JsonWalk::Step step(reader, i);
    const JsonValue& key = from.Items()[i];
    if (key.Size() != 2) reader.Refuse(key, "a key [time, value]");
    const float time = ReadTime(key.Items()[0], steps.empty() ? 0 : steps.back().Time, duration, reader);
    // Before a first key later than 0, the target's own picture or order applies.
    if (i == 0 && time > 0) steps.emplace_back().*member = rest;
    steps.emplace_back().Time = time;
    JsonOf<T>::Read(key.Items()[1], steps.back().*member, reader);
  }
  return steps;
}

// [0.5, "hit"], [0.5, 1] or [0.5, "hit", 1]
AnimationEvent ReadEvent(const JsonValue& from, float duration, JsonReader& reader) {
  if (from.Size() < 2 || from.Size() > 3) reader.Refuse(from, "an event [time, name or number]");
  AnimationEvent event;
  // Checks against 0 and not against the previous event, so events may stand in any order.
  // ReadClip sorts them afterwards.
  event.Time = ReadTime(from.Items()[0], 0, duration, reader);
  for (std::size_t i = 1; i < from.Size(); ++i) {
    // The type decides the field, so the name and the number may come in either order.
    if (const std::string* name = from.Items()[i].AsText())
      event.Name = *name;
    else
      JsonOf<int>::Read(from.Items()[i], event.Value, reader);
  }
  return event;
}
}  // namespace

const AnimationClip::Step& AnimationClip::Steps::At(float time) const {
  // Searches from the end, so the later of two steps at the same time wins. A time before the
  // first step gives the first step.
  std::size_t i = Keys.size() - 1;
  while (i > 0 && Keys[i].Time > time) --i;
  return Keys[i];
}

// Returns false for a name that is not a channel, which leaves it to the caller. Channels that the
// name does not cover keep their values.
bool ReadRestValue(const JsonMember& from, ChannelValues& into, JsonReader& reader) {
  const ValueName* value = FindValue(from.Name);
  if (!value) return false;
  const std::vector<float> parts = ReadParts(ItemsOf(from.Value), value->Channels.size(), reader);
  for (std::size_t i = 0; i < parts.size(); ++i) into[static_cast<int>(value->Channels[i])] = parts[i];
  return true;
}

AnimationClip ReadClip(const std::string& name, const JsonValue& from, std::string_view targets,
                       const std::function<ClipTarget(const std::string&)>& find, JsonReader& reader) {
  if (!from.IsObject()) reader.Refuse(from, "a clip");
  AnimationClip clip;
  clip.Name = name;
  // The duration and looping are read ahead of the other members, because checking and closing the
  // keys needs them wherever they stand in the object.
  JsonOf<float>::Read(from["duration"], clip.Duration, reader);
  JsonOf<bool>::Read(from["loop"], clip.Loops, reader);
  for (const JsonMember& member : from.Object()) {
    const JsonWalk::Step step(reader, member.Name);
    if (member.Name == "events") {
      for (const JsonValue& event : member.Value.Items())
        clip.Events.push_back(ReadEvent(event, clip.Duration, reader));
    } else if (member.Name == targets) {
      for (const JsonMember& moved : member.Value.Object()) {
        const JsonWalk::Step inTarget(reader, moved.Name);
        const ClipTarget target = find(moved.Name);
        for (const JsonMember& channel : moved.Value.Object()) {
          const JsonWalk::Step inChannel(reader, channel.Name);
          if (const ValueName* value = FindValue(channel.Name))
            ReadValues(*value, channel.Value, target, {clip.Duration, clip.Loops}, clip, reader);
          else if (channel.Name == "sprite")
            clip.Pictures.push_back({target.Index, ReadSteps(channel.Value, &AnimationClip::Step::Picture,
                                                             std::string(target.Picture), clip.Duration, reader)});
          else if (channel.Name == "order")
            clip.Orders.push_back({target.Index, ReadSteps(channel.Value, &AnimationClip::Step::Order, target.Order,
                                                           clip.Duration, reader)});
          else
            reader.Fail("nothing of that name can be moved");
        }
      }
    } else if (member.Name != "duration" && member.Name != "loop" && member.Name != "like") {
      reader.Fail("a clip has nothing of that name");
    }
  }
  // A stable sort keeps events of the same time in file order, which is the order in which
  // Animator calls them.
  std::stable_sort(clip.Events.begin(), clip.Events.end(),
                   [](const AnimationEvent& a, const AnimationEvent& b) { return a.Time < b.Time; });
  return clip;
}

std::vector<AnimationClip> ReadClips(const JsonValue& from, std::string_view targets,
                                     const std::function<ClipTarget(const std::string&)>& find, JsonReader& reader) {
  std::vector<AnimationClip> clips;
  // A copy in which clips with "like" are replaced by their merged form. A clip can thus be based
  // on one that is itself based on another.
  JsonValue written = from;
  for (const JsonMember& member : from.Object()) {
    const JsonWalk::Step step(reader, member.Name);
    if (const std::string* like = member.Value["like"].AsText()) {
      // Accepting only clips already read rules out cycles and ensures that the base is complete.
      const bool isRead = std::ranges::any_of(clips, [&](const AnimationClip& clip) { return clip.Name == *like; });
      if (!isRead) reader.Fail("no clip further up is named " + *like);
      // Starts from a copy of the base, and the clip's own members win. If "Jump" lasts 1, a clip
      // like it with a duration of 2 keeps its objects and events but lasts 2.
      JsonValue whole = written[*like];
      Overlay(whole, member.Value);
      written.Set(member.Name, std::move(whole));
    }
    clips.push_back(ReadClip(member.Name, written[member.Name], targets, find, reader));
  }
  return clips;
}

void Overlay(JsonValue& onto, const JsonValue& later) {
  // Only two objects are merged. Anything else is replaced as a whole, so a list of keys never
  // mixes with that of the base.
  if (!onto.IsObject() || !later.IsObject()) {
    onto = later;
    return;
  }
  for (const JsonMember& member : later.Object()) {
    if (JsonValue* known = onto.Find(member.Name))
      Overlay(*known, member.Value);
    else
      onto.Set(member.Name, member.Value);
  }
}

}  // namespace Engine
