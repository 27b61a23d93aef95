/*
 * Tests text from single characters up to drawn labels. Functions on strings come first, then
 * terms, dates and numbers that follow the current language, and then TextLayout, which takes a
 * text with Read, places it with Arrange and is then asked for lines, places and sizes. The last
 * tests reach the same layout through Label and WorldLabel, where a changed field is enough to
 * have the text laid out again. The language is shared state in Terms::Current(), so a test sets
 * the one it needs.
 */
#include "CanvasScene.h"
#include "engine/assets/AssetFile.h"
#include "engine/assets/Templates.h"
#include "engine/base/Folders.h"
#include "engine/base/Random.h"
#include "engine/canvas/SizeToContent.h"
#include "engine/data/DateText.h"
#include "engine/data/Record.h"
#include "engine/draw/Camera.h"
#include "engine/objects/Object.h"
#include "engine/text/Characters.h"
#include "engine/text/DateForms.h"
#include "engine/text/FontFile.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/text/Terms.h"
#include "engine/text/TextLayout.h"
#include "engine/text/TextTweens.h"
#include "engine/text/Typing.h"
#include "engine/text/WorldLabel.h"
#include "support/Allocations.h"
#include "support/AssetFolder.h"
#include "support/PictureTest.h"

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

class TextTest : public EngineTest {};

TEST_F(TextTest, SplittingCuttingAndCaseConversionHandleUnicode) {
  // A character is what a reader sees as one: a thumb with its skin tone, a flag made of two
  // letters, or a family joined from several people.
  EXPECT_THAT(SplitCharacters("aé👍🏽🇹🇷🇩🇪👨‍👩‍👧!"),
              ElementsAre("a", "é", "👍🏽", "🇹🇷", "🇩🇪", "👨‍👩‍👧", "!"));
  EXPECT_THAT(SplitCharacters("e\u0301x"), ElementsAre("e\u0301", "x"));
  EXPECT_EQ(FirstCharacter("👍🏽 yes"), "👍🏽");
  EXPECT_EQ(FirstCharacter(""), "");

  // Units are those of UTF-16. The thumb and its skin tone take 2 each, so "a" and the thumb
  // together take 5. A limit of 4 would cut the thumb in two, and so only "a" is left.
  const struct {
    const char* Text;
    int Units;
    const char* Cut;
  } cuts[] = {{"Harbour", 3, "Har"},
              {"Harbour", 70, "Harbour"},
              {"Harbour", -1, ""},
              {"a👍🏽b", 4, "a"},
              {"a👍🏽b", 5, "a👍🏽"}};
  for (const auto& cut : cuts) EXPECT_EQ(CutToUnits(cut.Text, cut.Units), cut.Cut);

  // Case conversion may change the length, as ß becomes SS, and may depend on the place, as the
  // last sigma of a word has its own small form.
  EXPECT_EQ(ToUpper("straße, ñandú, жук"), "STRASSE, ÑANDÚ, ЖУК");
  EXPECT_EQ(ToLower("ÉCOLE ΣΟΦΟΣ"), "école σοφος");
  // Turkish pairs i with İ and ı with I, so the language has to be passed along.
  EXPECT_EQ(ToUpper("izmir", "tr") + ToLower("ILIK", "tr"), "İZMİRılık");
  EXPECT_EQ(WithUpperFirst("élan vital"), "Élan vital");

  std::size_t at = 0;
  EXPECT_EQ(ReadLetter("\xE2\x82", at), 0xFFFDu);  // a truncated sequence
  // None of these bytes can begin or continue a valid sequence here, and each counts as a
  // character of its own.
  EXPECT_EQ(SplitCharacters("\xFF\xC0\x80").size(), 3u);
}

