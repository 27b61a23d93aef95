/*
 * Builds a SkeletonData from JSON text. Parse first merges the file over the one it is "like", and
 * SkeletonReader then fills in bones, skins and clips. The bones must be complete before the clips
 * are read, since clips find their targets among them by name.
 */
#include "engine/skeleton/SkeletonData.h"

#include "engine/data/Record.h"
#include "engine/skeleton/ClipReader.h"

namespace Engine {

namespace {
using Bone = SkeletonData::Bone;

// Searches in order, so the first of several equal names wins. The pointer is const if the list
// is.
template <class List>
auto* FindNamed(List& list, std::string_view name) {
  for (auto& item : list)
    if (item.Name == name) return &item;
  return decltype(&list[0])(nullptr);
}

// Parses a file and merges it over the file that it is "like".
JsonValue Parse(std::string_view text) {
  JsonValue written;
  std::string error;
  if (!ParseJson(text, written, error)) throw JsonError(error);
  const std::string* like = written["like"].AsText();
  if (!like) return written;
  // The base is parsed by the same function, so it may itself be "like" another file; the nearest
  // file is laid on last and wins.
  JsonValue whole = Parse(NamedFile<SkeletonData>::Text(*like));
  Overlay(whole, written);
  return whole;
}

class SkeletonReader {
 public:
  explicit SkeletonReader(SkeletonData& into) : _into(into) {}

  void Read(const JsonValue& from) {
    if (!from.IsObject()) _reader.Refuse(from, "a skeleton");
    // "like" is still present after merging and has to be accepted here, although Parse has
    // already dealt with it.
    for (const JsonMember& member : from.Object())
      if (member.Name != "bones" && member.Name != "skins" && member.Name != "clips" && member.Name != "like" &&
          member.Name != "origin" && member.Name != "ppu")
        _reader.Fail("a skeleton has no " + member.Name);
    In("ppu", from, [&](const JsonValue& ppu) { JsonOf<float>::Read(ppu, _into.PixelsPerUnit, _reader); });
    In("origin", from, [&](const JsonValue& origin) { JsonOf<Vec2>::Read(origin, _origin, _reader); });
    In("bones", from, [&](const JsonValue& bones) { ReadBones(bones); });
    // The default skin is added before the file's skins, so it exists even if the file lists none,
    // and a "default" in the file fills it instead of adding a second.
    _into.Skins.push_back({"default", {}});
    In("skins", from, [&](const JsonValue& skins) { ReadSkins(skins); });
    In("clips", from, [&](const JsonValue& clips) {
      _into.Clips = ReadClips(
          clips, "bones", [this](const std::string& name) { return Target(name); }, _reader);
    });
  }

 private:
  template <class F>
  void In(const char* name, const JsonValue& from, F read) {
    const JsonWalk::Step step(_reader, name);
    read(from[name]);
  }

  void ReadBones(const JsonValue& from) {
    // Both lists run parallel to Bones. Parents are kept as names until all bones are known, so a
    // bone may hang in one that is listed later.
    std::vector<Vec2> pivots;
    std::vector<std::string> parents;
    for (const JsonMember& member : from.Object()) {
      const JsonWalk::Step step(_reader, member.Name);
      Bone& bone = _into.Bones.emplace_back();
      bone.Name = member.Name;
      Vec2 at = _origin;
      std::optional<Vec2> pivot;
      parents.emplace_back();
      for (const JsonMember& value : member.Value.Object()) {
        const JsonWalk::Step inValue(_reader, value.Name);
        if (value.Name == "in")
          JsonOf<std::string>::Read(value.Value, parents.back(), _reader);
        else if (value.Name == "at")
          JsonOf<Vec2>::Read(value.Value, at, _reader);
        else if (value.Name == "pivot")
          JsonOf<std::optional<Vec2>>::Read(value.Value, pivot, _reader);
        else if (value.Name == "sprite")
          JsonOf<std::string>::Read(value.Value, bone.Picture, _reader);
        else if (value.Name == "mirror")
          JsonOf<bool>::Read(value.Value, bone.IsMirrored, _reader);
        else if (value.Name == "order")
          JsonOf<int>::Read(value.Value, bone.Order, _reader);
        else if (!ReadRestValue(value, bone.Rest, _reader))
          _reader.Fail("a bone has nothing of that name");
      }
      // "at" and "pivot" are places in the same artwork. Without a pivot the bone turns about
      // "at", and the sprite offset is zero.
      pivots.push_back(pivot.value_or(at));
      bone.Sprite = at - pivots.back();
    }
    for (std::size_t i = 0; i < parents.size(); ++i) {
      Bone& bone = _into.Bones[i];
      const JsonWalk::Step step(_reader, bone.Name);
      if (!parents[i].empty()) bone.Parent = Find(parents[i]);
      // Pivots become relative to the parent: with the origin at (100, 200), a root at (100, 150)
      // gets (0, -50), and its child at (120, 110) gets (20, -40).
      bone.Pivot = bone.Parent < 0 ? pivots[i] - _origin : pivots[i] - pivots[bone.Parent];
    }
    SortTree();
  }

