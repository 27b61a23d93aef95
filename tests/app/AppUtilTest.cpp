/*
 * Checks two text helpers: the profanity test on sentences that differ in case and punctuation,
 * and the unit suffixes that are reloaded when the language changes.
 */
#include "engine/objects/Object.h"
#include "engine/text/Terms.h"
#include "foundation/profiles/ProfanityChecker.h"
#include "foundation/utils/LocalizationUtils.h"
#include "support/GameTest.h"

namespace {

class AppUtilTest : public GameTest {};

TEST_F(AppUtilTest, ProfanityIsFoundRegardlessOfCaseAndPunctuation) {
  // Dots, commas, spaces and case are ignored, so " W.a.n,ker " is found. A listed word inside a
  // longer sentence is not, and neither is text with nothing left after the cleaning.
  for (const auto& [sentence, isBad] : std::vector<std::pair<const char*, bool>>{{"wanker", true},
                                                                                 {" W.a.n,ker ", true},
                                                                                 {"CABRÓN", true},
                                                                                 {"Scunthorpe", false},
                                                                                 {"no wanker", false},
                                                                                 {"", false},
                                                                                 {"...", false}})
    EXPECT_EQ(ProfanityChecker::ContainsProfanity(sentence), isBad) << sentence;
}

TEST_F(AppUtilTest, UnitsOfTimeFollowTheLanguage) {
  LocalizationUtils::DaySuffix = "";
  Object& object = Object::New("texts");
  object.Add<LocalizationUtils>();
  EXPECT_EQ(LocalizationUtils::DaySuffix, "d");
  // A wrong value is planted first, so that only a real reload on the change of language can bring
  // back "d".
  LocalizationUtils::DaySuffix = "old";
  Engine::Terms::Current().SetLanguage("xx");
  EXPECT_EQ(LocalizationUtils::DaySuffix, "d");
}

}  // namespace