TEST(TypingTest, KeepsTagsAndCharactersWhole) {
  // Part is the share of UTF-16 units to show, without tags and rounded down: 0.41 of 5 units is
  // 2.05, which gives "He". 0.75 of the 4 units in "ä€😀" is 3, which would halve the emoji, so it
  // is left out. Tags that directly follow the last letter shown are taken along, and those still
  // open are closed.
  const struct {
    const char* Text;
    float Part;
    const char* Typed;
    bool HasMarkup = true;
  } cases[] = {
      {"Hello", 0, ""},
      {"Hello", 0.41f, "He"},
      {"Hello", 1, "Hello"},
      {"a<color=#fccd02>90%</color> of <b>all</b>", 0.2f, "a<color=#fccd02>9</color>"},
      {"a<color=#fccd02>90%</color> of <b>all</b>", 0.95f, "a<color=#fccd02>90%</color> of <b>al</b>"},
      {"<b>a<i>b</i>c</b>", 0.34f, "<b>a<i></i></b>"},
      {"<b>ab<i>c</i></b>", 0.34f, "<b>a</b>"},
      {"a<br>b<br>c", 0.34f, "a<br>"},
      {"a < b", 0.6f, "a <"},
      {"<b>", 0.34f, "<", false},
      {"ä€😀", 0.5f, "ä€"},
      {"ä€😀", 0.75f, "ä€"},
      {"ä€😀", 1, "ä€😀"},
      {"", 0.5f, ""},
  };
  for (const auto& test : cases) EXPECT_EQ(TypedText(test.Text, test.Part, test.HasMarkup), test.Typed) << test.Text;
  EXPECT_EQ(CountUnits("ä€😀<b>"), 7);

  RandomSource random(1);
  random.Replay({0, 0.5, 0.999});
  // 0.63 of the 8 letters and blanks is 5.04, so "New Y" is final. The other three are drawn from
  // 26 letters: 0 gives A, 0.5 * 26 = 13 gives N, and 0.999 * 26 = 25.97 gives Z.
  EXPECT_EQ(ScrambledText("New <b>York</b>", 0.63f, true, random), "New <b>YANZ</b>");
  EXPECT_EQ(ScrambledText("Oslo", 1, true, random), "Oslo");
}

TEST_F(TextTest, TermsUseTheCurrentLanguage) {
  Terms& terms = Terms::Current();
  terms.SetLanguage("TR");
  EXPECT_EQ(terms.Language(), "tr");
  EXPECT_EQ(terms.Text("Forms/DecimalPoint"), ",");
  EXPECT_EQ(terms.Text("DaySuffix"), "d");  // falls back to English

  LocalisedText field;
  std::string error;
  // The field keeps the name of the term and not its text, so it follows the change of language
  // below.
  ASSERT_TRUE(FromJson(JsonValue("Forms/DecimalPoint"), field, error)) << error;
  EXPECT_EQ(field.Text(), ",");
  int changes = 0;
  terms.LanguageChanged.Add(&terms, [&changes] { ++changes; });
  terms.SetLanguage("en");
  // Setting the same language again must not raise the event, which is why changes stays at 1.
  terms.SetLanguage("en");
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(field.Text(), ".");
  EXPECT_EQ(LocalisedText().Text(), "");

  EXPECT_FALSE(terms.Has("No/Such"));
  EXPECT_EQ(terms.Text("No/Such"), "");
  // Exactly one error: neither asking Has nor reading a field without a term may add another.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("No/Such")));

  terms.SetLanguage("de");
  // The old world is gone before the new one starts, so the language has to come from where it was
  // stored.
  World.reset();
  World.emplace();  // restarts the game
  EXPECT_EQ(Terms::Current().Language(), "de");
}

