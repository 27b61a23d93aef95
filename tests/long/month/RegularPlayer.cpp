/*
 * Plays the game by looking at the screen again and again and touching what it finds. PlayUntil is
 * the loop: each round lets React act, and React hands an open window to Answer and a running
 * level to PlayTurn. Their choices come from _attempt, which BeginLevel sets and ReturnHome
 * clears, so the settings hold for one visit to a level. Taps on named controls go through
 * TapAnyBelow, which keeps the last name in _answer. OnScreenOpened uses it to tell popups the
 * player asked for from those that came by themselves.
 */
#include "long/month/RegularPlayer.h"

#include "app/debug/autoplay/AutoPlayer.h"
#include "board/play/BoardManager.h"
#include "engine/canvas/Control.h"
#include "engine/device/Ads.h"
#include "engine/device/ProductStore.h"
#include "engine/draw/Screen.h"
#include "engine/input/Seen.h"
#include "engine/objects/Objects.h"
#include "foundation/managers/GameStatus.h"
#include "guidance/tutorials/TutorialManager.h"
#include "meta/rewards/MenuRewardsManager.h"
#include "meta/scenes/MetaSceneManager.h"
#include "player/GlobalSaveData.h"
#include "support/ScreenAudit.h"
#include "ui/framework/UIFrame.h"
#include "ui/framework/UIFrameHelper.h"

namespace {

constexpr double LookingInterval = 0.2, ReadingSeconds = 0.8, QuietSeconds = 1.5;
constexpr double LongestTimeWithoutMove = 180, LongestBlock = 20;
constexpr int FewMoves = 3;

}  // namespace

RegularPlayer::RegularPlayer() {
  ScreenAudit::Install();
  ScreenAudit::ScreenOpened.Add(this, &RegularPlayer::OnScreenOpened);
}

// Gives the player time to read each new window, then counts it if it came unasked in the menu.
// IsAnswer stands last in the condition because it may use up _answer, which must not happen while
// popups are not counted.
void RegularPlayer::OnScreenOpened(UIScreen& screen) {
  if (!dynamic_cast<UIWindow*>(&screen)) return;
  _readingTime = ReadingSeconds;
  if (GameStatus::CurrentGameState == GameState::Menu && _countsPopups && !IsAnswer(screen.ScreenId()))
    _popups.push_back(screen.ScreenId());
}

// Whether the player has asked for this popup. One that opens after another was closed has come by itself.
bool RegularPlayer::IsAnswer(const std::string& popup) {
  static const std::set<std::string> hints = {"LoadingPopup", "TutorialPopup", "ExplanationMiniPopup"};
  if (hints.contains(popup) || _answer == "join") return true;
  // The names must be spelled as in the lists given to TapAny, since _answer holds the name from
  // the list and not the path of the object.
  static const std::map<std::string, std::set<std::string>> buttons = {
      {"BaseRewardEarnPopup", {"claim", "claim/button", "collect"}}, {"JourneyPassEventPopup", {"confirm"}}};
  const auto found = buttons.find(popup);
  // One tap accounts for one popup. After "claim" the first BaseRewardEarnPopup is an answer, and
  // a second one without another tap is counted. A "join" is not used up and covers every popup
  // until another name is stored.
  return found != buttons.end() && found->second.contains(std::exchange(_answer, ""));
}

