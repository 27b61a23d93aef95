/*
 * Covers the SDK's helpers for logging, user ids, time and encryption. The logger's level and the
 * user id are static state, so the fixture resets the save classes and the log test restores the
 * level it found.
 */
#include "sdk/core/save/SaveClasses.h"
#include "sdk/core/util/SDKLog.h"
#include "sdk/core/util/SecurityUtils.h"
#include "sdk/core/util/TimeManager.h"
#include "sdk/core/util/UserUtils.h"
#include "support/EngineTest.h"

using namespace Engine;
using namespace std::chrono_literals;

namespace {

class UtilTest : public EngineTest, public Tracked {
 protected:
  UtilTest() { SaveClasses::ResetStaticVariables(); }
};

TEST_F(UtilTest, TheLogFormatsLinesAndFiltersByLevel) {
  // The clock reads 07:05:09 and the offset is two hours, hence 09:05:09 in the expected line.
  Time::UseSteppedClock(DateTime(std::chrono::sys_days(2024y / 5 / 1)) + 7h + 5min + 9s, 2h);
  const SDKLog::Level before = SDKLog::LogLevel;
  SDKLog::LogLevel = SDKLog::Level::None;
  SDKLog::Error("unheard");
  SDKLog::LogLevel = SDKLog::Level::Error;
  // Without arguments, braces in a message must come out unchanged.
  SDKLog::Error("{0} stays");
  SDKLog::LogLevel = before;
  EXPECT_THAT(TakeErrors(), testing::ElementsAre("[Brivanta-ERROR] [Fr:09:05:09] {0} stays | TestBody"));
}

TEST_F(UtilTest, ATemporaryIdLastsUntilThereIsAConstantOne) {
  int changes = 0;
  UserUtils::OnUserIdChangedTempToConstant.Add(this, [&] { ++changes; });
  const std::string temporary = UserUtils::UserId();
  EXPECT_EQ(UserUtils::UserId(), temporary);
  // Asking for the constant id triggers the switch: UserId returns it from then on, and the event
  // fires once, not again on later calls.
  const std::string constant = UserUtils::ConstantUserId();
  EXPECT_NE(constant, temporary);
  EXPECT_EQ(UserUtils::UserId(), constant);
  EXPECT_EQ(UserUtils::ConstantUserId(), constant);
  EXPECT_EQ(changes, 1);
}

TEST_F(UtilTest, ChangeTimeAndEncryptionRoundTrip) {
  const DateTime date = TimeManager::UnsetDateTime;
  // The unset date lies at 01:00:00, so reaching 19:30:01 on the same day adds 18 hours, not 19.
  EXPECT_EQ(TimeManager::ChangeTime(date, 19, 30, 1), date + 18h + 30min + 1s);
  EXPECT_EQ(SecurityUtils::Decrypt(SecurityUtils::Encrypt("Größe", "pass"), "pass"), "Größe");
  EXPECT_ANY_THROW(SecurityUtils::Decrypt("no Base64!", "pass"));
}

}  // namespace
