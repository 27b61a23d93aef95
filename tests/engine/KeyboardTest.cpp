/*
 * Sends letters and caret moves to the current keyboard and checks the text being edited. One text
 * is open at a time, its limit counts UTF-16 units, and editing works on whole characters, not
 * bytes.
 */
#include "engine/device/Keyboard.h"
#include "support/EngineTest.h"

using namespace Engine;

namespace {

class KeyboardTest : public EngineTest {};

TEST_F(KeyboardTest, EditsOneTextAtATimeUpToItsLimit) {
  Keyboard& keyboard = Keyboard::Current();
  const auto first = keyboard.Open("ab", 5);
  keyboard.Type("cö");
  keyboard.Type("\U0001F600");  // needs two UTF-16 units, but only one is left
  EXPECT_EQ(first->text, "abcö");
  keyboard.Erase();
  EXPECT_EQ(first->text, "abc");
  // Fits now: three units are used and the limit is five.
  keyboard.Type("\U0001F600");
  EXPECT_EQ(first->text, "abc\U0001F600");
  keyboard.Erase();
  EXPECT_EQ(first->text, "abc");

  const auto second = keyboard.Open("");
  EXPECT_EQ(first->state, KeyboardState::LostFocus);
  // The first text has already lost the keyboard, so closing it must not close the second.
  keyboard.Close(first);
  EXPECT_TRUE(second->IsVisible());
  keyboard.Type("x");
  keyboard.Finish();
  EXPECT_EQ(second->state, KeyboardState::Done);
  EXPECT_FALSE(keyboard.IsOpen());
  keyboard.Type("y");
  EXPECT_EQ(second->text, "x");
}

TEST_F(KeyboardTest, LettersGoToTheCaretOrReplaceTheSelection) {
  using Step = Keyboard::Step;
  Keyboard& keyboard = Keyboard::Current();
  const auto text = keyboard.Open("nöte", 8);
  keyboard.MoveCaret(Step::Back);
  keyboard.MoveCaret(Step::Back);
  // The caret stands behind the ö here, which goes as a whole although it has two bytes in UTF-8.
  keyboard.Erase();
  keyboard.Type("o");
  EXPECT_EQ(text->Shown(true), "no|te");
  keyboard.Delete();
  keyboard.Compose("ku");
  EXPECT_EQ(text->Shown(true), "noku|e");
  keyboard.Type("d");  // replaces the unfinished letters
  keyboard.MoveCaret(Step::ToStart);
  // Nothing is in front of the caret, so this changes nothing.
  keyboard.Erase();
  // The text is "node", which leaves four of eight units, so "a lo" goes in and the rest is
  // dropped.
  keyboard.Type("a long ");
  EXPECT_EQ(text->text, "a lonode") << "only what still fits is inserted";
  keyboard.MoveCaret(Step::ToEnd);
  keyboard.SelectAll();
  keyboard.Type("");  // the clipboard holds no text
  EXPECT_EQ(text->text, "a lonode");
  keyboard.Type("x");
  EXPECT_EQ(text->text, "x");
  keyboard.SelectAll();
  keyboard.Delete();
  EXPECT_EQ(text->Shown(true), "|");
}

// A carriage return with its line feed counts as one break and gives one space, not two.
TEST_F(KeyboardTest, APastedTextBecomesASingleLine) {
  const auto text = Keyboard::Current().Open("");
  Keyboard::Current().Type("one\r\ntwo\tthree\nfour");
  EXPECT_EQ(text->text, "one two three four");
}

}  // namespace