void RegularPlayer::PlayUntil(const std::function<bool()>& isReached) {
  // lastMove finds a player who gets nowhere, lastChance measures how long the screen has let the
  // player do nothing.
  double lastMove = Time::UnscaledNow(), lastChance = lastMove;
  std::string waitBegan;
  while (!isReached()) {
    const int moves = MovesMade;
    // Outside the menu, or in the first second of the clock, the count starts afresh, so it holds
    // only popups that follow a level or a start.
    if (Time::UnscaledNow() < 1 || GameStatus::CurrentGameState != GameState::Menu) {
      _popups.clear();
      _countsPopups = true;
    }
    const bool hasActed = React();
    if (hasActed || CanDoAnything()) {
      lastChance = Time::UnscaledNow();
      waitBegan.clear();
    } else {
      // The starting point is kept because the screens may have changed by the time the wait turns
      // out to be the longest.
      if (waitBegan.empty()) waitBegan = Format("level {}, from {}", GlobalSaveData::Level(), OpenScreens());
      Worst& worst = IsInLevel() ? LongestWaitInLevel : LongestWait;
      if (const double wait = Time::UnscaledNow() - lastChance; wait > worst.Amount)
        worst = {wait, waitBegan + " to " + OpenScreens()};
    }
    if (MovesMade != moves) lastMove = Time::UnscaledNow();
    if (Time::UnscaledNow() - lastMove > LongestTimeWithoutMove || MovesMade > 500)
      throw std::runtime_error("stuck in " + OpenScreens() + LastActions());
    Run(LookingInterval);
  }
}

void RegularPlayer::ReturnHome() {
  // One popup may follow another after a short gap, so the home page has to stay idle for more
  // than 1.5 seconds. Each busy look starts that time again.
  double lastBusy = Time::UnscaledNow();
  PlayUntil([&] {
    if (TopWindow() || MenuRewardsManager::IsShowingAnyRewards() || !UIFrameHelper::CanUserGiveInput() || !IsHome())
      lastBusy = Time::UnscaledNow();
    return Time::UnscaledNow() - lastBusy > QuietSeconds;
  });
  EXPECT_LE(_popups.size(), 2u) << "in a row at level " << GlobalSaveData::Level() << testing::PrintToString(_popups);
  _popups.clear();
  _countsPopups = false;
  _attempt = {};
  _hasGivenUp = false;
}

void RegularPlayer::BeginLevel(const Attempt& attempt) {
  _attempt = attempt;
  MovesMade = 0;
  if (!WaitAndTap("MenuPanel/play")) throw std::runtime_error("the play button is out of reach" + LastActions());
}

void RegularPlayer::PlayLevel(const Attempt& attempt) {
  BeginLevel(attempt);
  ReturnHome();
}

bool RegularPlayer::CanBuyTask() {
  // Only the first task matters, as it is the one that Answer buys with "task0/buy".
  const std::vector tasks = MetaSceneManager::Instance()->GetAvailableTasks();
  return !tasks.empty() && tasks.front().cost <= GlobalSaveData::PlayerStar();
}

void RegularPlayer::BuyTasks() {
  const MetaSceneManager& scenes = *MetaSceneManager::Instance();
  // The ReturnHome inside Visit lets Answer buy for as long as the stars suffice. A completed
  // scene asks for a further visit while the area still has unfinished ones.
  for (int visits = 0; CanBuyTask() || (scenes.IsSceneCompleted() && !scenes.AreaAllScenesCompleted()); ++visits)
    if (!Visit({"MenuPanel/build"}) || visits == 60) throw std::runtime_error("no task is sold" + LastActions());
}

bool RegularPlayer::Visit(std::initializer_list<std::string_view> controls) {
  // An event's button without room waits behind its column's "more".
  if (Engine::FindActive(*controls.begin()).empty())
    for (const char* more : {"left/more", "right/more"}) TapAny({more});
  // all_of stops at the first control that is out of reach, but ReturnHome runs all the same, so
  // the caller is home either way. The list must not be empty.
  const bool hasTappedAll = std::ranges::all_of(controls, [this](std::string_view name) { return WaitAndTap(name); });
  ReturnHome();
  return hasTappedAll;
}

bool RegularPlayer::WaitAndTap(std::string_view name) {
  const double patience = Time::UnscaledNow() + LongestBlock;
  for (int looks = 0; looks < 5 && Time::UnscaledNow() < patience; Run(LookingInterval)) {
    // Only looks with input allowed count. Five of them, 0.2 seconds apart, make about one second,
    // while a blocked screen may take up the whole 20.
    looks += UIFrameHelper::CanUserGiveInput();
    if (TapAny({name})) {
      Run(ReadingSeconds);
      return true;
    }
  }
  return false;
}

bool RegularPlayer::TapAny(std::initializer_list<std::string_view> names) {
  return TapAnyBelow(Engine::Objects::Current().Root(), names);
}

