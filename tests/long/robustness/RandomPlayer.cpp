/*
 * Plays the game with weighted random actions, from taps and drags to restarts, a full disk and a
 * failing network. ActOnce picks one action, performs it and lets some time pass; some actions
 * call ActOnce again, and flags keep these from nesting without end. The choices made here come
 * from one seeded source, and Seed also resets the game's own sources, so that a failure can be
 * repeated. Actions are noted before they are carried out, so the failure message includes the one
 * that broke the game.
 */
#include "long/robustness/RandomPlayer.h"

#include <cstdio>

#include "board/level/LevelManager.h"
#include "engine/data/Bytes.h"
#include "engine/device/Application.h"
#include "engine/device/Keyboard.h"
#include "engine/draw/Screen.h"
#include "engine/frame/SteppedClock.h"
#include "engine/input/Touches.h"
#include "guidance/tutorials/TutorialManager.h"
#include "player/GlobalSaveData.h"
#include "sdk/backend/BackendServers.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/save/SaveManager.h"
#include "support/FullDisk.h"

testing::internal::ParamGenerator<int> RandomPlayer::Seeds(int count) {
  int first = 1, last = count;
  // "3-9" gives the seeds 3 to 9. A lone "7" fills only the first number, so the last is set to it
  // as well. Without a readable number the seeds are 1 to count.
  if (const char* range = std::getenv("KNOTWELL_SEEDS"); range && std::sscanf(range, "%d-%d", &first, &last) == 1)
    last = first;
  return testing::Range(first, last + 1);
}

void RandomPlayer::Seed(std::uint64_t seed) {
  // The three sources never share a seed, also across runs: seed 2 gives 6, 7 and 8, seed 3 gives
  // 9, 10 and 11.
  _random.Seed(seed * 3);
  Engine::Random().Seed(seed * 3 + 1);
  Engine::VisualRandom().Seed(seed * 3 + 2);
  Engine::SeedUuids(seed);
  // Both lists influence later choices, so leftovers from an earlier run would make the same seed
  // play differently.
  _tapCounts.clear();
  _earlierPoints.clear();
}

void RandomPlayer::ActOnce() {
  struct Choice {
    void (RandomPlayer::*Action)();
    int Weight;
  };
  // A weight of 0 rules an action out for now. That is how a held finger or a full disk keeps its
  // own action from starting again inside itself, and how a restart is avoided while saving may
  // fail.
  const Choice choices[] = {
      {&RandomPlayer::TapControl, 160},
      {&RandomPlayer::TapControlRepeatedly, 30},
      {&RandomPlayer::TapTwoControls, 30},
      {&RandomPlayer::HoldControlDuringAnotherAction, _isHolding ? 0 : 15},
      {&RandomPlayer::TapEarlierPoint, 20},
      {&RandomPlayer::TapAnywhere, 25},
      {&RandomPlayer::Drag, 20},
      {&RandomPlayer::TurnWheel, 3},
      {&RandomPlayer::PressBackKey, 20},
      {&RandomPlayer::Type, Engine::Keyboard::Current().IsOpen() ? 400 : 0},
      {&RandomPlayer::PlayMoves, IsPlayersTurn() ? 500
                                 : IsInLevel()   ? 30
                                                 : 0},
      {&RandomPlayer::ShortenLevel, IsPlayersTurn() && !TutorialManager::IsRunning() && !_isHolding ? 80 : 0},
      {&RandomPlayer::Idle, 8},
      {&RandomPlayer::Stutter, 5},
      {&RandomPlayer::Resize, 4},
      {&RandomPlayer::LoseFocusBriefly, 4},
      {&RandomPlayer::GoAway, 5},
      {&RandomPlayer::Restart, _isDiskFull ? 0 : 2},
      {&RandomPlayer::SetClock, 1},
      {&RandomPlayer::FillDisk, _isDiskFull || _isHolding ? 0 : 1},
      {&RandomPlayer::ChangeWeather, IsOnline && !IsWeatherSteady && !_isDiskFull ? 6 : 0},
      {&RandomPlayer::LetOtherPlayerAct, IsOnline ? 12 : 0},
      {&RandomPlayer::UseOtherDevice, HasOtherDevice ? 4 : 0}};
  int total = 0;
  for (const Choice& choice : choices) total += choice.Weight;
  const Choice* choice = choices;
  // Walks along the weights: with 160 and 30 at the front, 170 passes the first entry, leaves 10
  // and stops at the second. An entry of weight 0 is always passed over, as left is never below 0.
  for (int left = Pick(total); left >= choice->Weight; ++choice) left -= choice->Weight;
  (this->*choice->Action)();

  // Most waits are shorter than a transition.
  Run(Pick(3) ? _random.Range(0.0f, 0.3f) : _random.Range(0.3f, 1.2f));
  // An action such as the back key may have ended the game. While the disk is full the restart
  // waits: FillDisk stops its loop, and the outer ActOnce gets here once there is room again.
  if (Engine::Application::Current().HasQuit() && !_isDiskFull) Restart();
}

