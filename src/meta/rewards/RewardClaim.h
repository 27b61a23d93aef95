#pragma once
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/managers/Singleton.h"
#include "meta/rewards/RewardGrants.h"

struct ClaimRequest;

// Whether the backend has paid a reward. Empty if nobody knows, such as after a lost answer.
using ClaimAnswer = std::optional<bool>;

// A reward that the backend holds for the player, from the tap on the button until it is granted. It is saved before it
// is asked for, and then belongs to nobody but the player: a lost answer, an error, a scene reload, the end of the game
// or weeks without it only delay the reward. docs/rankings.md has an example.
struct RewardClaim {
  struct Grant {
    std::vector<EventTypeAmount> rewards;  // as the player has seen them; timed rewards carry seconds
    DiffInfo diffInfo;
    std::string logSource = {};     // the source in the backend log; empty: no line there
    bool logsBackendNames = false;  // of the rewards, in place of those of EventRewardType
    BOOST_DESCRIBE_CLASS(Grant, (), (rewards, diffInfo, logSource, logsBackendNames), (), ())
  };

  std::string source;       // the name of the ClaimSource that asks for it
  std::string reward = {};  // names it there, for example with the id of the event
  std::vector<Grant> grants;
  PopupShowProperties popup = {};  // without a title the rewards fly to their counters at once

  // The request does not name the event. If another device has collected this reward, the backend would pay that of the
  // next event, so the state is fetched first.
  bool isOfEarlierEvent = false;

  // What else happens while the game runs.
  std::string requester = {};    // names the input block during the request; empty: input stays free
  Action<> onPaid = {};          // once the backend is known to have paid; before anything is fetched again
  Action<bool&> showGrant = {};  // shows the grant in place of the popup, and tells whether it could
  float showDelay = 0;           // seconds between the grant and the popup; input is blocked meanwhile
  Action<> onShown = {};         // when the player has collected everything

  // Filled by ClaimReward.
  std::string id = {};     // so that the backend counts what two devices grant only once
  bool isPaid = false;     // and is granted as soon as the player can see it
  bool isUnasked = false;  // until it is on the disk
  std::weak_ptr<ClaimRequest> request = {};
  double nextAttempt = 0, pause = 2;  // to bring the claim to its end; seconds of real time

  BOOST_DESCRIBE_CLASS(RewardClaim, (), (source, reward, grants, popup, id, isPaid), (), ())
};

// Asks for a reward and grants it, once the backend has paid. `onAnswered` is called when input is free again, before
// anything is granted. It gets false if the backend has refused, or if it is not known yet whether it has paid.
void ClaimReward(const RewardClaim& claim, const Action<bool>& onAnswered = {});
// Asks for several rewards, which are granted together and shown in the popup of the last one. `onAnswered` gets
// whether any of them was paid.
void ClaimRewards(const std::vector<RewardClaim>& claims, const Action<bool>& onAnswered);
bool IsClaimOpen(const std::string& source, const std::string& reward);  // asked for, but not known to be paid

// Tells how the rewards of one feature are asked for. Create one as a constant beside the feature's manager.
class ClaimSource {
 public:
  using Ask = std::function<void(const RewardClaim&, const Action<ClaimAnswer>&)>;

  // `ask` sends the request. `findOut` fetches the state of the feature, and answers whether the reward no longer
  // waits. Where no state tells that, a reward that is refused after a request without an answer counts as paid.
  // Neither needs to answer when its manager is destroyed.
  ClaimSource(const char* name, Ask ask, Ask findOut = {});
  // With methods of a manager; the claim may be left out of their arguments.
  template <class Manager, class... Asked, class... Found>
  ClaimSource(const char* name, void (Manager::*ask)(Asked...), void (Manager::*findOut)(Found...))
      : ClaimSource(name, Bind(ask), Bind(findOut)) {}

  static const ClaimSource* Find(const std::string& name);

  const char* const Name;
  const Ask AskForReward, FindOut;

 private:
  template <class Manager, class... Args>
  static Ask Bind(void (Manager::*method)(Args...)) {
    return [method](const RewardClaim& claim, const Action<ClaimAnswer>& onAnswer) {
      if (!Manager::Instance()) return;
      if constexpr (sizeof...(Args) == 1)
        (Manager::Instance().Get()->*method)(onAnswer);
      else
        (Manager::Instance().Get()->*method)(claim, onAnswer);
    };
  }
};

// Brings the claims that are still open to their end while the player is in the menu.
class ClaimManager : public Singleton<ClaimManager> {
 public:
  void OnStarted() override;

 private:
  BOOST_DESCRIBE_CLASS(ClaimManager, (Component), (), (), ())
};
