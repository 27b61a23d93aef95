/*
 * Reads JSON into described records, writes them back and compares the texts. The types at the top
 * carry members of many kinds, or notes that change names and the handling of null. ReadJson
 * returns false and fills an error text, while writing and access to a single member throw
 * JsonError.
 */
#include "engine/base/OrderedMap.h"
#include "engine/data/DateText.h"
#include "engine/data/Json.h"
#include "engine/data/Record.h"
#include "support/EngineTest.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Plum follows Pear and so is 6. As a value it is written as that number, but as a key in a map by
// its name.
enum class Fruit { Apple, Pear = 5, Plum };
BOOST_DESCRIBE_ENUM(Fruit, Apple, Pear, Plum)

struct Part {
  // Differs from the 9 that Everything gives its nested part. Reading that part without a count
  // yields 9, which shows that it is updated in place and not made anew.
  int count = 3;
  std::vector<Part> parts;
};
BOOST_DESCRIBE_STRUCT(Part, (), (count, parts))

struct Step {
  // Makes the kinds polymorphic, which dynamic_cast and destruction through a Step pointer need.
  virtual ~Step() = default;
  int time = 1;
  BOOST_DESCRIBE_CLASS(Step, (), (time), (), ())
};
struct Walk : Step {
  Vec2Int to;
  BOOST_DESCRIBE_CLASS(Walk, (Step), (to), (), ())
};
struct Talk : Step {
  std::string text;
  std::shared_ptr<Step> next;
  BOOST_DESCRIBE_CLASS(Talk, (Step), (text, next), (), ())
};
// Ties the $type text to the class. Without $type a plain Step is made, and an unregistered name
// such as "Run" is an error.
const RegisterKind<Step, Walk> walk("Walk");
const RegisterKind<Step, Talk> talk("Talk");

struct Everything {
  int statusCode = -1;
  // Has to keep all 64 bits: -9223372036854775808 is read exactly, and 9223372036854775808, one
  // above the maximum, is refused.
  std::int64_t large = 7;
  // Written with as few digits as a float needs, so 0.1 comes back as 0.1 and not as its longer
  // double value. 1e39 is beyond the range of a float and fails.
  float part = 0.5f;
  double exact = 0.25;
  bool flag = true;
  std::string text = "as made";
  // Starts with a value, so that an absent name (still "there") differs from null (no value).
  std::optional<std::string> perhaps = "there";
  std::vector<int> list = {1};
  // Packs its elements as bits without addresses, so code that fills a list through pointers to
  // its elements cannot handle it.
  std::vector<bool> flags;
  std::array<int, 2> pair = {1, 2};
  Fruit fruit = Fruit::Pear;
  // Keeps the order of insertion: the keys "Plum", "5", "Apple" come back as Plum, Pear, Apple. A
  // key may be a name or a number.
  OrderedMap<Fruit, int> fruits;
  // Sorted by number, so 9 is written before 10, although "10" comes first in the text and also
  // sorts first as text.
  std::map<int, std::string> names;
  Vec2 place;
  Vec3 size = {1, 1, 1};
  Vec2Int cell;
  // In #ff000080 the last pair is the alpha: 0x80 / 255 = 0.5019608. A list of three numbers
  // leaves the alpha at 1.
  Color color;
  // Written in UTC: 12:30 at +02:30 becomes 10:00Z. A fraction gets six digits, so .25 becomes
  // .250000, and is left out when there is none.
  DateTime time{};
  Part nested{9, {}};
  std::shared_ptr<Step> step;
  JsonValue any;
  // Written as keys of time, value and two slopes. Slopes that are not given follow from the
  // neighbours: [1, 1] between [0, 0] and [2, 3] gets 3 / 2 = 1.5, while the first key and the
  // peak at [2, 3] get 0. A single slope counts for both sides, so [3, 2, 5] becomes [3, 2, 5, 5].
  Curve curve;
  Ease ease;
};
BOOST_DESCRIBE_STRUCT(Everything, (),
                      (statusCode, large, part, exact, flag, text, perhaps, list, flags, pair, fruit, fruits, names,
                       place, size, cell, color, time, nested, step, any, curve, ease))

struct Strict {
  static constexpr bool RefusesNull = true;
  // Stores id under the name "i". A text that also has "id" does not disturb it, since that name
  // is then unknown.
  static constexpr Note Notes[] = {{"id", "i"}};
  std::string id;
  int moves = 0;
};
BOOST_DESCRIBE_STRUCT(Strict, (), (id, moves))

