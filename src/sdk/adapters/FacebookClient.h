/*
 * Declares what the adapters ask of the social network. The methods are virtual, so a derived
 * client can replace each of them. Requests report their end through an action, while the state is
 * read with IsStarted and CurrentAccessToken.
 */
#pragma once
#include <vector>

#include "sdk/adapters/ServiceClient.h"
#include "sdk/core/analytics/AnalyticsPlatformBase.h"

// The social network.
class FacebookClient : public ServiceClient<FacebookClient> {
 public:
  struct AccessToken {
    std::string Text, UserId;
  };

  virtual void Start(const std::string& appId, const std::string& clientToken, const Engine::Action<>& onComplete);
  virtual bool IsStarted() const { return _isStarted; }
  virtual void ActivateApp();
  virtual void SetAutomaticEvents(bool isOn);
  virtual void SetAdvertiserIdCollection(bool isOn);
  virtual void SetAdvertiserTracking(bool isOn);
  virtual void LogEvent(const std::string& name, std::optional<float> valueToSum,
                        const AnalyticsPlatformBase::Params& parameters);

  // The callback tells only that the attempt is over; the caller reads the result from IsLoggedIn.
  virtual void LogIn(const std::vector<std::string>& readPermissions, const Engine::Action<>& onComplete);
  virtual void LogOut();
  // Follows from the token, so a derived client that overrides CurrentAccessToken gets a matching
  // answer here.
  virtual bool IsLoggedIn() const { return CurrentAccessToken().has_value(); }
  virtual std::optional<AccessToken> CurrentAccessToken() const { return {}; }
  virtual void RefreshAccessToken(const Engine::Action<std::string>& onComplete);  // the error, or an empty text
  // Answers with JSON, or with an empty text when the query has failed.
  virtual void Get(const std::string& query, const Engine::Action<std::string>& onComplete);

 private:
  bool _isStarted = false;
};
