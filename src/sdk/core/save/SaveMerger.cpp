#include "sdk/core/save/SaveMerger.h"

#include <algorithm>

#include "engine/data/Record.h"
#include "sdk/core/save/SaveClasses.h"
#include "sdk/core/util/SDKLog.h"

using Engine::JsonMember;
using Engine::JsonValue;
using Engine::StoredRecord;

namespace {

using Rules = std::span<const MergeRule>;
using Times = std::map<std::string, std::int64_t>;  // by member, in milliseconds since 1970

// When the player went back, and from which run if the member is the record of one.
struct SetBack {
  std::int64_t Time = 0;
  JsonValue Run;
  BOOST_DESCRIBE_CLASS(SetBack, (), (Time, Run), (), ())
};
using SetBacks = std::map<std::string, SetBack>;  // by member

constexpr const char *ChangedMember = "(changed)", *SetBackMember = "(setBack)";
constexpr std::int64_t LatestTime = 253'402'300'800'000;  // the year 10000

JsonValue Parse(const std::string& text) {
  JsonValue value;
  std::string error;
  Engine::ParseJson(text, value, error);
  return value;
}

bool IsOfRun(Merge how) {
  return how == Merge::NamesRun || how == Merge::EndsRun || how == Merge::GrowsInRun || how == Merge::InRun;
}
bool IsGrowing(Merge how) { return how == Merge::Grows || how == Merge::GrowsInRun || how == Merge::Replaced; }

// Numbers within texts count as numbers, so that "season-9" comes before "season-10". Dates are in their order, too.
int CompareTexts(std::string_view a, std::string_view b) {
  const auto takeNumber = [](std::string_view& text) {
    const std::string_view digits = text.substr(0, text.find_first_not_of("0123456789"));
    text.remove_prefix(digits.size());
    return digits.substr(std::min(digits.find_first_not_of('0'), digits.size()));
  };
  const int whole = a.compare(b);
  while (!a.empty() && !b.empty()) {
    const std::string_view first = takeNumber(a), second = takeNumber(b);
    if (first.size() != second.size()) return first.size() < second.size() ? -1 : 1;
    if (const int order = first.compare(second)) return order;
    if (a.empty() || b.empty()) break;
    if (a[0] != b[0]) return a[0] < b[0] ? -1 : 1;
    a.remove_prefix(1);
    b.remove_prefix(1);
  }
  return a.size() != b.size() ? (a.size() < b.size() ? -1 : 1) : whole;
}

int Compare(const JsonValue& a, const JsonValue& b) {
  const auto number = [](const JsonValue& value) -> std::optional<double> {
    if (value.AsWhole()) return static_cast<double>(*value.AsWhole());
    if (value.AsReal()) return *value.AsReal();
    if (value.AsBool()) return *value.AsBool();
    return {};
  };
  if (a == b) return 0;
  if (a.IsNull() || b.IsNull()) return a.IsNull() ? -1 : 1;
  if (a.AsWhole() && b.AsWhole()) return *a.AsWhole() < *b.AsWhole() ? -1 : 1;
  if (const auto first = number(a), second = number(b); first && second && *first != *second)
    return *first < *second ? -1 : 1;
  return a.IsText() && b.IsText() ? CompareTexts(*a.AsText(), *b.AsText()) : CompareTexts(ToText(a), ToText(b));
}

// Merges two values that may both have grown. Except for which of them is newer, their order does not matter.
class Growth {
 public:
  explicit Growth(bool isFirstNewer) : _isFirstNewer(isFirstNewer) {}

  JsonValue Join(const JsonValue& a, const JsonValue& b, Rules rules) const {
    if (a == b || b.IsNull()) return a;
    if (a.IsNull()) return b;
    if (a.IsObject() && b.IsObject()) return rules.empty() ? JoinMaps(a, b) : JoinRecords(a, b, rules);
    if (a.IsList() && b.IsList()) return JoinLists(a.Items(), b.Items(), rules);
    return Compare(a, b) > 0 ? a : b;
  }

