/*
 * Answers requests for profile pictures with round sprites, taken from memory, from a cache file
 * or from a download. GetPicture gathers the callbacks for one id in a waiting list, and the first
 * of them starts Fetch once ReadCache has gone through the file. Fetch looks in memory first, then
 * asks for the person's profile and downloads the photo that it names, which OnDownloaded adds to
 * the file and to memory. Deliver ends a request, with or without a picture, by emptying the
 * waiting list of that id.
 */
#include "social/network/ProfilePictures.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/data/Bytes.h"
#include "engine/data/Record.h"
#include "engine/storage/Files.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/services/AuthenticationsManager.h"
#include "sdk/core/util/TimeManager.h"

ENGINE_COMPONENT(ProfilePictures);

namespace {

constexpr std::int64_t SecondsPerHour = 3600;
constexpr int KeptHours = 168, SpreadHours = 12;  // so that not all of them expire together

// Ids come from the backend and go into a request path and a comma-separated file.
bool IsSocialId(const std::string& id) {
  return !id.empty() && std::all_of(id.begin(), id.end(), [](char c) {
    return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_';
  });
}

// The frames are round, so the corners are cut off.
Engine::Sprite RoundSpriteOf(Engine::Picture picture) {
  const Vec2 middle(static_cast<float>(picture.width - 1) / 2, static_cast<float>(picture.height - 1) / 2);
  for (int y = 0; y < picture.height; ++y)
    for (int x = 0; x < picture.width; ++x) {
      const float fromMiddle = std::hypot(static_cast<float>(x) - middle.x, static_cast<float>(y) - middle.y);
      // The old alpha is overwritten, with a soft edge one pixel wide. In a picture of 100 by 100
      // the middle is 49.5: pixel (49, 49) is 0.7 away, so 48.8 is clamped to 1 and gives 255,
      // while the corner is 70 away, so -20.5 gives 0.
      picture.At(x, y)[3] = static_cast<std::uint8_t>(255 * Engine::Clamp01(std::min(middle.x, middle.y) - fromMiddle));
    }
  const Rect whole{0, 0, static_cast<float>(picture.width), static_cast<float>(picture.height)};
  return Engine::Sprite::Make(std::make_shared<Engine::Texture>(picture), whole, {0, 0}, 100);
}

Engine::Picture PictureOf(const Engine::Texture& texture) {
  Engine::Picture picture(texture.Width(), texture.Height());
  for (int y = 0; y < picture.height; ++y)
    for (int x = 0; x < picture.width; ++x) {
      // The rows are read in reverse: row 0 of the picture is the last row of the texture. Colours
      // run from 0 to 1 there, so 0.5 becomes 127.5 and is rounded to 128.
      const Color color = texture.GetPixel(x, picture.height - 1 - y);
      const float channels[] = {color.r, color.g, color.b, color.a};
      std::transform(channels, channels + 4, picture.At(x, y),
                     [](float channel) { return static_cast<std::uint8_t>(std::lround(channel * 255)); });
    }
  return picture;
}

std::string CacheLineOf(const std::string& id, const Engine::Picture& picture) {
  const int hours = KeptHours + Engine::VisualRandom().Range(0, SpreadHours);
  // Base64 has no commas, so the line can be split at them again. With 5 extra hours it expires
  // after 173 * 3600 = 622800 seconds. JPEG keeps no alpha, which is why ReadLine has to cut the
  // corners again.
  return Format("{0},{1},{2}", id, Engine::ToBase64(picture.ToJpeg()),
                TimeManager::GetUtcNowUnixSeconds() + hours * SecondsPerHour);
}

}  // namespace

void ProfilePictures::OnCreated() { Engine::RunTask(ReadCache()); }

void ProfilePictures::OnDestroyed() {
  while (!_profilePictureWaitingRequests.empty()) Deliver(_profilePictureWaitingRequests.begin()->first, {});
}

Engine::Task<> ProfilePictures::ReadCache() {
  // The component can be destroyed while the task waits, so this reference is checked before
  // members are used. Leaving early also leaves the file as it was.
  const Ref<ProfilePictures> self = *this;
  try {
    if (const auto lines = co_await Engine::Files::ReadLinesAsync(ProfilePictureCacheFileName)) {
      std::string kept;
      for (const std::string& line : *lines) {
        if (!self) co_return;
        if (ReadLine(line)) kept += line + '\n';
      }
      // Writing back just the kept lines removes the expired and unreadable ones, which
      // OnDownloaded's appending alone would let pile up.
      co_await Engine::Files::WriteAsync(ProfilePictureCacheFileName, kept);
    }
  } catch (const std::exception& error) {
    Log::Error("The cached profile pictures could not be read: {}", error.what());
  }
  // This is set after a failure too, as the waiting requests would otherwise never go on to Fetch.
  if (self) _isLoadedCachedPictures = true;
}