const char* AtMostThree(const JsonValue& value) { return value.AsText()->size() > 3 ? "too long - path: " : nullptr; }
struct Envelope {
  // The check returns the start of an error message, to which the writer adds the path, or null if
  // the value is fine. "abc" passes with three bytes, "abcd" does not.
  static constexpr Note Notes[] = {{"userId", "user_id", Required, AtMostThree}, {"level", OmitIfNull}};
  std::optional<std::string> userId;
  std::optional<int> level;
  std::optional<int> plain;
};
BOOST_DESCRIBE_STRUCT(Envelope, (), (userId, level, plain))
struct Letter {
  std::vector<Envelope> envelopes;
};
BOOST_DESCRIBE_STRUCT(Letter, (), (envelopes))

// A record with only static members, like save classes and remote config classes.
struct Saved {
  static constexpr Note Notes[] = {{"LastCount", Synced}};
  static inline int LastCount = 4;
  static inline std::vector<std::string> Joined;

 private:
  // Listed in the description too, which works because the describing macro stands inside the
  // class and can reach private members.
  static inline bool _isOpen = true;
  BOOST_DESCRIBE_CLASS(Saved, (), (LastCount, Joined), (), (_isOpen))
};

class JsonTest : public EngineTest {};

// Each case is read and written back. Members that the text does not name keep their default values.
TEST_F(JsonTest, ReadsEachKindOfMember) {
  // Null has a different effect on each kind: a number keeps its default, a text or a list becomes
  // empty, an optional loses its value. Names are case-sensitive, unknown ones are ignored, and of
  // a repeated name the last value counts.
  const struct {
    const char* Text;
    const char* Member;
    const char* Written;
  } cases[] = {
      {R"({})", "statusCode", "-1"},
      {R"({"statusCode": null /* none */})", "statusCode", "-1"},
      {R"({"statusCode": "30"})", "statusCode", "30"},
      {R"({"statusCode": 3.0})", "statusCode", "3"},
      {R"({"statusCode": 1, "statusCode": 2})", "statusCode", "2"},
      {R"({"StatusCode": 1, "unknown": [{}]})", "statusCode", "-1"},
      {R"({"large": -9223372036854775808})", "large", "-9223372036854775808"},
      {R"({"part": 0.1})", "part", "0.1"},
      {R"({"part": "12.5"})", "part", "12.5"},
      {R"({"exact": 0.1})", "exact", "0.1"},
      {R"({"exact": 1.25E-7})", "exact", "0.000000125"},
      {R"({"exact": 0.30000000000000004})", "exact", "0.30000000000000004"},
      {R"({"text": "\u00e9\ud83d\ude00\"\\\n\u0001/"})", "text", "\"é😀\\\"\\\\\\n\\u0001/\""},
      {R"({"text": null})", "text", "\"\""},
      {R"({})", "perhaps", "\"there\""},
      {R"({"perhaps": null})", "perhaps", "null"},
      {R"({})", "list", "[1]"},
      {R"({"list": null})", "list", "[]"},
      {R"({"list": [3, "4"]})", "list", "[3,4]"},
      {R"({"flags": [true, false]})", "flags", "[true,false]"},
      {R"({"pair": [7, 8]})", "pair", "[7,8]"},
      {R"({"fruit": "Plum"})", "fruit", "6"},
      {R"({"fruit": 0})", "fruit", "0"},
      {R"({"fruits": {"Plum": 1, "5": 2, "Apple": 3}})", "fruits", R"({"Plum":1,"Pear":2,"Apple":3})"},
      {R"({"names": {"10": "b", "9": "a"}})", "names", R"({"9":"a","10":"b"})"},
      {R"({"place": {"y": 2.5}})", "place", R"({"x":0,"y":2.5})"},
      {R"({"size": [2, 3]})", "size", R"({"x":2,"y":3,"z":1})"},
      {R"({"cell": {"x": 3, "y": 4}})", "cell", R"({"x":3,"y":4})"},
      {R"({"color": "#ff000080"})", "color", R"({"r":1,"g":0,"b":0,"a":0.5019608})"},
      {R"({"color": [0, 0.5, 1]})", "color", R"({"r":0,"g":0.5,"b":1,"a":1})"},
      {R"({"time": "2024-02-29T12:30:00+02:30"})", "time", R"("2024-02-29T10:00:00Z")"},
      {R"({"time": "2024-02-29 12:30:00.25 +0000 UTC"})", "time", R"("2024-02-29T12:30:00.250000Z")"},
      {R"({"nested": {"parts": [{"count": 1}]}})", "nested", R"({"count":9,"parts":[{"count":1,"parts":[]}]})"},
      {R"({"step": {"time": 2}})", "step", R"({"time":2})"},
      {R"({"step": {"$type": "Walk", "to": {"x": 1, "y": 2}}})", "step",
       R"({"$type":"Walk","time":1,"to":{"x":1,"y":2}})"},
      {R"({"curve": "linear"})", "curve", "[[0,0,1,1],[1,1,1,1]]"},
      {R"({"curve": [[0, 0], [1, 1], [2, 3], [3, 2, 5], [4, 0, 0, "hold"]]})", "curve",
       R"([[0,0,0,0],[1,1,1.5,1.5],[2,3,0,0],[3,2,5,5],[4,0,0,"hold"]])"},
      {R"({"ease": "outBack"})", "ease", "\"OutBack\""},
      {R"({"ease": "easeIn"})", "ease", "[[0,0,0,0],[1,1,2,2]]"},
      {R"({"any": {"b": 1, "a": [null]}})", "any", R"({"b":1,"a":[null]})"},
  };
  for (const auto& test : cases) {
    Everything read;
    std::string error;
    EXPECT_TRUE(ReadJson(test.Text, read, error)) << test.Text << "\n" << error;
    EXPECT_EQ(ToText(ToJson(read)[test.Member]), test.Written) << test.Text;
  }
}