  // What tells the run of a record from others; null if nothing does.
  static JsonValue RunOf(const JsonValue& record, Rules rules) {
    JsonValue run;
    if (!record.IsObject()) return run;
    for (const JsonMember& member : record.Object())
      if (const MergeRule* rule = Find(rules, member.Name);
          rule && (rule->How == Merge::NamesRun || rule->How == Merge::EndsRun))
        run.Set(member.Name, member.Value);
    return run;
  }
  static bool IsSameRun(const JsonValue& a, const JsonValue& b, Rules rules) {
    return std::ranges::all_of(a.Object(), [&](const JsonMember& member) {
      const MergeRule* rule = Find(rules, member.Name);
      return !rule || rule->How != Merge::NamesRun || member.Value == b[member.Name];
    });
  }

  static int CompareRuns(const JsonValue& a, const JsonValue& b, Rules rules) {
    if (IsSameRun(a, b, rules)) return 0;
    for (const Merge how : {Merge::EndsRun, Merge::NamesRun})
      for (const JsonMember& member : a.Object())
        if (const MergeRule* rule = Find(rules, member.Name); rule && rule->How == how)
          if (const int order = Compare(member.Value, b[member.Name])) return order;
    return 0;
  }

 private:
  static const MergeRule* Find(Rules rules, std::string_view member) {
    const auto found = std::ranges::find_if(rules, [member](const MergeRule& rule) { return rule.Names(member); });
    return found == rules.end() ? nullptr : &*found;
  }

  JsonValue JoinRecords(const JsonValue& a, const JsonValue& b, Rules rules) const {
    const int run = CompareRuns(a, b, rules);
    JsonValue joined = _isFirstNewer ? a : b;
    const JsonValue& other = _isFirstNewer ? b : a;
    const bool isOtherFurther = _isFirstNewer ? run < 0 : run > 0;
    for (const JsonMember& member : other.Object()) {
      const MergeRule* rule = Find(rules, member.Name);
      JsonValue* same = joined.Find(member.Name);
      if (!same)
        joined.Set(member.Name, member.Value);  // of another build of the game
      else if (run != 0 && (!rule || IsOfRun(rule->How)))
        *same = isOtherFurther ? member.Value : *same;
      else if (rule && IsGrowing(rule->How))
        *same = Join(a[member.Name], b[member.Name], {rule->OfRecords, rule->OfRecordsCount});
    }
    return joined;
  }

  JsonValue JoinMaps(const JsonValue& a, const JsonValue& b) const {
    const bool isFirstLonger = a.Size() >= b.Size();
    JsonValue joined = isFirstLonger ? a : b;
    bool hasAll = true;
    for (const JsonMember& member : (isFirstLonger ? b : a).Object()) {
      JsonValue* same = joined.Find(member.Name);
      hasAll &= same != nullptr;
      same ? void(*same = Join(*same, member.Value, {})) : void(joined.Set(member.Name, member.Value));
    }
    if (hasAll) return joined;
    JsonValue::Members members = joined.Object();  // sorted, as the game writes them
    std::ranges::sort(members, [](const JsonMember& first, const JsonMember& second) {
      const bool areNumbers = (first.Name + second.Name).find_first_not_of("0123456789") == std::string::npos;
      return areNumbers ? CompareTexts(first.Name, second.Name) < 0 : first.Name < second.Name;
    });
    return members;
  }

