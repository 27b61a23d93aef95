// Checks that any text is either rejected with an error or round-trips through reading and writing.
#include "engine/base/OrderedMap.h"
#include "engine/data/Record.h"

using namespace Engine;

namespace {

// The gap between the values makes 1 to 6 numbers without a name.
enum class Kind { One, Two = 7 };
BOOST_DESCRIBE_ENUM(Kind, One, Two)

struct Step {
  virtual ~Step() = default;
  std::shared_ptr<Step> next;
  BOOST_DESCRIBE_CLASS(Step, (), (next), (), ())
};
struct Jump : Step {
  std::optional<double> height;
  BOOST_DESCRIBE_CLASS(Jump, (Step), (height), (), ())
};
// Lets a pointer to Step hold a Jump that is named in the JSON.
const RegisterKind<Step, Jump> jump("Jump");

// Brings many kinds of fields together in one type. As it contains a list of itself, the input
// decides how deeply records are nested.
struct Record {
  static constexpr Note Notes[] = {{"whole", "w", Required}};
  int whole = 0;
  std::int64_t large = 0;
  std::uint8_t small = 0;
  float part = 0;
  bool flag = false;
  std::string text;
  Kind kind = Kind::One;
  OrderedMap<Kind, Color> colors;
  std::map<int, std::vector<Vec3>> points;
  std::array<Vec2Int, 2> cells;
  DateTime time{};
  std::shared_ptr<Step> step;
  std::vector<Record> records;
};
BOOST_DESCRIBE_STRUCT(Record, (),
                      (whole, large, small, part, flag, text, kind, colors, points, cells, time, step, records))

void Check(bool holds) {
  if (!holds) std::terminate();
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  const std::string_view text(reinterpret_cast<const char*>(data), size);
  std::string error;
  JsonValue value, again;
  if (!ParseJson(text, value, error)) {
    Check(!error.empty());
    return -1;
  }
  Check(ParseJson(ToText(value), again, error) && again == value);
  // The result is not compared: merging a value into its equal only has to finish.
  again.Merge(value);

  Record record, same;
  if (!ReadJson(text, record, error)) {
    Check(!error.empty() && error.find('\n') == std::string::npos);
    // The text is valid JSON even though it is no Record, so it still counts as accepted and stays
    // useful for mutation.
    return 0;
  }
  const std::string written = WriteJson(record);
  // The written texts are compared because Record defines no equality. A second round must change
  // nothing, and neither may a deep copy.
  Check(ReadJson(written, same, error) && WriteJson(same) == written);
  Check(WriteJson(DeepCopy(record)) == written);
  return 0;
}
