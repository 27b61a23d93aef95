#pragma once
#include "board/level/LevelManager.h"
#include "engine/base/Text.h"
#include "engine/text/LocalisedText.h"
#include "events/framework/OnlineBaseEventManager.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/OnlineEventSignals.h"
#include "foundation/signals/ScreenSignals.h"
#include "foundation/signals/TeamSignals.h"
#include "meta/rewards/DoubleRewardsManager.h"
#include "meta/rewards/floating/FloatingRewardSource.h"
#include "sdk/core/save/SaveManager.h"

// Base of the events in which team mates collect points together: the state, the points of a level and what happens
// when the player leaves the team. `Event` names the records, signals and settings of one event; MapBattle has them
// all.
template <class T, class Event>
class ATeamEventManager : public OnlineBaseEventManager<T> {
 public:
  using State = typename Event::State;

  Engine::LocalisedText eventTitle;  // of the reward popup
  // What the player is told when points came too late, and when he leaves a team that owes him something.
  Engine::LocalisedText lateScoreString, scoreStaysString, rewardsWaitString;

  State EventState() const { return _eventState; }
  bool HasRewardFromPreviousEvent() const { return _eventState == State::HasRewardFromPrevious; }
  bool HasRewardFromCurrentEvent() const { return _eventState == State::HasRewardFromCurrent; }
  bool HasReward() const { return HasRewardFromPreviousEvent() || HasRewardFromCurrentEvent(); }
  bool GainedProgressLastLevel() const { return _gainedProgressLastLevel; }
  virtual int IndividualProgress() const = 0;  // the player's points in the event that is shown
  virtual bool CanShowAutoPopup() const = 0;

  static void CheckUnlock() {
    if (Event::IsActive() && !Event::SaveData::_unlocked && GlobalSaveData::Level() >= Event::UnlockLevel()) Unlock();
  }

  int UnlockLevel() const override { return Event::UnlockLevel(); }
  float GetEventPriority() override { return this->GetBaseEventPriority() * (HasReward() ? 0.5f : 1.0f); }
  bool WillMakeActionAfterMenuRewards() override {
    return EventSystemController::EventSystemState() != EventSystemState::LevelEndLose && CanShowAutoPopup();
  }

  void OnCreated() override {
    OnlineBaseEventManager<T>::OnCreated();
    if (!this->IsInstance()) return;
    Signals::Get<TeamLeftOrKicked>().AddListener(this, &ATeamEventManager::OnTeamLeftOrKicked);
    Signals::Get<MyPlayerTeamDataFilled>().AddListener(this, [this] {
      ++_changes;  // the player may have joined the team since the last request
      this->FetchDataFromBackend();
    });
  }

  void SetEventState(State state) {
    _eventState = state;
    Signals::Get<typename Event::StateUpdated>().Dispatch(state);
    this->DataUpdated();
  }

 protected:
  static constexpr std::chrono::seconds FetchDataInterval{60};

  virtual bool CanEarnPoints() const = 0;  // with the next level
  virtual void ForgetEvent() = 0;          // whatever depends on the team

  void OnLoadingCompleted() override {
    CheckUnlock();
    this->FetchDataFromBackend();
  }

  // The win that unlocks the event brings no points.
  void OnLevelFinished(bool isSuccess) override {
    _gainedProgressLastLevel = false;
    const int level = GlobalSaveData::Level() + Event::LevelsAheadAfterWin;
    if (!isSuccess || !Event::IsActive() || level < Event::UnlockLevel()) return;
    if (!Event::SaveData::_unlocked) {
      Unlock();
      return this->FetchDataFromBackend();
    }
    const int points =
        DoubleRewardsManager::Doubled(Event::PointsByDifficulty().Of(LevelManager::LastWonLevelDifficulty()));
    _gainedProgressLastLevel = points > 0 && CanEarnPoints();
    if (_gainedProgressLastLevel) EarnPoints(points);
  }

  void EarnPoints(int points) {  // kept until the backend has counted them
    this->RequestSendScoreToBackend(this->EventType(), points, {this, [this](bool) { this->FetchDataFromBackend(); }});
  }

  // Settles what was sent. An answer also shows the event before, for which the last push may have been. Unsent points
  // of an event that is over are dropped, and the player is told.
  struct FetchedScore {
    std::string EventId;
    int Score = 0;
  };
  void SettleScores(const FetchedScore& current, const FetchedScore& previous, bool isJoined) {
    std::string& last = Event::ScoreEventId();
    const bool isAnother = !last.empty() && last != current.EventId;
    if (isAnother && last == previous.EventId) this->SettleScore(previous.Score);
    const int late = isAnother ? this->ResetScore(this->EventType()) : 0;
    TellLateScore(late + this->OnJoinStateReceived(this->EventType(), isJoined, current.Score));
    if (std::exchange(last, current.EventId) != current.EventId)
      SaveManager::SaveClassAtFrameEnd<typename Event::SaveData>();
  }

  void TellLateScore(int count) {
    const auto tell = [](std::string text) -> Engine::Task<> {
      while (GameStatus::CurrentGameState != GameState::Menu) co_await Engine::NextFrame();
      ShowInfoDialog(text);
    };
    if (count > 0)
      this->StartRoutine(tell(Engine::Replace(lateScoreString.Text(), "{[Count]}", Engine::ToText(count))));
  }

  void StartCountDown(int seconds) {
    _eventTimer.Stop();
    if (seconds > 0) _eventTimer = this->StartRoutine(CountDown(seconds));
  }

  int _changes = 0;  // made since the start; an answer from before the last one is out of date

 private:
  static void Unlock() {
    Event::SaveData::_unlocked = true;
    SaveManager::SaveClassAtFrameEnd<typename Event::SaveData>();
    if (const Ref<T>& manager = Singleton<T>::Instance()) manager->SetEventState(State::Unavailable);
  }

  void OnTeamLeftOrKicked() {
    if (HasReward())
      ShowInfoDialog(rewardsWaitString.Text());
    else if (_eventState == State::Started && IndividualProgress() > 0)
      ShowInfoDialog(scoreStaysString.Text());
    ++_changes;
    ForgetEvent();
    SetEventState(State::Unavailable);
    this->FetchDataFromBackend();
  }

  Engine::Task<> CountDown(int seconds) {
    for (; seconds > 0; co_await Engine::Seconds(1)) {
      --seconds;
      if (_eventState == State::Started)
        Engine::Guarded([seconds] { Signals::Get<typename Event::Timer>().Dispatch(seconds); });
    }
    this->FetchDataFromBackend();
  }

  State _eventState = State::Unavailable;
  bool _gainedProgressLastLevel = false;
  Engine::Routine _eventTimer;

  BOOST_DESCRIBE_CLASS(ATeamEventManager, (Component),
                       (eventTitle, lateScoreString, scoreStaysString, rewardsWaitString), (), ())
};