  // Entries are the same if they are equal, or records of the same run. Flags, and records that name no run, are told
  // apart by their places.
  JsonValue JoinLists(const JsonValue::List& a, const JsonValue::List& b, Rules rules) const {
    const bool hasNames = std::ranges::any_of(rules, [](const MergeRule& rule) { return rule.How == Merge::NamesRun; });
    const JsonValue& sample = a.empty() ? b.front() : a.front();
    const bool hasPlaces = sample.AsBool() || (sample.IsObject() && !hasNames);
    const auto isSame = [&](const JsonValue& first, const JsonValue& second) {
      return first.IsObject() ? IsSameRun(first, second, rules) : first == second;
    };
    const auto order = [&] {  // of the first entries that differ
      for (std::size_t i = 0; i < a.size(); ++i)
        if (!isSame(a[i], b[i])) return a[i].IsObject() ? CompareRuns(a[i], b[i], rules) : Compare(a[i], b[i]);
      return 0;
    };
    const bool isFirstKept = a.size() != b.size() ? a.size() > b.size() : hasPlaces || order() >= 0;
    JsonValue::List joined = isFirstKept ? a : b;
    const JsonValue::List& others = isFirstKept ? b : a;
    for (std::size_t i = 0; i < others.size(); ++i) {
      auto same = joined.begin() + static_cast<std::ptrdiff_t>(i);
      if (!hasPlaces)
        same = std::ranges::find_if(joined, [&](const JsonValue& each) { return isSame(each, others[i]); });
      if (same == joined.end())
        joined.push_back(others[i]);
      else
        *same = isFirstKept ? Join(*same, others[i], rules) : Join(others[i], *same, rules);
    }
    return joined;
  }

  const bool _isFirstNewer;
};

// One copy of a record, with the times that were noted for its members.
class Copy {
 public:
  explicit Copy(const StoredRecord& members)
      : _members(members), Changed(Read<Times>(ChangedMember)), SetBack(Read<SetBacks>(SetBackMember)) {}

  const std::string* Find(const std::string& member) const {
    const auto found = _members.find(member);
    return found == _members.end() ? nullptr : &found->second;
  }
  JsonValue Value(const std::string& member) const {
    const std::string* text = Find(member);
    return text ? Parse(*text) : JsonValue();
  }
  std::int64_t ChangedAt(const std::string& member) const { return At(Changed, member); }
  ::SetBack SetBackOf(const std::string& member) const { return At(SetBack, member); }
  // Whether the player went back on this device, and has changed nothing on the other one since. The end of an event is
  // noted as such a step, too. It says nothing of the next event, which the other device may have begun before.
  bool Overrules(const Copy& other, const std::string& member, Rules ofRecord = {}) const {
    const ::SetBack mine = SetBackOf(member);
    if (mine.Time <= std::max(other.SetBackOf(member).Time, other.ChangedAt(member))) return false;
    if (!mine.Run.IsObject()) return true;
    const JsonValue theirs = other.Value(member);
    return !theirs.IsObject() || Growth::CompareRuns(mine.Run, theirs, ofRecord) >= 0;
  }

 private:
  template <class T>
  static T At(const std::map<std::string, T>& notes, const std::string& member) {
    const auto found = notes.find(member);
    return found == notes.end() ? T{} : found->second;
  }
  template <class T>
  T Read(const char* member) const {
    T notes;
    std::string error;
    if (const std::string* text = Find(member)) Engine::ReadJson(*text, notes, error);
    // No change could follow one that is later, so such a time counts as unknown.
    if constexpr (std::is_same_v<T, Times>) std::erase_if(notes, [](auto& note) { return note.second > LatestTime; });
    return notes;
  }

  const StoredRecord& _members;

 public:
  const Times Changed;
  const SetBacks SetBack;
};

// The rules of a record by the saved names of its members.
class RecordRules {
 public:
  explicit RecordRules(const std::string& place) {
    for (const SaveClassRecord& record : SaveClasses::All()) {
      if (record.Place() != place) continue;
      for (const Engine::RecordMember& field : record.Fields().Members) {
        static constexpr MergeRule local(Merge::OfDevice, {});
        const MergeRule& rule = record.IsSynced(field) ? record.RuleOf(field) : local;
        _rules.emplace(field.JsonName, &rule);
        if (rule.How == Merge::NamesRun) _runNames.push_back({rule.Members.find(field.Name), field.JsonName});
      }
    }
    std::ranges::sort(_runNames);  // they count in the order of their rule
  }

