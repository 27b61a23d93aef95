/*
 * Checks which lines of the picture cache file survive loading and how requests for pictures are
 * answered. The first test writes the file by hand before the component exists; the second mixes
 * good, unusable and unknown ids and counts the answers. Answers come while the World runs, so the
 * tests wait for them with RunUntil before they read the file.
 */
#include "engine/base/Text.h"
#include "engine/data/Bytes.h"
#include "engine/objects/Objects.h"
#include "engine/storage/Files.h"
#include "engine/storage/Preferences.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/services/AuthenticationsManager.h"
#include "sdk/core/util/TimeManager.h"
#include "social/network/ProfilePictures.h"
#include "support/GameTest.h"

using testing::ElementsAre;
using testing::StartsWith;

namespace {

class ProfilePicturesTest : public GameTest, public Tracked {
 protected:
  ProfilePicturesTest() {
    Engine::Preferences::SetText("SocialNetworkUser", "knot_mara");  // logged in since an earlier run
    World->Get<Engine::Objects>();
    MarketingSDK::Start();
    World->Run(1);
  }

  ProfilePictures& Create() { return Object::New("pictures").Add<ProfilePictures>(); }
  // A line holds the id, the picture in Base64 and the Unix second at which it expires. Base64 has
  // no comma, so the line splits cleanly into three parts; secondsLeft of -5 makes a line that
  // expired five seconds ago.
  static std::string CacheLine(const std::string& id, std::int64_t secondsLeft, const std::string& picture) {
    return Format("{},{},{}\n", id, Engine::ToBase64(picture), TimeManager::GetUtcNowUnixSeconds() + secondsLeft);
  }
  std::vector<std::string> CachedIds() {
    std::vector<std::string> ids;
    const auto lines = Engine::Files::ReadLines(ProfilePictures::ProfilePictureCacheFileName);
    for (const std::string& line : lines.value()) ids.emplace_back(Engine::Split(line, ',')[0]);
    return ids;
  }
};

TEST_F(ProfilePicturesTest, OnlyLinesWithAPictureThatHasNotExpiredAreKept) {
  const std::string jpeg = Engine::Picture(60, 60).ToJpeg();
  // Just "new" may survive. The others have expired, expire about 34 years ahead (1 << 30
  // seconds), have two parts, hold no picture, or have a word in place of the time.
  Engine::Files::Write(ProfilePictures::ProfilePictureCacheFileName,
                       CacheLine("old", -5, jpeg) + CacheLine("new", 3600, jpeg) +
                           CacheLine("by a clock that was ahead", 1 << 30, jpeg) + "two,parts\n" +
                           CacheLine("broken", 3600, "no picture") + "a,b,soon\n");
  ProfilePictures& pictures = Create();
  std::optional<Engine::Sprite> picture;
  pictures.GetPicture("new", {this, [&](const Engine::Sprite& found) { picture = found; }});
  World->RunUntil([&] { return picture.has_value(); }, 1e6);  // the file is read on another thread
  EXPECT_THAT(CachedIds(), ElementsAre("new"));
  ASSERT_TRUE(*picture);
  EXPECT_EQ(picture->Size().x, 60);
  TakeErrors();  // of the picture that cannot be decoded
}

TEST_F(ProfilePicturesTest, EveryCallerIsAnsweredByOneDownload) {
  ProfilePictures& pictures = Create();
  std::vector<std::string> calls;
  const auto ask = [&](const std::string& id, const std::string& name) {
    pictures.GetPicture(id, {this, [&calls, name](const Engine::Sprite& found) {
                               calls.push_back(name + (found ? " has it" : " has none"));
                             }});
  };
  for (const char* name : {"first", "second"}) ask("knot_olaf", name);
  // The comma would split a cache line in the wrong place, and the path would point out of its
  // folder; these ids are answered with no picture.
  for (const char* id : {"", "../secrets", "a,b"}) ask(id, "unsafe");
  ask("knot_nobody", "stranger");
  // Two callers for one picture, three unusable ids and one stranger make six answers.
  World->RunUntil([&] { return calls.size() == 6; }, 1e6);
  EXPECT_THAT(calls, testing::UnorderedElementsAre("unsafe has none", "unsafe has none", "unsafe has none",
                                                   "stranger has none", "first has it", "second has it"));
  EXPECT_THAT(CachedIds(), ElementsAre("knot_olaf"));
  ask("knot_mara", "late caller");
  // The request is still open when the component goes away, and its caller must be told that there
  // is no picture instead of waiting forever.
  pictures.GetObject().Destroy();
  World->Run(1);
  EXPECT_EQ(calls.back(), "late caller has none");
}

}  // namespace