TEST_F(JsonTest, ErrorsNameTheProblemAndLeaveTheRecordUnchanged) {
  const struct {
    const char* Text;
    const char* Error;
  } cases[] = {
      {"", "line 1, column 1: incomplete JSON"},
      {"{\n\"text\": tru}", "line 2, column 9"},
      {R"({"text": "a"} x)", "extra data"},
      {R"([1])", "expected an object, found [1]"},
      {R"({"statusCode": 2147483648})",
       "statusCode: expected a number from -2147483648 to 2147483647, found 2147483648"},
      {R"({"large": 9223372036854775808})", "large: expected a whole number"},
      {R"({"statusCode": 1.5})", "statusCode: expected a whole number, found 1.5"},
      {R"({"statusCode": "1x"})", "statusCode: expected a whole number, found \"1x\""},
      {R"({"part": 1e39})", "part: expected a smaller number"},
      {R"({"text": 5})", "text: expected a text, found 5"},
      {R"({"flag": 1})", "flag: expected true or false, found 1"},
      {R"({"fruit": "plum"})", "fruit: expected one of Apple, Pear, Plum, found \"plum\""},
      {R"({"fruit": 4294967296})", "fruit: expected a smaller number"},
      {R"({"fruits": {"Nut": 1}})", "fruits.Nut: expected one of Apple, Pear, Plum"},
      {R"({"nested": {"parts": [{}, {"count": []}]}})", "nested.parts[1].count: expected a whole number, found []"},
      {R"({"pair": [1]})", "pair: expected a list of 2, found [1]"},
      {R"({"time": "2023-02-29"})", "time: expected a date and time"},
      {R"({"step": {"$type": "Run"}})", "step.$type: expected a known kind, found \"Run\""},
      {R"({"curve": [[0, 0], [-1, 0]]})", "curve[1]: comes before the key in front of it"},
      {R"({"curve": [[0, 0, "held"]]})", "curve[0][2]: expected a number, found \"held\""},
      {R"({"ease": "jump"})", "ease: expected a curve, found \"jump\""},
      {"\"\xff\"", "line 1"},
  };
  for (const auto& test : cases) {
    Everything read;
    // Neither the default of -1 nor a number from the cases, so both a reset and a partly filled
    // record would show.
    read.statusCode = 77;
    std::string error;
    EXPECT_FALSE(ReadJson(test.Text, read, error)) << test.Text;
    EXPECT_THAT(error, HasSubstr(test.Error));
    EXPECT_EQ(read.statusCode, 77);
  }
  Everything read;
  std::string error;
  // Nesting this deep must end in an error. A parser that recursed for each bracket without a
  // limit would run out of stack.
  EXPECT_FALSE(ReadJson(std::string(100'000, '['), read, error));
  // A byte order mark in front and white space at the end are accepted.
  EXPECT_TRUE(ReadJson("\xEF\xBB\xBF{\"statusCode\":1} \n", read, error));
  EXPECT_EQ(read.statusCode, 1);
}

TEST_F(JsonTest, NullIsAcceptedUnlessForbidden) {
  std::string error;
  Strict strict;
  EXPECT_TRUE(ReadJson(R"({"i": "DL1", "id": "other"})", strict, error));
  EXPECT_EQ(strict.id, "DL1");
  EXPECT_FALSE(ReadJson(R"({"moves": null})", strict, error));
  EXPECT_EQ(error, "moves: must not be null");

  // RefusesNull protects the members of the record, not a pointer to it, which null resets.
  auto record = std::make_shared<Strict>();
  EXPECT_TRUE(ReadJson("null", record, error));
  EXPECT_EQ(record, nullptr);

  Envelope envelope;
  // An absent name and a null give different errors, and both use the name in the text, user_id,
  // not that of the member.
  EXPECT_FALSE(ReadJson("{}", envelope, error));
  EXPECT_EQ(error, "user_id: is missing");
  EXPECT_FALSE(ReadJson(R"({"user_id": null})", envelope, error));
  EXPECT_EQ(error, "user_id: must not be null");
}

TEST_F(JsonTest, WritingFollowsThePresenceRules) {
  // Returns the written text or the error message, so that one comparison serves both outcomes.
  const auto errorOf = [](const Letter& letter) -> std::string {
    try {
      return WriteJson(letter);
    } catch (const JsonError& error) {
      return error.what();
    }
  };
  Letter letter{{{"abc", 1, 2}}};
  EXPECT_EQ(errorOf(letter), R"({"envelopes":[{"user_id":"abc","level":1,"plain":2}]})");
  // Both are empty now, but just level has OmitIfNull, so plain is still written as null.
  letter.envelopes[0].level = letter.envelopes[0].plain = std::nullopt;
  EXPECT_EQ(errorOf(letter), R"({"envelopes":[{"user_id":"abc","plain":null}]})");
  letter.envelopes[0].userId = "abcd";
  EXPECT_EQ(errorOf(letter), "too long - path: envelopes[0].user_id");
  letter.envelopes[0].userId.reset();
  EXPECT_EQ(errorOf(letter), "envelopes[0].user_id: is required and must not be null");
}

TEST_F(JsonTest, StaticMembersAreAccessedWithoutAnInstance) {
  std::string all;
  JsonWriter writer;
  JsonReader reader;
  // Has to run before the replacements below, because it expects Joined to be empty and the
  // statics are shared.
  for (const RecordMember& member : DescriptionOf<Saved>().Members) {
    all += std::string(member.Name) + "=" + ToText(member.Type->Write(member.In(), writer));
    all += member.Flags & Synced ? "! " : " ";
  }
  EXPECT_EQ(all, "LastCount=4! Joined=[] _isOpen=true ");
  const RecordMember& joined = *DescriptionOf<Saved>().Find("Joined");
  joined.Type->Replace(JsonValue::List{"a", "b"}, joined.In(), reader);
  // The number 1 is not a text. The list must stay as it was, although "c" in front of it was
  // valid.
  EXPECT_THROW(joined.Type->Replace(JsonValue::List{"c", 1}, joined.In(), reader), JsonError);
  EXPECT_THAT(Saved::Joined, ElementsAre("a", "b"));
}

TEST_F(JsonTest, AMergeAddsAndReplacesButNeverWithNull) {
  // Each row holds the earlier value, the later one and the result. Objects merge by name and
  // lists by position, so [null,{"c":2}] leaves the 1 alone, extends the object next to it and
  // keeps the 3 beyond its own end. Values of different kinds are replaced, even by an empty
  // object.
  const char* cases[][3] = {
      {R"({"a":1})", R"({"a":null})", R"({"a":1})"},
      {R"({"a":1})", R"({"b":2,"a":3})", R"({"a":3,"b":2})"},
      {R"({"a":{"x":1,"y":2}})", R"({"a":{"y":{"z":3}}})", R"({"a":{"x":1,"y":{"z":3}}})"},
      {R"({"a":[1,{"b":1},3]})", R"({"a":[null,{"c":2}]})", R"({"a":[1,{"b":1,"c":2},3]})"},
      {R"({"a":[1]})", R"({"a":[2,3]})", R"({"a":[2,3]})"},
      {R"({"a":[1]})", R"({"a":{}})", R"({"a":{}})"},
  };
  for (const auto& [earlier, later, merged] : cases) {
    JsonValue value, other;
    std::string error;
    ASSERT_TRUE(ParseJson(earlier, value, error) && ParseJson(later, other, error));
    value.Merge(other);
    EXPECT_EQ(ToText(value), merged);
  }
  JsonValue value;
  value.Set("a", 1);
  value.Set("b", "x");
  // Setting a known name again keeps its place, so a stays in front of c.
  value.Set("a", 2);
  value.Remove("b");
  value.Set("c", true);
  EXPECT_EQ(ToText(value), R"({"a":2,"c":true})");
}

TEST_F(JsonTest, ADeepCopySharesNothing) {
  const auto inner = std::make_shared<Talk>();
  const auto outer = std::make_shared<Talk>();
  outer->next = inner;
  inner->text = "before";
  // The list holds pointers to the base, so the copy has to find out that the object is a Talk, or
  // the cast below throws.
  const std::vector<std::shared_ptr<Step>> steps = {outer};
  const auto copy = DeepCopy(steps);
  // Changed two pointers deep and after copying: a copy that shared the inner object would show
  // "after".
  inner->text = "after";
  const auto& copied = dynamic_cast<Talk&>(*copy[0]);
  EXPECT_EQ(dynamic_cast<Talk&>(*copied.next).text, "before");
}

}  // namespace