  const MergeRule& Of(const std::string& member) const {
    static constexpr MergeRule unknown(Merge::Newest, {});  // a member of another build of the game
    const auto found = _rules.find(member);
    return found == _rules.end() ? unknown : *found->second;
  }
  // Which copy is further, and by which member; 0 if both are in the same run.
  std::pair<int, std::string> CompareRuns(const Copy& a, const Copy& b) const {
    for (const auto& [place, name] : _runNames) {
      const int order = Compare(a.Value(name), b.Value(name));
      if (order != 0) return {a.Overrules(b, name) ? 1 : b.Overrules(a, name) ? -1 : order, name};
    }
    return {};
  }

 private:
  std::map<std::string, const MergeRule*> _rules;
  std::vector<std::pair<std::size_t, std::string>> _runNames;
};

JsonValue Grow(const Copy& a, const Copy& b, const std::string& member, bool isFirstNewer, const MergeRule& rule) {
  return Growth(isFirstNewer).Join(a.Value(member), b.Value(member), {rule.OfRecords, rule.OfRecordsCount});
}

// The other device may have seen no more than the end of the same run. Then it still has the record in another member,
// such as that of the season whose rewards wait. Returns whether there is one, which gets what was reached.
bool JoinWithSameRun(StoredRecord& merged, const JsonValue& replaced, const MergeRule& rule, const RecordRules& rules) {
  const Rules ofRecords(rule.OfRecords, rule.OfRecordsCount);
  for (auto& [member, text] : merged) {
    const MergeRule& ofOther = rules.Of(member);
    if (ofOther.How == Merge::Replaced || ofOther.OfRecords != rule.OfRecords) continue;
    const JsonValue record = Parse(text);
    if (!record.IsObject() || !Growth::IsSameRun(replaced, record, ofRecords)) continue;
    text = ToText(Growth(true).Join(record, replaced, ofRecords));
    return true;
  }
  return false;
}

// Keeps the records of runs that end with the merge, so that a season that one device has played on is not lost while
// the other one is in the next.
void KeepReplaced(StoredRecord& merged, const Copy& a, const Copy& b, const RecordRules& rules) {
  const auto kept = std::ranges::find_if(
      merged, [&rules](const auto& member) { return rules.Of(member.first).How == Merge::Replaced; });
  if (kept == merged.end()) return;
  JsonValue records = Parse(kept->second);
  for (const auto& [member, text] : merged) {
    const MergeRule& rule = rules.Of(member);
    if (rule.OfRecordsCount == 0 || rule.How == Merge::Replaced) continue;
    const Rules ofRecords(rule.OfRecords, rule.OfRecordsCount);
    const JsonValue first = a.Value(member), second = b.Value(member), now = Parse(text);
    for (const JsonValue& replaced : {first, second}) {
      const auto isSameRun = [&](const JsonValue& record) {
        return record.IsObject() && Growth::IsSameRun(replaced, record, ofRecords);
      };
      if (!replaced.IsObject() || isSameRun(now) || JoinWithSameRun(merged, replaced, rule, rules)) continue;
      const bool isKept = records.IsList() ? std::ranges::any_of(records.Items(), isSameRun) : isSameRun(records);
      if (isKept || now.IsObject())
        records =
            Growth(true).Join(records, records.IsList() ? JsonValue(JsonValue::List{replaced}) : replaced, ofRecords);
    }
  }
  kept->second = ToText(records);
}

template <class T>
void WriteNotes(StoredRecord& record, const char* member, const T& notes) {
  if (!notes.empty()) record[member] = Engine::WriteJson(notes);
}

StoredRecord MergeRecords(const std::string& place, const StoredRecord& mine, const StoredRecord& theirs) {
  if (mine == theirs) return mine;
  const RecordRules rules(place);
  const Copy a(mine), b(theirs);
  const int run = rules.CompareRuns(a, b).first;
  StoredRecord merged = mine;
  merged.insert(theirs.begin(), theirs.end());
  for (const char* member : {ChangedMember, SetBackMember}) merged.erase(member);
  std::erase_if(merged, [&rules](const auto& member) { return rules.Of(member.first).How == Merge::OfDevice; });

  Times changed;
  SetBacks setBack;
  for (auto& [member, text] : merged) {
    const MergeRule& rule = rules.Of(member);
    const std::string *first = a.Find(member), *second = b.Find(member);
    const std::int64_t timeA = a.ChangedAt(member), timeB = b.ChangedAt(member);
    const Rules ofRecord(rule.OfRecords, rule.OfRecordsCount);
    bool isMine = first != nullptr, isGrown = false;
    if (first && second) {
      // Without times the remote copy counts, which both devices have seen.
      isMine = timeA != timeB ? timeA > timeB : timeA != 0 && *first > *second;
      if (IsOfRun(rule.How) && run != 0)
        isMine = run > 0;
      else if (IsGrowing(rule.How) && (a.Overrules(b, member, ofRecord) || b.Overrules(a, member, ofRecord)))
        isMine = a.Overrules(b, member, ofRecord);
      else
        isGrown = IsGrowing(rule.How);
    }
    if (!isGrown)
      text = isMine ? *first : *second;
    else if (*first != *second)
      text = ToText(Grow(a, b, member, isMine, rule));
    if (const std::int64_t time = isGrown ? std::max(timeA, timeB) : isMine ? timeA : timeB) changed[member] = time;
    const SetBack backA = a.SetBackOf(member), backB = b.SetBackOf(member);
    const SetBack& back = (isGrown ? backA.Time > backB.Time : isMine) ? backA : backB;
    if (back.Time != 0) setBack[member] = back;
  }
  KeepReplaced(merged, a, b, rules);
  WriteNotes(merged, ChangedMember, changed);
  WriteNotes(merged, SetBackMember, setBack);
  return merged;
}

// Each change gets a later time than all that this device knows of, even if another clock was ahead.
void Annotate(const std::string& place, const StoredRecord& before, StoredRecord& change) {
  const RecordRules rules(place);
  StoredRecord after = change;
  after.insert(before.begin(), before.end());
  const Copy old(before), now(after);
  const auto [run, runName] = rules.CompareRuns(now, old);
  Times changed = old.Changed;
  SetBacks setBack = old.SetBack;
  const auto time = std::chrono::floor<std::chrono::milliseconds>(Engine::Time::Utc().time_since_epoch()).count();
  for (const auto& [member, text] : change) {
    const MergeRule& rule = rules.Of(member);
    if (rule.How == Merge::OfDevice) continue;
    std::int64_t& last = changed[member];
    last = std::max<std::int64_t>(time, last + 1);
    if (!old.Find(member)) continue;
    const Rules ofRecord(rule.OfRecords, rule.OfRecordsCount);
    const bool isGrowing = IsGrowing(rule.How) && (rule.How != Merge::GrowsInRun || run == 0);
    const bool isSetBack =
        isGrowing ? Grow(now, old, member, true, rule) != now.Value(member) : run < 0 && member == runName;
    if (!isSetBack) continue;
    setBack[member] = {last, Growth::RunOf(old.Value(member), ofRecord)};
    SDKLog::Info(Engine::Format("The player goes back in {0}.{1}", place, member));
  }
  WriteNotes(change, ChangedMember, changed);
  WriteNotes(change, SetBackMember, setBack);
}

}  // namespace

Engine::RecordMerger MakeSaveMerger() { return {&MergeRecords, &Annotate}; }

JsonValue JoinGrowth(const JsonValue& record, const JsonValue& other, Rules rules) {
  return Growth(true).Join(record, other, rules);
}
