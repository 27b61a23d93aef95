/*
 * Turns the JSON text of an animator into its data, resolving names to indices so that mistakes
 * surface on loading. Clips and floats are read first, because states refer to them. States take
 * two passes, one for their names and one for their contents. Object paths are collected while the
 * clips are read, and clips store only positions in that list.
 */
#include "engine/skeleton/AnimatorData.h"

#include <algorithm>

#include "engine/data/Record.h"
#include "engine/skeleton/ClipReader.h"

namespace Engine {

namespace {
// There is no return after Fail, so this relies on Fail not returning.
template <class List>
int IndexOf(const List& list, const std::string& name, const JsonReader& reader) {
  for (std::size_t i = 0; i < list.size(); ++i)
    if (list[i].Name == name) return static_cast<int>(i);
  reader.Fail("there is no " + name);
}

std::string Text(const JsonValue& from, JsonReader& reader) {
  std::string text;
  JsonOf<std::string>::Read(from, text, reader);
  return text;
}

void ReadState(const JsonValue& from, AnimatorData::State& state, const AnimatorData& data, JsonReader& reader) {
  for (const JsonMember& member : from.Object()) {
    const JsonWalk::Step step(reader, member.Name);
    if (member.Name == "clip") {
      state.Clip = IndexOf(data.Clips, Text(member.Value, reader), reader);
    } else if (member.Name == "speed") {
      JsonOf<float>::Read(member.Value, state.Speed, reader);
    } else if (member.Name == "times") {
      state.Times = Text(member.Value, reader);
      // The index is dropped, as the lookup only rejects unknown names. Animator finds the float
      // by name when it steps.
      IndexOf(data.Floats, state.Times, reader);
    } else if (member.Name == "then") {
      state.Then = IndexOf(data.States, Text(member.Value, reader), reader);
    } else if (member.Name == "on") {
      // The order in the file is kept and acts as priority when several triggers are set.
      for (const JsonMember& transition : member.Value.Object())
        state.On.push_back({transition.Name, IndexOf(data.States, Text(transition.Value, reader), reader)});
    } else {
      reader.Fail("a state has nothing of that name");
    }
  }
}
}  // namespace

std::shared_ptr<const AnimatorData> AnimatorData::Read(std::string name, std::string_view text) {
  JsonValue from;
  std::string error;
  if (!ParseJson(text, from, error)) throw JsonError(error);
  auto made = std::make_shared<AnimatorData>();
  made->Name = std::move(name);
  JsonReader reader;

  // Gives a path its position in Paths and appends it if it is new. The index is taken before
  // appending, when the end is where the new path will be. Clips that move the same object share
  // one index.
  const auto find = [&](const std::string& path) {
    static const ChannelValues rest = NeutralChannels;
    const auto known = std::find(made->Paths.begin(), made->Paths.end(), path);
    const int index = static_cast<int>(known - made->Paths.begin());
    if (known == made->Paths.end()) made->Paths.push_back(path);
    return ClipTarget{index, rest, {}, 0};
  };
  const auto in = [&](const char* part, auto read) {
    const JsonWalk::Step step(reader, part);
    for (const JsonMember& member : from[part].Object()) {
      const JsonWalk::Step inMember(reader, member.Name);
      read(member);
    }
  };
  {
    const JsonWalk::Step step(reader, "clips");
    made->Clips = ReadClips(from["clips"], "objects", find, reader);
  }
  in("floats", [&](const JsonMember& member) {
    JsonOf<float>::Read(member.Value, made->Floats.emplace_back(Float{member.Name, 0}).Value, reader);
  });
  // Creates all the states first, so that "then" and "on" can name states further down.
  in("states", [&](const JsonMember& member) { made->States.emplace_back().Name = member.Name; });
  std::size_t next = 0;
  // Visits the members in the same order as the pass above, so the counter matches each one to its
  // state. No state is added here, which keeps the reference passed to ReadState valid.
  in("states", [&](const JsonMember& member) { ReadState(member.Value, made->States[next++], *made, reader); });
  return made;
}

}  // namespace Engine