// Of two random controls it takes the one that it has tapped less, so that rare controls get their turn.
RandomPlayer::Target RandomPlayer::ChooseTarget() {
  const std::vector<Target> targets = FindTargets();
  // Taps without a control are neither counted nor remembered as earlier points.
  if (targets.empty()) return {"(no control)", RandomPoint()};
  const int count = static_cast<int>(targets.size());
  const Target *chosen = &targets[Pick(count)], *other = &targets[Pick(count)];
  // The comparison applies only about half the time, so frequent controls are still tapped often.
  // A path not seen before counts as 0.
  if (Pick(2) && _tapCounts[other->Path] < _tapCounts[chosen->Path]) chosen = other;
  for (const Target& target : targets)  // otherwise few levels would be played
    if ((target.Path.ends_with("/play") || target.Path.ends_with("/confirm")) && Pick(4) == 0) chosen = &target;
  // Mostly taps beside the popup that quits the game, so that sessions are not cut short all the
  // time.
  if (chosen->Path.find("GameQuitPopup") != std::string::npos && Pick(4)) return {"(beside the popup)", {5, 5}};
  ++_tapCounts[chosen->Path];
  _earlierPoints.push_back(chosen->Point);
  return *chosen;
}

Vec2 RandomPlayer::RandomPoint() {
  const Vec2 size = Engine::Screen::Current().Size();
  return {_random.Range(0.0f, size.x), _random.Range(0.0f, size.y)};
}

