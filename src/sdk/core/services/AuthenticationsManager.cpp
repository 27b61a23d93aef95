#include "sdk/core/services/AuthenticationsManager.h"

#include "engine/data/EnumWords.h"
#include "engine/data/Preferences.h"
#include "sdk/core/util/SDKLog.h"

std::string AuthenticationsManager::GetUserId(AuthPlatform platform) const {
  const char* name = boost::describe::enum_to_string(platform, "");
  return Engine::Preferences::GetText(std::string(name) + "UserId");
}

void AuthenticationsManager::Login(AuthPlatform, const Engine::Action<bool>& callback, const std::string& source) {
  SDKLog::Debug("Dummy Login triggered");
  OnLoginFailed.Raise(source);
  callback(false);
}

void AuthenticationsManager::GetFriends(const Engine::Action<std::vector<Friend>>&) {
  SDKLog::Info("You have to Login to get Friends.");
}

void AuthenticationsManager::CallCustomApi(const std::string&, const Engine::Action<std::string>&) {
  SDKLog::Info("You have to Login to make api call.");
}