bool RegularPlayer::TapAnyBelow(const Object& root, std::initializer_list<std::string_view> names) {
  const std::vector<Engine::Control*> controls = root.GetAllInChildren<Engine::Control>();
  // The order of the names decides, not the order in the tree: with "confirm" before "close", a
  // touchable confirm wins wherever it stands.
  for (const std::string_view name : names)
    for (const Engine::Control* control : controls) {
      const Object& object = control->GetObject();
      if (!name.ends_with(object.Name()) || !MatchesControlName(object.Path(), name) || !control->IsInteractable())
        continue;
      if (const std::optional<Vec2> point = Engine::TouchablePoint(object)) {
        Note("tap " + object.Path());
        // Stored before Tap, whose frames may already open the popup that IsAnswer judges. Buttons
        // in BaseRewardEarnPopup leave it alone, so collecting one reward does not make the next
        // popup look asked for.
        if (object.Path().find("/BaseRewardEarnPopup/") == std::string::npos) _answer = name;
        Tap(*point);
        return true;
      }
    }
  return false;
}

// The window in front, unless that is the level itself.
const UIWindow* RegularPlayer::TopWindow() {
  // Popups come before windows, and later children before earlier ones, so the first match is the
  // one in front.
  for (const Object* layer : {UIFrameHelper::UIFrame->popupLayer.Get(), UIFrameHelper::UIFrame->windowLayer.Get()})
    for (int i = layer->ChildCount(); i-- > 0;)
      if (const auto* window = layer->Child(i).Get<UIWindow>();
          window && window->IsVisible() && !window->ScreenId().starts_with("BoardGameplayWindow"))
        return window;
  return nullptr;
}

// The buttons of a level stay in reach while its pieces fall, but they do nothing then.
bool RegularPlayer::CanDoAnything() const {
  if (IsInLevel() && !TopWindow()) return IsPlayersTurn() || IsOpen("TapToSkipPanel");
  return (!TopWindow() && UIFrameHelper::CanUserGiveInput()) || !FindTargets().empty();
}

// Goes from what covers the game down to the page beneath, and the first case that applies
// decides. True restarts the wait that PlayUntil measures.
bool RegularPlayer::React() {
  if (Engine::ProductStore::Current().ProductAwaitingAnswer()) return TapAny({"confirmPurchase"});
  if (Engine::Ads::Current().IsPlaying()) return TapAny({"claimReward"});
  if (const std::string tutorial = OpenTutorial(); !tutorial.empty()) {
    Note("obey " + tutorial);
    Obey();
    return true;
  }
  // Each look takes 0.2 off the reading time. From 0.8 it is about zero after four looks, so the
  // fifth is the first that may answer. Later looks may answer at once until the time is set
  // again.
  if (const UIWindow* window = TopWindow()) return (_readingTime -= LookingInterval) < 0 && Answer(*window);
  if (IsInLevel()) return PlayTurn();
  if (IsHome()) return false;
  if (TapAny({"collect"})) {  // covers the page like a popup
    _popups.push_back("ProgressiveEventRewardView");
    return true;
  }
  return TapAny({"MenuPanel/skip", "tab2"});
}