  // Lists the bones so that each parent comes before its children, in repeated passes. If bone 0
  // hangs in bone 1 and bone 1 in none, the first pass places 1 and the second 0, giving {1, 0}.
  void SortTree() {
    std::vector<bool> isPlaced(_into.Bones.size());
    while (_into.Tree.size() < _into.Bones.size()) {
      const std::size_t before = _into.Tree.size();
      for (std::size_t i = 0; i < _into.Bones.size(); ++i) {
        const int parent = _into.Bones[i].Parent;
        if (isPlaced[i] || (parent >= 0 && !isPlaced[parent])) continue;
        isPlaced[i] = true;
        _into.Tree.push_back(static_cast<int>(i));
      }
      // A pass that places nothing means that the remaining bones form a cycle or hang in one.
      if (_into.Tree.size() == before) _reader.Fail("some hang in each other");
    }
  }

  void ReadSkins(const JsonValue& from) {
    for (const JsonMember& member : from.Object()) {
      const JsonWalk::Step step(_reader, member.Name);
      // The pointer is good only until another skin is added, so it is looked up anew for each
      // member.
      SkeletonData::Skin* skin = FindNamed(_into.Skins, member.Name);
      if (!skin) skin = &_into.Skins.emplace_back(SkeletonData::Skin{member.Name, {}});
      for (const JsonMember& picture : member.Value.Object()) {
        const JsonWalk::Step inSkin(_reader, picture.Name);
        JsonOf<std::string>::Read(picture.Value, skin->Pictures[picture.Name], _reader);
      }
    }
  }

  int Find(const std::string& name) const {
    const int bone = _into.FindBone(name);
    if (bone < 0) _reader.Fail("there is no bone " + name);
    return bone;
  }

  ClipTarget Target(const std::string& name) const {
    const Bone& bone = _into.Bones[Find(name)];
    // Rest refers to the bone itself, so Bones must not grow while clips are being read.
    return {static_cast<int>(&bone - _into.Bones.data()), bone.Rest, bone.Picture, bone.Order};
  }

  SkeletonData& _into;
  Vec2 _origin;
  JsonReader _reader;
};
}  // namespace

// NamedFile falls back to the text "{}" after an error, so a skeleton without any members must
// stay readable.
std::shared_ptr<const SkeletonData> SkeletonData::Read(std::string name, std::string_view text) {
  auto made = std::make_shared<SkeletonData>();
  made->Name = std::move(name);
  SkeletonReader(*made).Read(Parse(text));
  return made;
}

int SkeletonData::FindBone(std::string_view name) const {
  const Bone* bone = FindNamed(Bones, name);
  return bone ? static_cast<int>(bone - Bones.data()) : -1;
}

// The results point into this data and are null for an unknown name; a caller that keeps one must
// keep the data alive.
const SkeletonData::Skin* SkeletonData::FindSkin(std::string_view name) const { return FindNamed(Skins, name); }
const AnimationClip* SkeletonData::FindClip(std::string_view name) const { return FindNamed(Clips, name); }

}  // namespace Engine
