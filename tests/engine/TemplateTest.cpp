/*
 * Checks that JSON files turn into prototype objects, and that copies of them are complete and
 * independent. The tests write files through an AssetFolder, look a template up with
 * Templates::Find and copy or inspect what they get. The types at the top give the loader the
 * kinds of fields it has to fill: values, enums, lists, maps, events and references to objects,
 * components or a mere base class. Boost.Describe tells it which members there are, and
 * ENGINE_COMPONENT makes a type known by its name.
 */
#include "engine/assets/AssetWatch.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/assets/Templates.h"
#include "support/AssetFolder.h"
#include "support/EngineTest.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// Glad is 4 and not 1, so a loader that took the position in the list for the value would get it
// wrong. PopupFile writes one key by name, "Glad", and the other by number, "0".
enum class Mood { Calm, Glad = 4 };
BOOST_DESCRIBE_ENUM(Mood, Calm, Glad)

struct Speaker {
  // Makes the type polymorphic, so that dynamic_cast can find it in a component although Speaker
  // itself is none.
  virtual ~Speaker() = default;
};

class TestLabel : public Component, public Speaker {
 public:
  std::string text = "-";
  float size = 10;
  Color color;
  std::vector<std::string> said;
  void Say(const std::string& what) { said.push_back(what); }
  void Hush() { said.push_back("hush"); }
  BOOST_DESCRIBE_CLASS(TestLabel, (Component), (text, size, color, Say, Hush), (), ())
};
ENGINE_COMPONENT(TestLabel);

struct Line {
  Ref<TestLabel> label;
  int delay = 2;
};
BOOST_DESCRIBE_STRUCT(Line, (), (label, delay))

class TestPopup : public Component {
 public:
  Ref<Object> title;
  Ref<Speaker> speaker;
  std::vector<Ref<TestLabel>> labels;
  std::map<Mood, Line> lines;
  Ref<TestLabel> row;
  BoundEvent<std::string> onTold;
  int created = 0;
  // Keeps the number of labels at this moment, which shows whether the fields were filled before
  // the call came.
  void OnCreated() override { created = static_cast<int>(labels.size()); }

 private:
  // Private, but listed in the last group below, so a file can set it under this name.
  std::optional<int> _count;
  BOOST_DESCRIBE_CLASS(TestPopup, (Component), (title, speaker, labels, lines, row, onTold), (), (_count))
};
ENGINE_COMPONENT(TestPopup);

// Has one field of its own. The others that PopupFile sets come from TestPopup and have to be
// found through the base class.
class TestBigPopup : public TestPopup {
 public:
  int extra = 1;
  BOOST_DESCRIBE_CLASS(TestBigPopup, (TestPopup), (extra), (), ())
};
ENGINE_COMPONENT(TestBigPopup);

class TemplateTest : public EngineTest {
 protected:
  // The path is the name that Find uses: "lists/Row" goes to templates/lists/Row.json.
  void Write(const std::string& path, const std::string& text) const {
    _assets.Write("templates/" + path + ".json", text);
  }

 private:
  AssetFolder _assets;
};

// A text with @ or ./ in front is a path to an object inside the template, while a plain one such
// as lists/Row names another template. In an event the method follows a colon, with or without the
// type of its component.
const char* const PopupFile = R"({
  "name": "TestPopup", "layer": 5, "tag": "top", "position": [1, 2], "rotation": 90, "scale": 2,
  "components": [{"type": "TestBigPopup", "fields": {
    "extra": 7, "title": "@header", "speaker": "@header/text", "labels": ["./header/text", "@footer"],
    "lines": {"Glad": {"label": "@footer"}, "0": {"delay": 3}},
    "row": "lists/Row", "onTold": ["@header/text:Say", "@footer:TestLabel.Hush"], "_count": 4}}],
  "children": [
    {"name": "header", "active": false, "children": [{"name": "text", "components": [{"type": "TestLabel"}]}]},
    {"name": "footer", "components": [{"type": "TestLabel", "on": false, "fields": {"color": "#ff0000"}}]}
  ]})";