TEST_F(TextTest, EveryTermHasAnEnglishTextAndKeepsItsPlaceholders) {
  // Collects the groups in braces or brackets: "Buy {0} for [x]" gives "{0}" and "[x]". Doubled
  // closing signs belong to the group, and one that is not closed runs to the end of the text. A
  // multiset ignores the order, which differs between languages, but still notices a placeholder
  // that is missing or repeated.
  const auto placeholders = [](std::string_view text) {
    std::multiset<std::string> found;
    for (std::size_t at = 0; (at = text.find_first_of("{[", at)) != std::string_view::npos;) {
      const std::size_t end = std::min(text.find_first_not_of("}]", text.find_first_of("}]", at)), text.size());
      found.emplace(text.substr(at, end - at));
      at = end;
    }
    return found;
  };
  const auto folder = AssetRoot() / "text" / "terms";
  for (const std::string& name : ListAssets(folder, {}, ".json")) {
    JsonValue file;
    std::string error;
    ASSERT_TRUE(ParseJson(ReadAssetFile(folder / (name + ".json")).value_or(""), file, error)) << name << error;
    for (const auto& [term, texts] : file.Object()) {
      const std::string* english = texts["en"].AsText();
      // Stops the test here if there is no English text, since the loop below reads through this
      // pointer.
      ASSERT_TRUE(english) << name << ": " << term;
      for (const auto& [language, text] : texts.Object())
        EXPECT_EQ(placeholders(*text.AsText()), placeholders(*english)) << name << ": " << term << " in " << language;
    }
  }
}

TEST_F(TextTest, DatesAndNumbersHaveFixedAndLocalForms) {
  // A null Iso means that the text must be refused: dd and MM want two digits, 30 February and
  // 24:00 do not exist, and signs such as a trailing blank or another time zone do not match the
  // pattern. A time without a date falls on 1 January 1970.
  const struct {
    const char *Text, *Pattern, *Iso;
  } dates[] = {{"11/09/2023", "dd/MM/yyyy", "2023-09-11T00:00:00Z"},
               {"2024-02-29 23:05:09 +0000 UTC", "yyyy-MM-dd HH:mm:ss +0000 UTC", "2024-02-29T23:05:09Z"},
               {"9:30", "H:mm", "1970-01-01T09:30:00Z"},
               {"19:00", "H:mm", "1970-01-01T19:00:00Z"},
               {"3 Mar 2024", "d MMM yyyy", "2024-03-03T00:00:00Z"},
               {"1/9/2023", "dd/MM/yyyy", nullptr},
               {"30/02/2023", "dd/MM/yyyy", nullptr},
               {"11/09/2023 ", "dd/MM/yyyy", nullptr},
               {"2024-02-29 23:05:09 +0100 CET", "yyyy-MM-dd HH:mm:ss +0000 UTC", nullptr},
               {"24:00", "H:mm", nullptr},
               {"9:3", "H:mm", nullptr},
               {"", "H:mm", nullptr}};
  for (const auto& [text, pattern, iso] : dates) {
    const auto read = ReadDate(text, pattern);
    ASSERT_EQ(read.has_value(), iso != nullptr) << text;
    if (!read) continue;
    EXPECT_EQ(ToText(*read), iso);
    // Writing with the same pattern must give back the text that was read.
    EXPECT_EQ(WriteDate(*read, pattern), text);
  }
  Terms::Current().SetLanguage("tr");
  EXPECT_EQ(WriteLocalDate(*ReadDate("05/08/2024", "dd/MM/yyyy"), "dd MMM"), "05 Ağu");
  EXPECT_EQ(WriteLocalNumber(12999.99), "12999,99");
  // The sum is slightly more than 0.3 in binary, so the number has to be rounded before it is
  // written.
  EXPECT_EQ(WriteLocalNumber(0.1 + 0.2), "0,3");
  EXPECT_EQ(WriteLocalNumber(36), "36");
}

namespace {
// Returns the lines of a text that is wrapped to the width of ten "m".
std::vector<std::string> LinesOf(std::string_view text, TextStyle style = {}) {
  TextLayout layout;
  // The ten letters are measured in the same style as the text, so the room fits any font and
  // size. The layout is then used again for the text itself.
  layout.Read("mmmmmmmmmm", style);
  const Rect room{0, 0, layout.Measure(style).x, 1000};
  layout.Read(text, style);
  layout.Arrange(room, style);
  std::vector<std::string> lines;
  for (const auto& line : layout.Lines()) {
    lines.emplace_back();
    // Leaves out what cannot be seen, such as line breaks, but keeps blanks, so the tests can tell
    // on which line a blank ended up.
    for (int i = line.first; i < line.first + line.count; ++i)
      if (layout.Characters()[i].isVisible || layout.Characters()[i].letter == ' ')
        AppendLetter(lines.back(), layout.Characters()[i].letter);
    EXPECT_LE(line.width * layout.Size(), room.width + 0.01f);
  }
  return lines;
}
}  // namespace

