/*
 * Provides the names under which swiping can be blocked, the component that lists the active ones,
 * and a holder that gives its name back when destroyed. Holder and component meet only through
 * MainMenuChangeScrollableStateRequest, so a holder needs no reference to the component.
 */
#pragma once
#include <string>
#include <vector>

#include "engine/base/Describe.h"
#include "engine/objects/Object.h"
#include "foundation/Names.h"

// The requester names that features use to stop the player from swiping the main menu.
struct MainMenuScrollBlockReasons {
  using Name = const char*;
  // Not a plain reason: a request to allow scrolling under this name empties the whole list. The
  // pager sends one when the game enters the menu. A reason released after that is no longer
  // found, and a warning is logged.
  static constexpr Name RemoveAllReasons = "RemoveAllReasons";
  static constexpr Name RequestMetaSceneTaskComplete = "RequestMetaSceneTaskComplete";
  static constexpr Name MetaSceneManagerFinishedShowingRewards = "MetaSceneManagerFinishedShowingRewards";
  // The text differs from the constant's name here, and the text is what gets compared and logged.
  static constexpr Name ProgressiveEventEarnControllerShow = "ProgressiveEventEarnCollectClicked";
  static constexpr Name CheckForAsyncRewards = "CheckForAsyncRewards";
  static constexpr Name PrepareAllAsyncItems = "PrepareAllAsyncItems";
  static constexpr Name StorePurchaseRequested = "StorePurchaseRequested";
  static constexpr Name EndlessLeagueUnlockedShowFirstEnter = "EndlessLeagueUnlockedShowFirstEnter";
  static constexpr Name FeedbackPanel = "FeedbackPanel";
  static constexpr Name MetaSceneTaskPopup = "MetaSceneTaskPopup";
  static constexpr Name ProgressiveRewardsTutorial = "ProgressiveRewardsTutorial";
  static constexpr Name TeamUnlockedTutorialPopup = "TeamUnlockedTutorialPopup";
  static constexpr Name TutorialPopup = "TutorialPopup";
  // Goes to the input block as well, through MenuBlock, while the home page slides in.
  static constexpr Name MainMenuPanelInTransition = "MainMenuPanelInTransition";
  static constexpr Name ShowingReward = "ShowingReward";
  static constexpr Name ShowingReward_JourneyPassStoreItem = "ShowingReward_JourneyPassStoreItem";
  static constexpr Name ShowingReward_ProgressiveEvent = "ShowingReward_ProgressiveEvent";
  static constexpr Name ShowingReward_RewardEarnPopup = "ShowingReward_RewardEarnPopup";
  static constexpr Name ShowingReward_ShouldBlockUIForOfflineCases = "ShowingReward_ShouldBlockUIForOfflineCases";
  static constexpr Name ShowingReward_ShouldBlockUIForEventManagerCases =
      "ShowingReward_ShouldBlockUIForEventManagerCases";
  static constexpr Name PiggyBankPurchaseRequested = "PiggyBankPurchaseRequested";
  static constexpr Name RushEventJoin = "RushEventJoin";
  static constexpr Name JourneyPassEventPremiumPurchaseRequested = "JourneyPassEventPremiumPurchaseRequested";
  static constexpr Name AutoUIPopups = "AutoUIPopups";
  static constexpr Name LevelRaceEventCollectButton = "LevelRaceEventCollectButton";
  static constexpr Name WinstreakEventCollectButton = "WinstreakEventCollectButton";
};

// Keeps the list of scroll-block reasons. The pager can be swiped only while the list is empty.
class MainMenuScrollController : public Component {
 public:
  void OnCreated() override;

 private:
  void OnChangeScrollableState(const std::string& requester, bool scrollable);

  // Holds a name at most once. The strings are copies, so a requester's text may go away after the
  // call.
  std::vector<std::string> _scrollBlockers;

  BOOST_DESCRIBE_CLASS(MainMenuScrollController, (Component), (), (), ())
};

// A scroll-block reason held as a member. It is released with its owner, so the pager cannot stay frozen.
class ScrollBlock {
 public:
  // Blocks nothing until Set(true). The name must not be RemoveAllReasons, or releasing this block
  // would clear everyone else's.
  explicit ScrollBlock(std::string requester) : _requester(std::move(requester)) {}
  ~ScrollBlock() { Set(false); }
  // A copy would release the name when destroyed, while the first holder still relies on it.
  // Deleting the copies also rules out moves, so a block is shared through a pointer, as
  // MenuBlock::Begin does.
  ScrollBlock(const ScrollBlock&) = delete;
  ScrollBlock& operator=(const ScrollBlock&) = delete;

  void Set(bool blocks);
  // Tells what this holder last asked for, not what is listed: it can still be true after the list
  // has been cleared.
  bool IsSet() const { return _blocks; }

 private:
  std::string _requester;
  bool _blocks = false;
};