TEST_F(TemplateTest, ReferencesInACopyPointIntoTheCopy) {
  Write("TestPopup", PopupFile);
  Write("lists/Row", R"({"name": "Row", "components": [{"type": "TestLabel"}]})");
  const Ref<Object> prototype = Templates::Find("TestPopup");
  Object& first = prototype->Copy();
  Object& copy = first.Copy();  // a copy of a live object
  EXPECT_EQ(copy.TemplateId(), prototype->Id());
  EXPECT_EQ(copy.Layer(), 5);
  EXPECT_EQ(copy.GetTransform().LocalPosition(), Vec3(1, 2, 0));
  EXPECT_NEAR(copy.GetTransform().LocalEuler().z, 90, 1e-3);
  const TestBigPopup& popup = *copy.Get<TestBigPopup>();
  TestLabel& header = *copy.Child(0).Child(0).Get<TestLabel>();
  TestLabel& footer = *copy.Child(1).Get<TestLabel>();
  // Both labels were in place when OnCreated ran.
  EXPECT_EQ(popup.created, 2);
  EXPECT_EQ(popup.extra, 7);
  EXPECT_EQ(popup.title, &copy.Child(0));
  EXPECT_EQ(popup.speaker, &header);
  EXPECT_THAT(popup.labels, ElementsAre(&header, &footer));
  EXPECT_EQ(popup.lines.at(Mood::Glad).label, &footer);
  EXPECT_EQ(popup.lines.at(Mood::Calm).delay, 3);
  // A reference to another template is not copied along: it still points to the prototype itself.
  EXPECT_EQ(popup.row, Templates::Find<TestLabel>("lists/Row"));
  EXPECT_FALSE(footer.IsOn());
  EXPECT_EQ(footer.color, Color(1, 0, 0, 1));
  popup.onTold.Raise("hello");
  // Say receives the text of the event. Hush takes no argument and is called without it.
  EXPECT_THAT(header.said, ElementsAre("hello"));
  EXPECT_THAT(footer.said, ElementsAre("hush"));
  // The event of the copy must not reach the object it was copied from.
  EXPECT_THAT(first.Child(1).Get<TestLabel>()->said, IsEmpty());
}

TEST_F(TemplateTest, TemplatesNestAndOverride) {
  Write("Button", R"({"name": "Button", "components": [{"type": "TestLabel", "fields": {"text": "ok", "size": 3}}],
                      "children": [{"name": "icon", "components": [{"type": "TestLabel", "fields": {"text": "i"}}]}]})");
  Write("Wide", R"({"template": "Button", "name": "Wide", "TestLabel.size": 9, "scale": [2, 1]})");
  Write("Screen", R"({"name": "Screen", "components": [{"type": "TestPopup", "fields": {"labels": ["@yes/icon"]}}],
    "children": [{"template": "Wide", "name": "yes",
      "components": [{"type": "TestLabel", "fields": {"text": "yes"}}, {"type": "TestLabel", "fields": {"text": "second"}}],
      "children": [{"name": "more"}],
      "overrides": {"icon": {"active": false, "TestLabel.text": "!"}}}]})");
  // The layers apply from the inside out: Button gives size 3, Wide makes it 9, and the first
  // TestLabel entry in Screen changes only the text. The second entry finds no further TestLabel
  // to change and is added, which makes two. The child "more" joins "icon" in the same way.
  const Object& yes = Templates::Find("Screen")->Copy().Child(0);
  EXPECT_EQ(yes.Name(), "yes");
  EXPECT_EQ(yes.TemplateId(), Templates::Find("Wide")->Id());
  EXPECT_EQ(yes.GetTransform().LocalScale(), Vec3(2, 1, 1));
  ASSERT_EQ(yes.Components().size(), 2u);
  EXPECT_EQ(yes.Get<TestLabel>()->text, "yes");
  EXPECT_EQ(yes.Get<TestLabel>()->size, 9);
  EXPECT_EQ(yes.ChildCount(), 2);
  EXPECT_EQ(yes.Child(0).Get<TestLabel>()->text, "!");
  EXPECT_FALSE(yes.Child(0).IsActive());
  // The override belongs to this one use of the template and must leave Button as it was.
  EXPECT_EQ(Templates::Find("Button")->Child(0).Get<TestLabel>()->text, "i");
  EXPECT_EQ(yes.Parent()->Get<TestPopup>()->labels[0], yes.Child(0).Get<TestLabel>());
}