TEST_F(TextTest, PunctuationThatSeveralScriptsShareHasGlyphs) {
  // FileFor only chooses a font file, so Has must confirm that the glyph is in it. The cast is for
  // the message, as C++20 streams do not print char32_t.
  for (const char32_t letter : std::u32string_view(U"،؛؟ـ।॥〈〉"))
    EXPECT_TRUE(Font().FileFor(letter).Has(letter)) << static_cast<std::uint32_t>(letter);
}

TEST_F(TextTest, BreaksLinesWhereReadersExpectIt) {
  // The blank at which a line is broken stays at the end of the upper line.
  EXPECT_THAT(LinesOf("Collect all of the apples"), ElementsAre("Collect all of the ", "apples"));
  // A line break at the very end opens one more, empty line.
  EXPECT_THAT(LinesOf("one<br>two\n\nthree\n"), ElementsAre("one", "two", "", "three", ""));
  EXPECT_THAT(LinesOf("mmmmmmmmmmmmmmm m"), ElementsAre("mmmmmmmmmm", "mmmmm m"));  // a word that is too long is cut
  // The full stop must not begin a line, so it is kept with the character before it.
  EXPECT_THAT(LinesOf("日本語には空白。"), ElementsAre("日本語には空", "白。"));
  // A lone "<" and an unknown tag are plain text, while known tags take up no room.
  EXPECT_THAT(LinesOf("ab <b>c</b> <color=#fccd02>90%</color> 1 < 2 <x>"), ElementsAre("ab c 90% 1 < 2 <x>"));
  TextStyle plain;
  plain.hasMarkup = false;
  EXPECT_THAT(LinesOf("<b>hi</b>", plain), ElementsAre("<b>hi</b>"));
  // Without wrapping the width of 10 does not matter and the text stays on one line.
  plain.wraps = false;
  TextLayout layout;
  layout.Read("Collect all of the apples", plain);
  layout.Arrange({0, 0, 10, 10}, plain);
  EXPECT_EQ(layout.Lines().size(), 1u);
}

TEST_F(TextTest, AlignsAndAutoSizesWithinItsRectangle) {
  TextStyle style;
  style.size = 100;
  TextLayout layout;
  layout.Read("Play", style);
  // The rectangle has its centre at 0, 0. At size 100 half the height of a capital is
  // CapitalHeight * 50, and the line begins half its width to the left.
  layout.Arrange({-200, -50, 400, 100}, style);
  // Capitals are centred on a button.
  EXPECT_NEAR(layout.Characters()[0].place.y, -layout.CapitalHeight() * 50, 0.1f);
  EXPECT_NEAR(layout.Characters()[0].place.x, -layout.Extent().x / 2, 0.1f);

  style.hasAutoSize = true;
  layout.Read("Let's go to the harbour", style);
  layout.Arrange({0, 0, 300, 100}, style);
  EXPECT_LT(layout.Size(), 50);
  // A tiny size would fit as well, so the test also asks that more than 90 of the 100 in height
  // are used.
  EXPECT_GT(layout.Extent().y, 90);
  EXPECT_LE(layout.Extent().x, 300.01f);
  EXPECT_LE(layout.Extent().y, 100.01f);

  style.wraps = false;
  style.smallestSize = 20;
  layout.Read("WWWWWWWWWWWWWWWW", style);
  // Sixteen wide letters on one line cannot fit at size 20, so the smallest size gives way to the
  // rectangle.
  layout.Arrange({0, 0, 100, 100}, style);
  EXPECT_LT(layout.Size(), 20);
  EXPECT_LE(layout.Extent().x, 100.01f);

  // Right-to-left text with a left-to-right number.
  TextStyle leftward;
  layout.Read("אב 12", leftward);
  layout.Arrange({0, 0, 500, 50}, leftward);
  const auto& characters = layout.Characters();
  // Characters are stored in reading order: two Hebrew letters, a blank, 1 and 2. From left to
  // right they are seen as 1, 2, the blank, the second letter and the first.
  const int order[] = {3, 4, 2, 1, 0};
  for (int i = 1; i < 5; ++i) EXPECT_GT(characters[order[i]].place.x, characters[order[i - 1]].place.x) << i;

  layout.Read("Read <link=\"rules\">the rules</link> now", leftward);
  layout.Arrange({0, 0, 500, 50}, leftward);
  // Moves from the corner of the letter to a point inside it. Tags are not counted, so 2 is the
  // "a" of "Read" and 9 the "r" of "rules".
  const auto at = [&](int character) { return characters[character].place + Vec2(3, 5); };
  EXPECT_EQ(layout.LinkAt(at(2)), "");
  EXPECT_EQ(layout.LinkAt(at(9)), "rules");
  layout.ClearLinks();
  EXPECT_EQ(layout.LinkAt(at(9)), "");
}

