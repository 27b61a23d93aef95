#pragma once
#include <string>
#include <vector>

#include "engine/text/LocalisedText.h"
#include "foundation/managers/Singleton.h"
#include "sdk/core/services/AuthenticationsPlatformBase.h"
#include "social/network/ProfilePictures.h"

struct ConnectToFacebook;

// Logs the player in to and out of the social network, links the account to the backend, and brings the friends.
class FacebookConnectionManager : public Singleton<FacebookConnectionManager> {
 public:
  Engine::LocalisedText disconnectedWarning, notConnectedToInternetWarning, accountAlreadyConnectedWarning;
  Engine::LocalisedText unknownCodeWarning;
  Engine::LocalisedText otherGameTitle, otherGameQuestion, leftGameQuestion;
  Ref<ProfilePictures> profilePictures;

  // `source` is the screen that the player comes from.
  static void Login(const std::string& source) {
    if (Instance()) Instance()->StartLogin(source);
  }
  static void Logout();
  // Sends the present friends to the backend. Without a log-in it never calls back.
  void UpdateFriendList(const Action<bool>& callback);

  void OnCreated() override;

 private:
  enum class Link { Done, Failed, Declined, BelongsToAnotherPlayer, UnknownCode };

  void StartLogin(const std::string& source);
  void FetchFriendsAndLink(const Action<Link>& onComplete);
  // Or the code of this device would lead no other one here after the backend has lost its data.
  Engine::Task<> LinkAgainWhenNeeded() const;
  // `agreedOwner` is the player whose game the player wants to play here.
  void LinkToBackend(const std::vector<Friend>& friends, const Action<Link>& onComplete,
                     const std::string& agreedOwner = {});
  void AskWhichGame(const ConnectToFacebook& other, const Action<>& playOther, const Action<>& stay) const;
  void AskAboutLeftGame(int level) const;
  // Shows the friends before the backend has told how far they are.
  static void CreateInitialFriendList();

  bool _isManuelLogin = false;  // the player has started the log-in that is running
  BOOST_DESCRIBE_CLASS(FacebookConnectionManager, (Component),
                       (disconnectedWarning, notConnectedToInternetWarning, accountAlreadyConnectedWarning,
                        unknownCodeWarning, otherGameTitle, otherGameQuestion, leftGameQuestion, profilePictures),
                       (), ())
};