// Returns whether the line is worth keeping.
bool ProfilePictures::ReadLine(const std::string& line) {
  const std::vector<std::string_view> parts = Engine::Split(line, ',');
  if (parts.size() < 3) return false;
  // An expiry that is not a number counts as 0, so the line is dropped as expired.
  const std::int64_t expiry = Engine::ParseNumber<std::int64_t>(parts[2]).value_or(0);
  const std::int64_t now = TimeManager::GetUtcNowUnixSeconds();
  const std::int64_t latest = now + (KeptHours + SpreadHours) * SecondsPerHour;  // unless the clock was ahead
  if (expiry < now || expiry > latest) return false;
  const std::optional<std::string> bytes = Engine::FromBase64(parts[1]);
  const Engine::Picture picture = bytes ? Engine::Picture::Decode(*bytes, "A cached picture") : Engine::Picture();
  if (picture.IsEmpty()) return false;
  _facebookProfilePictures[std::string(parts[0])] = RoundSpriteOf(picture);
  return true;
}

void ProfilePictures::GetPicture(const std::string& id, const Action<Engine::Sprite>& callback) {
  if (!IsSocialId(id) || MarketingSDK::Authentication().LoggedInPlatform() != AuthPlatform::Facebook)
    return callback({});
  auto& waiting = _profilePictureWaitingRequests[id];
  waiting.push_back(callback);
  // A fetch for this id is already on its way and will answer this callback too.
  if (waiting.size() > 1) return;
  if (_isLoadedCachedPictures) return Fetch(id);
  // Waiting here also keeps a download from appending to the file while ReadCache still rewrites
  // it. Without a wait, a known picture is delivered before GetPicture returns.
  StartRoutine([this, id]() -> Engine::Task<> {
    co_await Engine::Until([this] { return _isLoadedCachedPictures; });
    Fetch(id);
  });
}

void ProfilePictures::Fetch(const std::string& id) {
  if (const auto known = _facebookProfilePictures.find(id); known != _facebookProfilePictures.end())
    return Deliver(id, known->second);
  AuthenticationsManager& social = MarketingSDK::Authentication();
  if (!social.IsLoggedIn()) return Deliver(id, {});  // the log-in has ended meanwhile
  const auto onAnswer = [this, id](const std::string& text) {
    Friend profile;
    std::string error;
    if (text.empty() || !Engine::ReadJson(text, profile, error)) {
      if (!text.empty()) Log::Error("The profile of a friend could not be read: {}", error);
      return Deliver(id, {});
    }
    const PictureData& picture = profile.picture.data;
    // The silhouette is remembered for this id in memory but not in the file, so a new photo can
    // be found after a restart.
    if (picture.isSilhouette) return Deliver(id, _facebookProfilePictures[id] = facebookSilhouette);
    MarketingSDK::Authentication().GetUrlTexture(
        picture.url,
        {this, [this, id](const std::shared_ptr<Engine::Texture>& texture) { OnDownloaded(id, texture); }});
  };
  social.CallCustomApi(id + "?fields=picture{url,is_silhouette}", {this, onAnswer});
}

void ProfilePictures::OnDownloaded(const std::string& id, const std::shared_ptr<Engine::Texture>& texture) {
  // Nothing is remembered for a failed download, so the next GetPicture tries again.
  if (!texture) return Deliver(id, {});
  const Engine::Picture picture = PictureOf(*texture);
  try {
    Engine::Files::Append(ProfilePictureCacheFileName, CacheLineOf(id, picture) + '\n');
  } catch (const std::exception& error) {
    Log::Error("A profile picture could not be cached: {}", error.what());
  }
  Deliver(id, _facebookProfilePictures[id] = RoundSpriteOf(picture));
}

void ProfilePictures::Deliver(const std::string& id, const Engine::Sprite& picture) {
  // The list is taken out before the callbacks run. One that asks for the same id again then
  // starts a new list and does not change the one being walked through.
  const auto waiting = _profilePictureWaitingRequests.extract(id);
  if (waiting)
    for (const Action<Engine::Sprite>& callback : waiting.mapped()) Engine::Guarded([&] { callback(picture); });
}