TEST_F(TextTest, CharactersKeepTheirLooksUntilTheTextChanges) {
  WorldLabel& label = Object::New("label").Add<WorldLabel>();
  label.term = "Forms/DecimalPoint";
  EXPECT_EQ(label.CharacterCount(), 1);
  Terms::Current().SetLanguage("tr");
  label.Layout();
  EXPECT_EQ(label.text, ",");

  label.text = "a b\ncd";
  // The line counts its blank and its line break, which makes 4, but only a and b are visible.
  EXPECT_EQ(label.Lines()[0].count, 4);
  EXPECT_EQ(label.Lines()[0].visibleCount, 2);
  EXPECT_FALSE(label.IsVisible(1));
  EXPECT_TRUE(label.IsVisible(5));
  // A text set by hand clears the term, or the next layout would put the translation back.
  EXPECT_EQ(label.term, "");
  label.Look(5).scale = 2;
  label.Look(9).scale = 3;  // out of range
  label.size = 2;
  EXPECT_EQ(label.Look(5).scale, 2);
  // The text has 6 characters, so the change to number 9 was lost: reading it gives the default
  // again.
  EXPECT_EQ(label.Look(9).scale, 1);
  // Just as long as the old text, so the looks must be reset because of the change itself, not
  // because the number of characters differs.
  label.text = "a b\nce";
  EXPECT_EQ(label.Look(5).scale, 1);
}

TEST_F(TextTest, LabelsUpdateWhenTheirFieldsChange) {
  CanvasScene scene;
  Label& label = scene.Add<Label>("label", {100, 100, 300, 60});
  // The width of 300 stays, so the text wraps and only the height follows it.
  label.GetObject().Add<SizeToContent>().fitsWidth = false;
  label.text = "Collect all of the apples in the garden";
  // A step of no length brings the layout up to date without moving the clock.
  World->Step(0);
  const float high = label.GetRect().Height();
  EXPECT_GT(high, 100);
  label.text = "Collect";
  World->Step(0);
  EXPECT_LT(label.GetRect().Height(), high / 2);
  EXPECT_EQ(Drawing::Current().Collect().ItemCount(), 1);
  label.material = Material::Find("white-blue");
  label.text = "Read <link=rules>the rules</link>";
  // Places are counted from the middle of the label, so half its size is added to count from a
  // corner. The label was made at y 100 with a height of 60; its middle stays at 130 while the
  // height changes, which is why corner.y is taken off there.
  const Vec2 corner(label.GetRect().Width() / 2, label.GetRect().Height() / 2);
  const Vec2 local = label.Layout().Characters()[6].place + Vec2(3, 3) + corner;
  EXPECT_EQ(label.LinkAt(Vec2(100, 130) - Vec2(0, corner.y) + local), "rules");

  Tweens::Type(label, "<b>Hello</b> you", 0.9f);
  // Nine letters and blanks in 0.9 seconds make ten a second, so 5 are shown after half a second:
  // "Hello" with its tag closed.
  World->Run(0.5, 0.1f);
  EXPECT_EQ(label.text, "<b>Hello</b>");
  World->Run(0.5, 0.1f);
  EXPECT_EQ(label.text, "<b>Hello</b> you");

  // In a frame without changes nothing is laid out, built or allocated.
  Drawing::Current().drawsOnlyWhenNeeded = true;  // a driver may allocate
  // Lets pending work finish and buffers reach their size first, so that the count below covers
  // one quiet frame only.
  World->Run(0.1);
  Drawing::Current().Collect();
  const Allocations allocations;
  World->Step(0.01f);
  Drawing::Current().Collect();
  EXPECT_EQ(allocations.Count(), 0);
}

