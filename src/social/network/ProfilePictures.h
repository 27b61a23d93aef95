#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/Sprite.h"
#include "engine/objects/Component.h"
#include "foundation/Names.h"

// The profile pictures of the social network. They are kept in a file for about a week, one line for each:
//
//   ID,JPEG in Base64,expiry in Unix seconds
class ProfilePictures : public Component {
 public:
  static constexpr const char* ProfilePictureCacheFileName = "FacebookProfilePictures.txt";

  Engine::Sprite facebookSilhouette;  // for a profile without a photo

  // Every call is answered, with an empty sprite when there is no picture.
  void GetPicture(const std::string& id, const Action<Engine::Sprite>& callback);

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  Engine::Task<> ReadCache();
  bool ReadLine(const std::string& line);
  void Fetch(const std::string& id);
  void OnDownloaded(const std::string& id, const std::shared_ptr<Engine::Texture>& texture);
  void Deliver(const std::string& id, const Engine::Sprite& picture);

  std::map<std::string, Engine::Sprite> _facebookProfilePictures;
  std::map<std::string, std::vector<Action<Engine::Sprite>>> _profilePictureWaitingRequests;
  bool _isLoadedCachedPictures = false;
  BOOST_DESCRIBE_CLASS(ProfilePictures, (Component), (facebookSilhouette), (), ())
};