bool RegularPlayer::Answer(const UIWindow& window) {
  const std::string& id = window.ScreenId();
  const Object& root = window.GetObject();
  if (!window.IsFullyOpen()) return false;
  if (id.starts_with("LevelStartPopup")) return AnswerStartPopup(root);
  if (id == "OutOfMovePanel") return AnswerOutOfMoves(root);
  if (id == "GameFailPanel" || id == "GameQuitPopup") return TapAnyBelow(root, {"close"});
  if (id == "BoardOptionsPopup") return TapAnyBelow(root, {"quit"});
  if (id == "NoMoreLivesPopup") {
    // Without a refill the start popup has to be closed too, or the player would press play again
    // and come back here.
    _hasGivenUp = !_attempt.RefillsLives;
    return TapAnyBelow(root, {_hasGivenUp ? "close" : "refill"});
  }
  if (id == "PurchasePopup") return TapAnyBelow(root, {"buy"});
  if (id == "StorePopup") return TapAnyBelow(root, {"coin_offer_2/buy", "coin_offer_1/buy", "bundle_offer_1/buy"});
  if (id == "MetaSceneTaskPopup") return TapAnyBelow(root, {CanBuyTask() ? "task0/buy" : "close"});
  if (id == "RateUs_PopUp") TapAnyBelow(root, {"star5"});
  if (TapAnyBelow(root, {"tutorial", "join", "claim", "claim/button", "collect", "newLeague", "continue", "confirm",
                         "ok", "close", "chest"}))  // most chests only explain themselves
    return true;

  // Dialogues, rewards and tooltips go on at a tap anywhere.
  if (FindTargets(root).empty() && id != "RewardMiniPopup") return false;
  Note("tap anywhere");
  Tap(Engine::Screen::Current().Size() * Vec2(0.5f, 0.12f));
  _readingTime = ReadingSeconds;
  return true;
}

// A booster that has run out opens the popup that sells it.
bool RegularPlayer::AnswerStartPopup(const Object& popup) {
  if (_hasGivenUp) return TapAnyBelow(popup, {"close"});
  // The exchange lets boosters be chosen once per attempt. Play is left to a later look, so that a
  // popup opened by a booster is answered first.
  if (std::exchange(_attempt.UsesBoosters, false)) {
    for (const char* booster : {"rocket", "blaster", "bomb"})
      if (TapAnyBelow(popup, {booster})) Run(LookingInterval);
    return true;
  }
  MovesMade = 0;
  return TapAnyBelow(popup, {"confirm", "play"});
}

bool RegularPlayer::AnswerOutOfMoves(const Object& panel) {
  // BuysRescue stays set until the banner can be tapped, and the next look tries again. With a
  // rescue and one continue, the first panel buys the rescue, the second continues and the third
  // is closed.
  if (_attempt.BuysRescue) {  // the banners take turns
    _attempt.BuysRescue = !TapAny({"buyRescue"});
    return !_attempt.BuysRescue;
  }
  if (_attempt.Continues == 0) return TapAnyBelow(panel, {"close"});
  if (!TapAnyBelow(panel, {"continue"})) return false;
  --_attempt.Continues;
  return true;
}

bool RegularPlayer::PlayTurn() {
  AutoPlayer player(*World);
  player.StepFrame = [this] { Step(); };
  player.Strategy = Strategies::ForTheMissions(_attempt.Sight);
  // A super power chosen at an earlier look is waiting for its tile, and the end of the longest
  // link serves as one.
  if (BoardManager::Instance()->BoardState == BoardState::SuperPowerSelected && !TutorialManager::IsRunning()) {
    const Strategies::Move link = Strategies::FindLongestLink();
    if (!link.empty()) player.Tap(link.back());
    return true;
  }
  // Two of three celebrations are skipped.
  if (IsOpen("TapToSkipPanel") && GlobalSaveData::Level() % 3 != 0) {
    Tap(Engine::Screen::Current().Size() / 2);
    return true;
  }
  if (!IsPlayersTurn() || TutorialManager::IsRunning()) return false;
  if (_attempt.WinsAtOnce) {
    Do("debug win");
    return true;
  }
  // The default of -1 never equals the count, so that player does not quit.
  if (MovesMade == _attempt.QuitsAfterMoves) return TapAny({"settings", "connectSettings"});
  if (_attempt.SuperPowers > 0 && MovesLeft() <= FewMoves) {
    // The kinds take turns across levels, as _superPowersUsed is not reset: the fourth use is the
    // tile again. A button out of reach also costs one of the attempt's super powers, and an
    // ordinary move follows.
    --_attempt.SuperPowers;
    constexpr const char* buttons[] = {"SuperPowerPanel/tile", "SuperPowerPanel/row", "SuperPowerPanel/column"};
    if (TapAny({buttons[_superPowersUsed++ % 3]})) return true;
  }
  player.Move();
  MovesMade += player.Moves;
  return player.Moves > 0;
}