double RandomPlayer::RandomAbsence() {
  // The upper limit is drawn first, then the time below it. Absences under a minute are thus
  // common, while some last up to 40 days.
  constexpr float longest[] = {60, 60, 3600, 3600, 86'400, 3 * 86'400, 40 * 86'400};
  return std::round(_random.Range(1.0f, longest[Pick(std::size(longest))]));
}

void RandomPlayer::TapControl() {
  const Target target = ChooseTarget();
  Note("tap " + target.Path);
  Tap(target.Point);
}

void RandomPlayer::TapControlRepeatedly() {
  const Target target = ChooseTarget();
  for (int taps = 2 + Pick(3); taps > 0; --taps) {
    Note("tap repeatedly " + target.Path);
    Tap(target.Point);
    // The product is 0 at least half the time, which adds no frames between the taps; otherwise up
    // to 14 pass.
    Step(Pick(2) * Pick(15));
  }
}

// With two fingers in the same frame, or with one in quick succession.
void RandomPlayer::TapTwoControls() {
  const Target first = ChooseTarget(), second = ChooseTarget();
  const int finger = Pick(2);
  Note(Format("tap {} and with finger {} {}", first.Path, finger, second.Path));
  Engine::Touches& touches = Engine::Touches::Current();
  // All four events are queued before the next Step, so the game meets them in a single frame.
  touches.Press(first.Point);
  touches.Release(first.Point);
  touches.Press(second.Point, finger);
  touches.Release(second.Point, finger);
  Step(4);
}

void RandomPlayer::HoldControlDuringAnotherAction() {
  // TapTwoControls uses the fingers 0 and 1, so the held one needs a number of its own.
  constexpr int finger = 2;
  const Target target = Pick(3) ? ChooseTarget() : Target{"(anywhere)", RandomPoint()};
  Note("hold " + target.Path);
  Engine::Touches::Current().Press(target.Point, finger);
  Step();
  // During the nested ActOnce this rules out a second hold, shortening the level and filling the
  // disk.
  _isHolding = true;
  ActOnce();
  _isHolding = false;
  Note("release");
  Engine::Touches::Current().Release(target.Point, finger);
  Step();
}

// This reaches controls that are just appearing or leaving.
void RandomPlayer::TapEarlierPoint() {
  if (_earlierPoints.empty()) return;
  Note("tap an earlier point");
  const int count = static_cast<int>(_earlierPoints.size());
  // One of the last six points: with ten remembered, the index lies between 9 and 4.
  Tap(_earlierPoints[count - 1 - Pick(std::min(count, 6))]);
}

void RandomPlayer::TapAnywhere() {
  const Vec2 point = RandomPoint();
  Note(Format("tap at {} {}", std::round(point.x), std::round(point.y)));
  Tap(point);
}

void RandomPlayer::Drag() {
  Note("drag");
  Engine::Touches& touches = Engine::Touches::Current();
  Vec2 point = Pick(3) ? RandomPoint() : ChooseTarget().Point;
  touches.Press(point);
  for (int strokes = 1 + Pick(3); strokes > 0; --strokes) {
    // An eighth of the way to a new random point. Since a stroke lasts 1 to 10 frames, it may stop
    // short of that point or go a quarter beyond it.
    const Vec2 step = (RandomPoint() - point) / 8;
    for (int frames = 1 + Pick(10); frames > 0; --frames) {
      Step();
      touches.Move(point += step);
    }
  }
  touches.Release(point);
  Step(2);
}

void RandomPlayer::TurnWheel() {
  Note("turn the wheel");
  Engine::Touches::Current().Turn(RandomPoint(), {0, _random.Range(-20.0f, 20.0f)});
  Step();
}

void RandomPlayer::PressBackKey() {
  for (int presses = Pick(4) ? 1 : 3; presses > 0; --presses) {
    Note("back");
    PressBack();
  }
}

void RandomPlayer::Type() {
  // Markup, placeholders, quotes, characters outside ASCII and a very wide name, each of which
  // could upset a label or a saved text.
  constexpr const char* texts[] = {
      "Robin", " ", "<b>{0}</b>", "\"'\\%s", "ñ漢字🙂", "WWWWWWWWWWWWWWWWWWWWWWWWWWWWWWWW"};
  const char* text = texts[Pick(std::size(texts))];
  Note(Format("type {}", text));
  Engine::Keyboard::Current().Type(text);
  Step();
  // The game may have closed the keyboard during the step, so it is asked again. Sometimes the
  // keyboard stays open for the next action to meet.
  if (Pick(4) && Engine::Keyboard::Current().IsOpen()) Engine::Keyboard::Current().Finish();
}

void RandomPlayer::PlayMoves() {
  for (int moves = 1 + Pick(3); moves > 0; --moves) {
    Note("move");
    if (!MakeMove()) return;
    if (moves > 1) Run(_random.Range(0.0f, 2.0f));
  }
}

// Most of the screens lie around the end of a level, which random play would seldom reach.
void RandomPlayer::ShortenLevel() {
  const char* line = Pick(2) ? "debug win" : "debug moves 1";
  Note(line);
  Do(line);
}

void RandomPlayer::Idle() {
  Note("idle");
  Run(_random.Range(2.0f, 12.0f));
}

void RandomPlayer::Stutter() {
  Note("long frames");
  // Stores the long frame time and keeps the old one, which must come back or the whole remaining
  // run would stutter.
  const float usual = std::exchange(FrameSeconds, _random.Range(0.1f, 0.33f));
  Step(1 + Pick(4));
  FrameSeconds = usual;
}

void RandomPlayer::Resize() {
  constexpr Vec2Int windows[] = {{1080, 1920}, {1080, 2338}, {540, 1260}, {1920, 1080}, {768, 1024}, {300, 700}};
  const Vec2Int window = windows[Pick(std::size(windows))];
  Note(Format("resize to {} x {}", window.x, window.y));
  Engine::Screen::Current().SetWindow(window);
}

// On a desktop the frames go on while another window has the focus.
void RandomPlayer::LoseFocusBriefly() {
  Note("lose the focus");
  Engine::Application::Current().ChangeFocus(false);
  Run(_random.Range(0.0f, 3.0f));
  Engine::Application::Current().ChangeFocus(true);
  Step();
}

void RandomPlayer::GoAway() {
  // An absence may be drawn up to 40 days long, but here it is capped at 30.
  const std::string line = Format("away {}", std::min(static_cast<int>(RandomAbsence()), 30 * 86'400));
  Note(line);
  Do(line);
}

void RandomPlayer::Restart() {
  // About two of three restarts are kills. Close does not save, so a killed game loses what it had
  // not written, whereas Quit gives it a frame to react.
  const bool isKilled = Pick(3);
  const double absence = RandomAbsence();
  Note(Format("{} for {} s", isKilled ? "kill" : "quit", absence));
  if (!isKilled) {
    Engine::Application::Current().Quit();
    Step();
  }
  Close();
  // The clock moves while the game is closed, so the absence shows only at the next launch.
  Engine::SkipSteppedClock(absence);
  ++Launches;
  EXPECT_TRUE(Launch());
}

void RandomPlayer::SetClock() {
  const double change = Pick(2) ? RandomAbsence() : -RandomAbsence();
  Note(Format("set the clock by {} s", change));
  // The change may also go backwards. The local offset is passed on so that only the time changes,
  // not the time zone.
  Time::UseSteppedClock(Time::Utc() + std::chrono::seconds(std::lround(change)), Time::LocalOffset());
}

// The game is not closed meanwhile, so nothing may be lost.
void RandomPlayer::FillDisk() {
  Note("the disk is full");
  _isDiskFull = true;
  {
    // The block ends the shortage before SaveAll below, which needs the room.
    const FullDisk disk(10'000);
    for (int actions = 1 + Pick(20); actions > 0 && !Engine::Application::Current().HasQuit(); --actions) ActOnce();
  }
  _isDiskFull = false;
  Note("the disk has room again");
  SaveManager::SaveAll();  // also what has failed; the game itself tries again after five seconds of real time
  EXPECT_TRUE(SaveManager::IsSafe());
  // Failed writes were to be expected, so their reports must not count against the test.
  TakeErrors();
}

// Drops the reports listed here, with which the game answers bad data, and returns the rest. A
// report is recognised by a part of its line, so rewording one in the game means changing it here
// too.
std::vector<std::string> RandomPlayer::TakeOwnErrors() {
  std::vector<std::string> errors = TakeErrors();
  std::erase_if(errors, [](const std::string& line) {
    return std::ranges::any_of(
        std::array{"Invalid parsing", "The backend's value for", "GetLeaderboardWeeklyReward failed",
                   "The endless league's answer", "Problem occurred during Reward Claim", "Unhandled Message",
                   "DateTime Violation", "Cannot back up", "A team message is unreadable"},
        [&](const char* report) { return line.find(report) != line.npos; });
  });
  return errors;
}

void RandomPlayer::Connect() {
  // The old connection goes before the new one is made, and an offline run is left with none.
  _connection.reset();
  if (!IsOnline) return;
  _connection.emplace(*World, Weather);
  BackendServers::Chosen->front().keepsSaves = HasOtherDevice;
}

void RandomPlayer::ChangeWeather() {
  static constexpr const char* faults[] = {"503", "1045", "late 3", "late 9", "twice", "cut", "lost"};
  // The fault callback runs long after this method has returned, so it owns its source. The seed
  // comes from Pick, which keeps the faults repeatable.
  const auto random = std::make_shared<Engine::RandomSource>(Pick(1 << 20));
  // The values 3 and 4 both lead to a good connection, so it is twice as likely as each of the
  // others.
  switch (Pick(5)) {
    case 0:
      Note("no network");
      Weather->IsOffline = true;
      Do("debug server drop");
      return;
    case 1:
      Note("a bad connection");
      Weather->IsOffline = false;
      Weather->Fault = [random](const std::string&) {
        // About four in ten requests get one of the faults; an empty text means none.
        return random->Chance(0.4f) ? faults[random->Range(0, static_cast<int>(std::size(faults)))] : "";
      };
      return;
    case 2: Note("the server restarts"); return Connect();
    default: Note("a good connection"); Weather->Calm();
  }
}

void RandomPlayer::LetOtherPlayerAct() { _otherPlayer.Act(Pick(OtherPlayer::ActionCount)); }

// The player's own, which has won a level and changed the name.
void RandomPlayer::UseOtherDevice() {
  Note("use the other device");
  // The number grows with each use, so every name sent differs from the one before.
  const int number = ++_changesByOtherDevice;
  const auto send = [](const char* query, const std::string& variable, const std::string& value) {
    MarketingSDK::BackendServiceManager().SendQuery(query, {{variable, value}}, 8, {});
  };
  // Reports a win one level beyond the one that this device has reached.
  send("mutation($events: AWSJSON!) { syncEvents(events: $events) }", "events",
       Format(R"([{"device": "other", "number": {}, "key": "levelv2", "value": {}, "count": 1}])", number,
              GlobalSaveData::Level() + 1));
  // The name is a JSON text inside a JSON text, hence the second pair of quotes.
  send("mutation($records: AWSJSON!) { putSave(records: $records) }", "records",
       Format(R"({"GlobalSaveData": {"_username": "\"Robin {}\""}})", number));
}