TEST_F(TextTest, TemplatesFillLabels) {
  AssetFolder assets;
  assets.Write("templates/T.json", R"({"components": [{"type": "Label", "fields": {
    "term": "Times/Day", "size": 34, "align": "Left", "hasAutoSize": true, "font": "soft", "characterSpacing": 2,
    "color": "#ff0000", "isTouchTarget": true}}]})");
  assets.Write("text/terms/a.json", R"({"Times/Day": {"en": "day"}})");
  Object& object = Templates::Find("T")->Copy();
  const Label& label = *object.Get<Label>();
  EXPECT_EQ(label.text, "day");
  EXPECT_EQ(label.size, 34);
  EXPECT_EQ(label.align, TextAlign::Left);
  EXPECT_EQ(label.font, Font::Find("soft"));
  EXPECT_EQ(label.color, (Color{1, 0, 0, 1}));
  // The file names no material, so the label has its default.
  EXPECT_EQ(label.material, Material::Find("Font"));
}

TEST_F(PictureTest, Texts) {
  Camera& camera = Object::New("camera").Add<Camera>();
  camera.size = 5;
  camera.clears = true;
  camera.background = {0.3f, 0.5f, 0.6f, 1};
  camera.GetTransform().SetPosition({0, 0, -10});
  // Seven labels, 1.2 apart, run from 3.6 down to -3.6 and so lie evenly around the camera's
  // centre.
  float y = 3.6f;
  const auto add = [&](const char* text, const char* look) -> WorldLabel& {
    WorldLabel& label = Object::New("label").Add<WorldLabel>();
    label.text = text;
    label.size = 1;
    label.material = Material::Find(look);
    label.GetTransform().SetPosition({0, y, 0});
    y -= 1.2f;
    return label;
  };
  add("Level 8", "white-blue");
  add("<color=#fccd02>9</color> gold", "brown");
  WorldLabel& gradient = add("Ayşe", "white-red");
  gradient.hasGradient = true;
  gradient.gradient.bottomLeft = gradient.gradient.bottomRight = {1, 0.7f, 0.1f, 1};
  add("你好 שלום", "white-purple").color.a = 0.6f;
  add("slope", "white-green").slope = 12;
  WorldLabel& dancing = add("dance", "Font");
  // Over the five letters the angle goes from 30 down to -30 in steps of 15 and the scale from 0.7
  // up to 1.3, with every second letter raised by 0.3.
  for (int i = 0; i < dancing.CharacterCount(); ++i) {
    dancing.Look(i).offset.y = static_cast<float>(i % 2) * 0.3f;
    dancing.Look(i).angle = 30.0f - 15 * static_cast<float>(i);
    dancing.Look(i).scale = 0.7f + 0.15f * static_cast<float>(i);
  }
  WorldLabel& shadow = add("shadow", "white-yellow");
  // Set on the label's own material, so that the shared one found by name keeps its look.
  shadow.OwnMaterial().SetColor("_ShadowColor", {0, 0, 0, 0.5f});
  shadow.OwnMaterial().SetVector("_Shadow", {0, -0.1f, 0, 0});
  ExpectLooksLike("texts");
}
