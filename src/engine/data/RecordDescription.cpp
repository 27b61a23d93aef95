/*
 * Reads, writes, copies and detaches any record by walking its list of members, and builds the
 * error texts for that walk. Each member is handled through the function pointers of its
 * ValueType, which may lead back here for a nested record. The steps form a chain from the
 * innermost outwards, and Path turns it into a text such as levels[2].name. Fail and Refuse end
 * the walk with a JsonError, while Report logs and lets it go on.
 */
#include "engine/data/RecordDescription.h"

#include <algorithm>

#include "engine/base/Log.h"

namespace Engine {

std::string JsonWalk::Path() const {
  std::vector<const Step*> steps;
  for (const Step* step = _step; step; step = step->_outer) steps.push_back(step);
  std::string path;
  for (std::size_t i = steps.size(); i-- > 0;) {
    // A step into a list has no name, so its data pointer is null. Testing for emptiness instead
    // would take a member whose name is "" for an index.
    if (!steps[i]->_name.data()) {
      path += Format("[{}]", steps[i]->_index);
    } else {
      if (!path.empty()) path += '.';
      path += steps[i]->_name;
    }
  }
  return path;
}

void JsonWalk::Fail(std::string_view what) const {
  // Text that ends in ": " gets the path behind it; other text gets it in front, as in "hero.name:
  // is missing".
  if (what.ends_with(": ")) throw JsonError(std::string(what) + Path());
  const std::string path = Path();
  throw JsonError(path.empty() ? std::string(what) : path + ": " + std::string(what));
}

void JsonReader::Report(std::string_view what) const {
  const std::string path = Path();
  Log::Error("{}{}{}{}{}", Source, Source.empty() ? "" : ": ", path, path.empty() ? "" : ": ", what);
}

void JsonReader::Refuse(const JsonValue& found, std::string_view expected) const {
  std::string text = ToText(found);
  constexpr std::size_t enough = 60;
  if (text.size() > enough) {
    // If a three-byte character fills bytes 59 to 61, byte 60 is a continuation, so the cut moves
    // back to 59 and drops the character whole.
    std::size_t end = enough;
    while (end > 0 && (text[end] & 0xC0) == 0x80) --end;  // do not cut inside a UTF-8 sequence
    text = text.substr(0, end) + "...";
  }
  Fail(Format("expected {}, found {}", expected, text));
}

const RecordMember* RecordDescription::Find(std::string_view jsonName, std::size_t expectedAt) const {
  // JSON members usually come in the declared order, so the search starts where the last one ended.
  const std::size_t count = Members.size();
  // Wraps around once: with 3 members and a start at 2, it tries 2, 0, 1. The start may equal the
  // count but must not exceed it, or the index would run past the end.
  for (std::size_t i = 0; i < count; ++i) {
    const std::size_t at = expectedAt + i < count ? expectedAt + i : expectedAt + i - count;
    if (jsonName == Members[at].JsonName) return &Members[at];
  }
  return nullptr;
}

const RecordOperation* RecordDescription::FindOperation(std::string_view name) const {
  for (const RecordOperation& operation : Operations)
    if (name == operation.Name) return &operation;
  return nullptr;
}

// Looks the member up by its C++ name, so a changed JSON name does not hide it. Flags add up,
// while a null name or check leaves the earlier one. A misspelt member throws when the description
// is first built.
void RecordDescription::Apply(const Note& note) {
  const auto member = std::find_if(Members.begin(), Members.end(),
                                   [&](const RecordMember& m) { return std::string_view(m.Name) == note.Member; });
  if (member == Members.end()) throw std::logic_error(Format("A note names the unknown member {}", note.Member));
  if (note.Json) member->JsonName = note.Json;
  member->Flags |= note.Flags;
  if (note.Check) member->Check = note.Check;
}

void ReadRecord(const RecordDescription& description, void* record, const JsonValue& from, JsonReader& reader) {
  if (!from.IsObject()) reader.Refuse(from, "an object");
  std::size_t next = 0;
  for (const JsonMember& member : from.Object()) {
    const RecordMember* found = description.Find(member.Name, next);
    // Unknown members are skipped without an error.
    if (!found) continue;
    next = found - description.Members.data() + 1;
    const JsonWalk::Step step(reader, found->JsonName);
    // Tested before Read, because many readers take null as "leave the value alone" and would let
    // it pass.
    if (member.Value.IsNull() && (description.RefusesNull || (found->Flags & Required)))
      reader.Fail("must not be null");
    found->Type->Read(member.Value, found->In(record), reader);
  }
  // Found out after the present members have been read, so the record is already changed when this
  // throws.
  for (const RecordMember& member : description.Members)
    if ((member.Flags & Required) && !from.Find(member.JsonName)) {
      const JsonWalk::Step step(reader, member.JsonName);
      reader.Fail("is missing");
    }
}

JsonValue WriteRecord(const RecordDescription& description, const void* record, JsonWriter& writer) {
  JsonValue::Members written;
  written.reserve(description.Members.size());
  for (const RecordMember& member : description.Members) {
    const JsonWalk::Step step(writer, member.JsonName);
    JsonValue value = member.Type->Write(member.In(record), writer);
    if (value.IsNull()) {
      if (member.Flags & Required) writer.Fail("is required and must not be null");
      // A null without either flag is written as null. A check sees only values that are not null.
      if (member.Flags & OmitIfNull) continue;
    } else if (const char* error = member.Check ? member.Check(value) : nullptr) {
      writer.Fail(error);
    }
    written.push_back({member.JsonName, std::move(value)});
  }
  return written;
}

// Fields that are not described keep their contents in the target. Static members are skipped,
// since both records share them.
void CopyRecord(const RecordDescription& description, const void* from, void* to, const CopyMap& map) {
  for (const RecordMember& member : description.Members)
    if (!member.IsStatic) member.Type->Copy(member.In(from), member.In(to), map);
}

void DetachRecord(const RecordDescription& description, void* copy, const CopyMap& map) {
  for (const RecordMember& member : description.Members)
    if (!member.IsStatic && member.Type->Detach) member.Type->Detach(member.In(copy), map);
}

}  // namespace Engine