TEST_F(TemplateTest, AChangedFileIsReloadedForTheNextCopy) {
  Write("Inner", R"({"name": "old"})");
  Write("Outer", R"({"children": [{"template": "Inner"}]})");
  // The result is not used: the call makes sure that the world has its watch, which looks for
  // changed files while the world runs.
  World->Get<AssetWatch>();
  const Ref<Object> before = Templates::Find("Outer");
  World->Run(3, 0.5f);
  EXPECT_EQ(Templates::Find("Outer"), before);
  Write("Inner", R"({"name": "new"})");
  const auto file = AssetRoot() / "templates/Inner.json";
  // Moves the time on by 5 seconds, because a file written again so soon could carry the same time
  // and look unchanged.
  std::filesystem::last_write_time(file, std::filesystem::last_write_time(file) + std::chrono::seconds(5));
  World->Run(3, 0.5f);
  // Only Inner was written, but Outer contains it and has to be built anew too. The old prototype
  // stays as it was for those who still hold it.
  EXPECT_EQ(Templates::Find("Outer")->Child(0).Name(), "new");
  EXPECT_EQ(before->Child(0).Name(), "old");
}

TEST_F(TemplateTest, InvalidEntriesAreReportedAndSkipped) {
  // Each text has one mistake and must give exactly one error, which names the object and, where
  // there is one, the field. In the last case the text has 9 characters, so it breaks off at
  // column 10.
  const struct {
    const char* Text;
    const char* Error;
  } cases[] = {
      {R"({"name": "T", "colour": 1})", "templates/T.json: T: unknown key colour"},
      {R"({"name": "T", "layer": "top"})", "T: layer: expected a whole number, found \"top\""},
      {R"({"name": "T", "components": [{"type": "Labl"}]})", "T: unknown component \"Labl\""},
      {R"({"name": "T", "components": [{"type": "TestLabel", "fields": {"txt": 1}}]})",
       "T: TestLabel has no field txt"},
      {R"({"name": "T", "components": [{"type": "TestLabel", "fields": {"color": {"r": "x"}}}]})",
       "T: TestLabel.color.r: expected a number, found \"x\""},
      {R"({"name": "T", "components": [{"type": "TestLabel", "field": {}}]})",
       "T: TestLabel: wrong or unknown key field"},
      {R"({"name": "T", "components": [{"type": "TestPopup", "fields": {"labels": ["@", 3]}}]})",
       "T: TestPopup.labels[0]: there is no TestLabel at \"@\""},
      {R"({"name": "T", "children": [{"name": "c", "components": [{"type": "TestPopup", "fields": {"title": "@d"}}]}]})",
       "T/c: TestPopup.title: there is no object \"@d\""},
      {R"({"name": "T", "components": [{"type": "TestPopup", "fields": {"row": "lists/None"}}]})",
       "T: TestPopup.row: there is no template lists/None"},
      {R"({"name": "T", "components": [{"type": "TestLabel"}, {"type": "TestPopup", "fields": {"onTold": "@:Shout"}}]})",
       "T: TestPopup.onTold: there is no operation \"@:Shout\""},
      {R"({"name": "T", "children": [{"template": "T"}]})", "T: the template T is part of itself"},
      {R"({"name": "T", "overrides": {"x": {}}})", "T: there is no object \"x\" to override"},
      {R"({"name": "T", "children": {}})", "T: children: expected a list"},
      {R"({"name": "T", "TestLabel.size": 1})", "T: there is no component for TestLabel.size"},
      {R"({"name": )", "templates/T.json: line 1, column 10: incomplete JSON"},
  };
  for (const auto& test : cases) {
    // A new world for each case, so that T is read from the file just written and not taken from
    // the case before.
    World.emplace();
    Write("T", test.Text);
    const Ref<Object> found = Templates::Find("T");
    EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr(test.Error))) << test.Text;
    // The mistake may cost the entry or the whole template, but what is found must still be fit
    // for copying.
    EXPECT_TRUE(!found || found->Copy().Name() == "T");
  }
  EXPECT_FALSE(Templates::Find("None"));
  EXPECT_THAT(TakeErrors(), ElementsAre("there is no template None"));
}

}  // namespace
