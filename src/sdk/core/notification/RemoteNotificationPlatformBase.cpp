/*
 * Keeps the state that push adapters share: whether they are enabled and authorized, and the
 * latest token. Flags change before the hooks run, so a hook that queries the adapter sees the new
 * state.
 */
#include "sdk/core/notification/RemoteNotificationPlatformBase.h"

#include "sdk/core/notification/NotificationManagerSave.h"
#include "sdk/core/save/SaveManager.h"

RemoteNotificationPlatformBase::RemoteNotificationPlatformBase() : _isEnabled(NotificationManagerSave::IsEnabled) {}

void RemoteNotificationPlatformBase::OnIsEnabledChanged(bool enabled) {
  _isEnabled = enabled;
  enabled ? Authorized() : Unauthorized();
}

void RemoteNotificationPlatformBase::Authorized() {
  _isAuthorized = true;
  OnAuthorized();
}

void RemoteNotificationPlatformBase::Unauthorized() {
  _isAuthorized = false;
  OnUnauthorized();
}

void RemoteNotificationPlatformBase::TokenReceived(const std::string& token) {
  _token = token;
  // A save is requested only for a changed token, but the event below is raised for a repeated one
  // too.
  if (std::exchange(NotificationManagerSave::LastRegistrationToken, token) != token)
    SaveManager::SaveClassAtFrameEnd<NotificationManagerSave>();
  OnTokenReceived.Raise(token);
}
