/*
 * Tracks sessions by turning pause and resume times into either waiting time or a new session.
 * Construction counts the launch, then the session, and subscribes to pause changes. HandlePause
 * does the later bookkeeping, and SessionLength calls it too, so asking for the length can itself
 * start a session.
 */
#include "analytics/service/SessionHelper.h"

#include <algorithm>

#include "analytics/service/AppUtils.h"
#include "analytics/service/SessionHelperSave.h"
#include "analytics/service/TallymetricLogs.h"
#include "engine/data/Bytes.h"
#include "engine/device/Application.h"
#include "engine/storage/Preferences.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"

static const SaveDefinitionClass<SessionHelperSave> sessionSave(SaveFieldType::Synced);

namespace {

constexpr const char* SESSION_COUNT_CACHE_KEY = "TALLYMETRIC_SESSIONCOUNT";  // of older builds

// The player may have set the clock back.
double SecondsSince(Engine::DateTime time) {
  return std::max(std::chrono::duration<double>(Engine::Time::Utc() - time).count(), 0.0);
}

}  // namespace

SessionHelper::SessionHelper(Engine::Loop& loop) : Service(loop) {
  // Must come first, because CountFirstSession may take the launch count as its starting value.
  AppUtils::IncrementAppLaunchCount();
  if (SessionCount() == 0) SetSessionCount(Engine::Preferences::GetInt(SESSION_COUNT_CACHE_KEY));
  if (SessionCount() != 0)
    IncrementSessionCount();
  else
    CountFirstSession();
  ResetSession();
  loop.Get<Engine::Application>().PauseChanged.Add(this, &SessionHelper::HandlePause);
}

int SessionHelper::SessionCount() const { return SessionHelperSave::SessionCount; }

void SessionHelper::SetSessionCount(int count) {
  SessionHelperSave::SessionCount = count;
  SaveManager::SaveClassAtFrameEnd<SessionHelperSave>();
}

void SessionHelper::CountFirstSession() {
  // The launches stand in for unknown earlier sessions: 12 launches give session 12, and the
  // minimum is 1.
  if (SessionCount() == 0) SetSessionCount(std::max(AppUtils::GetAppLaunchCount(), 1));
}

void SessionHelper::IncrementSessionCount() {
  SetSessionCount(SessionCount() + 1);
  TallymetricLogs::Info(Engine::Format("Session count incremented to: {0}", SessionCount()), __func__);
}

void SessionHelper::ResetSession() {
  _sessionStartTime = Engine::Time::Utc();
  SessionId = Engine::RandomUuid();
  TallymetricLogs::Info("New session id: " + SessionId, __func__);
}

double SessionHelper::SessionLength() {
  // Settles an open pause before measuring. After a long one this starts a new session and raises
  // OnNewSession, and the length is then close to 0.
  HandlePause(false);
  return std::max(SecondsSince(_sessionStartTime) - _waitedAtPauseTime, 0.0);
}

void SessionHelper::HandlePause(bool paused) {
  // A repeated notice must change nothing: a second pause would move the start of the first, and a
  // second resume would count the same pause twice.
  if (paused == _fromPaused) return;
  _fromPaused = paused;
  if (paused) {
    _pauseStartTime = Engine::Time::Utc();
    return;
  }
  const double seconds = SecondsSince(_pauseStartTime);
  // The limit itself still belongs to the session: with 60, a pause of exactly 60 seconds is added
  // to the waiting time and a longer one ends the session.
  if (seconds <= SessionIdRenewalIntervalInSeconds) {
    _waitedAtPauseTime += seconds;
    return;
  }
  // The pauses belong to the old start time; keeping them would shorten the new session's length.
  _waitedAtPauseTime = 0;
  ResetSession();
  IncrementSessionCount();
  // Raised last, so that handlers find the new id and count.
  OnNewSession.Raise();
}
