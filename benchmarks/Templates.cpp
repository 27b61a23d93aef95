/*
 * Measures copying a prototype of a large screen, as instantiating a template does. Screen
 * describes the objects as JSON, Build turns that into a prototype and fills its fields, and the
 * benchmark copies the prototype again and again. The rows refer to each other and to their own
 * children, so a copy has references to deal with as well as plain values.
 */
#include "engine/assets/Templates.h"

#include <benchmark/benchmark.h>

#include "engine/assets/RegisterComponent.h"
#include "engine/assets/TemplateBuilder.h"

using namespace Engine;

namespace {

class BenchmarkRow : public Component {
 public:
  std::string title;
  Color color;
  float size = 1, delay = 0;
  Ref<BenchmarkRow> next;
  std::vector<Ref<Object>> parts;
  // Lists the fields by name for reflection; a new field that templates should set belongs here
  // too.
  BOOST_DESCRIBE_CLASS(BenchmarkRow, (Component), (title, color, size, delay, next, parts), (), ())
};
ENGINE_COMPONENT(BenchmarkRow);

// A screen of 100 rows with four objects each.
JsonValue Screen() {
  // 100 rows with 4 parts each, and the screen itself, make 501 objects. The 500 below the root
  // each have one BenchmarkRow.
  JsonValue rows = JsonValue::EmptyList();
  for (int i = 0; i < 100; ++i) {
    const std::string name = "row" + std::to_string(i);
    JsonValue parts = JsonValue::EmptyList(), fields;
    for (const char* part : {"icon", "label", "button", "shade"}) {
      const JsonValue row = JsonValue::Members{{"type", "BenchmarkRow"}};
      parts.Append(JsonValue::Members{
          {"name", part}, {"position", JsonValue::List{1, 2}}, {"components", JsonValue::List{row}}});
    }
    fields.Set("title", "A row of the list");
    fields.Set("color", "#ff8800");
    // The rows form a ring: row0 points to row1, and row99 wraps round to row0.
    fields.Set("next", "@row" + std::to_string((i + 1) % 100));
    fields.Set("parts", JsonValue::List{"./icon", "./label"});
    const JsonValue component = JsonValue::Members{{"type", "BenchmarkRow"}, {"fields", fields}};
    rows.Append(JsonValue::Members{{"name", name}, {"components", JsonValue::List{component}}, {"children", parts}});
  }
  return JsonValue::Members{{"name", "Screen"}, {"children", rows}};
}

std::unique_ptr<Object> Build(const JsonValue& json) {
  TemplateBuilder builder(Templates::Current(), "Screen");
  std::unique_ptr<Object> prototype = builder.Build(json);
  // Runs after the whole tree is built, because a field can name an object that comes later, as
  // row0 names row1.
  builder.FillFields();
  return prototype;
}

}  // namespace

static void CopyTemplateOf500(benchmark::State& state) {
  Loop loop;
  const std::unique_ptr<Object> prototype = Build(Screen());
  for (auto _ : state) {
    Object& copy = prototype->Copy();
    state.PauseTiming();
    // Removing the copy and the step after it stay off the clock; otherwise copies would pile up
    // from one iteration to the next.
    copy.DestroyNow();
    loop.Step(0.01f);
    state.ResumeTiming();
  }
}
BENCHMARK(CopyTemplateOf500)->Unit(benchmark::kMillisecond);
