/*
 * Takes reward claims from the first request to the grant, and survives a restart on the way.
 * ClaimRewards stores the claims, AskWhenSaved waits until they are on the disk, and AskForClaim
 * puts them to their source. FindOutAboutClaim clears up doubtful answers. A paid claim stays in
 * the saved list until GrantPaidClaims moves it to the balances and shows it in the menu.
 * ClaimManager looks once a second for claims to grant or resume. Steps that wait for an answer
 * pass the id and look the claim up again, because the list may have changed.
 */
#include "meta/rewards/RewardClaim.h"

#include <algorithm>
#include <map>

#include "engine/assets/RegisterComponent.h"
#include "engine/data/Bytes.h"
#include "engine/data/EnumWords.h"
#include "engine/data/Hash.h"
#include "engine/data/Record.h"
#include "engine/objects/EverySecond.h"
#include "engine/text/DateForms.h"
#include "foundation/delayed/DelayedCall.h"
#include "foundation/enums/EconomyWords.h"
#include "foundation/managers/GameStatus.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/utils/StaticOwner.h"
#include "sdk/backend/BackendServiceManager.h"
#include "sdk/backend/PendingSave.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/save/SaveDefinitionClass.h"
#include "sdk/core/save/SaveManager.h"
#include "sdk/core/save/SaveTransaction.h"
#include "sdk/core/util/TimeManager.h"
#include "sdk/core/util/UserUtils.h"
#include "ui/manager/UIInputBlockController.h"

ENGINE_COMPONENT(ClaimManager);

BOOST_DESCRIBE_STRUCT(DiffInfo, (), (diffReason, diffReasonAction, reasonId, reasonStep))
namespace UI::MenuRewards::RewardControllers {
BOOST_DESCRIBE_STRUCT(PopupShowProperties, (), (AcquireType, Title, Description, AnimateTitle, ShouldSkewText))
}

// The claims that are asked for together. The pending answers own it, so it ends with them, whatever happens to them.
struct ClaimRequest {
  // The number of claims without a final result. Each path of a claim has to end in one call of
  // EndPart, or the input block and the grants would wait on.
  std::size_t Waiting;
  std::shared_ptr<InputBlock> Block = {};
  Action<bool> OnAnswered = {};
  bool IsAnyPaid = false;
  std::function<void()> Refresh = {};  // fetches the state that an answer has changed
};

namespace {

constexpr double LongestPause = 300;  // seconds

// Claims that are open, or paid but not granted yet. Granting or dropping a claim removes it.
struct RewardClaimSaveData {
  static inline std::vector<RewardClaim> Claims;
  static constexpr MergeRule Merging[] = {{Merge::OfDevice, "Claims"}};
  BOOST_DESCRIBE_CLASS(RewardClaimSaveData, (), (Claims), (), ())
};
// Together with what the player owns, so that both are written in one transaction.
const SaveDefinitionClass<RewardClaimSaveData> rewardClaimSave(SaveFieldType::OfServer);

std::map<std::string, const ClaimSource*>& ClaimSources() {
  // A map inside the function exists from its first use, so a global ClaimSource in another source
  // file can register whatever the order of initialization.
  static std::map<std::string, const ClaimSource*> sources;
  return sources;
}

// The pointer is valid until the list changes. Adding or erasing a claim can move the others, so
// do not keep it across a callback.
RewardClaim* FindClaim(const std::string& id) {
  const auto found = std::ranges::find(RewardClaimSaveData::Claims, id, &RewardClaim::id);
  return found == RewardClaimSaveData::Claims.end() ? nullptr : &*found;
}

RewardClaim* FindClaim(const std::string& source, const std::string& reward) {
  for (RewardClaim& claim : RewardClaimSaveData::Claims)
    if (claim.source == source && claim.reward == reward) return &claim;
  return nullptr;
}

// The id that every device of the player gives to the claim of a reward, so that the backend counts only one of them.
// Empty if the reward has no name, or if no state of the backend shows whether it was paid.
std::string SharedIdOf(const RewardClaim& claim) {
  const ClaimSource* source = ClaimSource::Find(claim.source);
  if (!source || !source->FindOut || claim.reward.empty()) return {};
  // 24 hex digits stand for 12 bytes, the same length as the random ids in NewIdOf. The user id
  // keeps two players from sharing an id for the same reward.
  return Engine::ToHex(Engine::Sha256(Format("{} {} {}", claim.source, claim.reward, UserUtils::UserId())))
      .substr(0, 24);
}

std::string NewIdOf(const RewardClaim& claim) {
  const std::string shared = SharedIdOf(claim);
  return shared.empty() ? Engine::ToHex(Engine::RandomBytes(12)) : shared;
}

bool IsUnderWay(const RewardClaim& claim) {
  // The claim holds its request weakly. Once the pending answers have let go of it, the claim
  // counts as idle and can be resumed.
  const auto request = claim.request.lock();
  return request && request->Waiting > 0;
}

void LogClaimedReward(const RewardClaim::Grant& grant) {
  if (grant.logSource.empty()) return;
  std::string lines;
  for (const auto& [type, amount] : grant.rewards)
    lines += Format("{}/{}/{}/{}\n",
                    grant.logsBackendNames ? Game::Common::Utils::BackendRewardName(type) : Engine::EnumName(type),
                    grant.logSource, amount, Engine::WriteDate(TimeManager::GetUtcTime(), "MM/dd/yyyy HH:mm:ss"));
  MarketingSDK::BackendServiceManager().RequestAppendToBackendLogFile(lines);
}

// Returns what to show. Rewards with the same reason are summed there.
MenuRewardsDatas SaveClaimedRewards(const std::vector<RewardClaim>& claims) {
  using namespace Game::Common::Utils;
  MenuRewardsDatas granted, shown;
  std::vector<DiffInfo> reasons;
  std::vector<std::pair<DiffInfo, std::vector<EventTypeAmount>>> sums;
  for (const RewardClaim& claim : claims) {
    // Another device may have granted a claim that the saves have brought here.
    if (MarketingSDK::BackendServiceManager().IsClaimGranted(claim.id)) continue;
    for (const RewardClaim::Grant& grant : claim.grants) {
      // Only neighbouring grants are joined: the reasons A, A, B, A give three sums.
      if (sums.empty() || sums.back().first != grant.diffInfo) sums.push_back({grant.diffInfo, {}});
      auto& sum = sums.back().second;
      sum.insert(sum.end(), grant.rewards.begin(), grant.rewards.end());
      for (const auto& data : GetMenuRewardsDatas(grant.rewards, true)) {
        granted.push_back(data);
        reasons.push_back(grant.diffInfo);
        // Each record gets its own copy of the reason, with the id of its claim. The two lists
        // must keep the same length and order, because SaveRewards takes them as a pair.
        reasons.back().claimId = claim.id;
      }
      LogClaimedReward(grant);
    }
  }
  SaveRewards(granted, true, reasons, true);
  if (claims.size() > 1 && sums.size() == 1) JoinCounterSteps();
  for (const auto& [reason, rewards] : sums)
    for (const auto& data : GetMenuRewardsDatas(rewards, true)) shown.push_back(data);
  return shown;
}

void ShowClaimedRewards(const RewardClaim& claim, const MenuRewardsDatas& datas) {
  // Nothing is left to show if the claims had been granted before, but the caller still has to go
  // on.
  if (datas.empty()) return claim.onShown();
  bool isShown = false;
  // The callback receives the flag by reference. If it sets the flag, it has shown the grant
  // itself, and onShown is not called from here.
  claim.showGrant(isShown);
  if (isShown) return;
  const bool hasPopup = !claim.popup.Title.empty();
  const MenuRewardsDatas shown = hasPopup ? MenuRewardsDatas{MakeBundle(datas, claim.popup)} : datas;
  const auto show = [shown, onShown = claim.onShown] {
    Signals::Get<RequestShowMenuRewardsDataImmediate>().Dispatch(shown, onShown);
  };
  if (claim.showDelay <= 0) return show();
  // The capture begins the block right away, so the player can do nothing during the delay. It is
  // lifted just before the rewards show.
  Game::Common::Utils::DelayedCall(claim.showDelay, {StaticOwner(), [show, block = InputBlock::Begin(claim.requester)] {
                                                       block->Set(false);
                                                       show();
                                                     }});
}

// The player sees each reward when he gets it, so a level or a loading screen comes to its end first.
void GrantPaidClaims() {
  std::vector<RewardClaim>& claims = RewardClaimSaveData::Claims;
  // Claims that were asked for together become due together. If two of three are paid and the
  // third has no answer yet, all three wait.
  const auto isDue = [](const RewardClaim& claim) { return claim.isPaid && !IsUnderWay(claim); };
  // Each pass handles the due claims of one source. Showing them runs callbacks that may leave the
  // menu or change the list, so the state and the first due claim are looked up again.
  while (GameStatus::CurrentGameState == GameState::Menu && !GameStatus::IsReloadDestroy) {
    const auto first = std::ranges::find_if(claims, isDue);
    if (first == claims.end()) return;
    std::vector<RewardClaim> paid;
    MenuRewardsDatas datas;
    {
      // Removing the claims and raising the balances belong together. If just one of them reached
      // the disk, the reward would be lost or granted twice.
      const SaveTransaction allOrNothing;
      // The source is captured as a copy, since the element that first points to is moved or
      // erased during the call.
      std::erase_if(claims, [&, source = first->source](const RewardClaim& claim) {
        if (claim.source != source || !isDue(claim)) return false;
        paid.push_back(claim);
        return true;
      });
      SaveManager::SaveClass<RewardClaimSaveData>();
      datas = SaveClaimedRewards(paid);
    }
    // One display serves the whole group and takes its popup, delay and callback from the last
    // claim. It runs after the transaction has closed.
    ShowClaimedRewards(paid.back(), datas);
  }
}

void NotePaid(RewardClaim& claim) {
  // A claim that is already marked does not run onPaid again.
  if (std::exchange(claim.isPaid, true)) return;
  SaveManager::SaveClassAtFrameEnd<RewardClaimSaveData>();
  // The lambda has its own copy of the callback, which stays valid even if the callback changes
  // the list.
  Engine::Guarded([onPaid = claim.onPaid] { onPaid(); });
}

void EndPart(ClaimRequest& request, bool isPaid) {
  request.IsAnyPaid |= isPaid;
  // With three claims the first two calls stop here, and the third ends the request. The caller
  // then hears true if at least one was paid. Granting must come after the count has reached 0,
  // because until then IsUnderWay holds the claims back.
  if (--request.Waiting > 0) return;
  if (request.Block) request.Block->Set(false);
  Engine::Guarded([&] { request.OnAnswered(request.IsAnyPaid); });
  GrantPaidClaims();
  if (request.Refresh) request.Refresh();
}

void DropClaim(const std::string& id) {
  std::erase_if(RewardClaimSaveData::Claims, [&](const RewardClaim& each) { return each.id == id; });
  SaveManager::SaveClassAtFrameEnd<RewardClaimSaveData>();
}

// The reward no longer waits. Another device of the player may have granted it; then the balances that are fetched here
// include it.
void GrantIfMissing(const std::string& id, const std::shared_ptr<ClaimRequest>& request) {
  const auto onFetched = [id, request](bool isFetched) {
    // Without fresh balances nobody can tell whether the reward is included, so the claim stays
    // open for a later attempt.
    if (!isFetched) return EndPart(*request, false);
    const bool isGranted = MarketingSDK::BackendServiceManager().IsClaimGranted(id);
    if (isGranted)
      DropClaim(id);
    else if (RewardClaim* claim = FindClaim(id))
      NotePaid(*claim);
    // A reward that is already in the balances counts as not paid for this request, since nothing
    // is left to grant.
    EndPart(*request, !isGranted);
  };
  MarketingSDK::BackendServiceManager().GetUserDataRequestWithAllKeys({StaticOwner(), onFetched});
}

enum class Attempt {
  First,     // that leaves the device
  Second,    // after an error, of which the backend knows nothing
  Repeated,  // of a claim that was left open
};

// What to do when the source says that the reward still waits. Ask is for a claim that has not
// been sent, AskAgain sends it once more, TryLater leaves it open, and GiveUp drops it.
enum class IfItWaits { Ask, AskAgain, TryLater, GiveUp };

void FindOutAboutClaim(const std::string& id, const std::shared_ptr<ClaimRequest>& request, IfItWaits next);

void AskForClaim(const std::string& id, const std::shared_ptr<ClaimRequest>& request, Attempt attempt) {
  const RewardClaim* asked = FindClaim(id);
  const ClaimSource* source = asked ? ClaimSource::Find(asked->source) : nullptr;
  // A claim that has left the list, or is marked as paid, needs no further question.
  if (!asked || asked->isPaid) return EndPart(*request, true);
  // No source is registered under this name. The claim stays saved and unpaid.
  if (!source) return EndPart(*request, false);
  // The answer may come after the list has changed, so the lambda keeps a copy of the claim. The
  // source is kept as a pointer and must outlive the question.
  const auto onAnswer = [id, request, attempt, source, copy = *asked](ClaimAnswer answer) {
    RewardClaim* claim = FindClaim(id);
    if (!claim) return EndPart(*request, true);  // granted meanwhile
    // An answer has three states: paid, refused or unknown. Both known ones can mean that the
    // state on the backend is newer than the one here.
    if (answer && source->FindOut) request->Refresh = [source, copy] { source->FindOut(copy, {}); };
    if (answer == true && MarketingSDK::BackendServiceManager().IsClaimGranted(id)) {
      DropClaim(id);  // a backend that was restored from a backup pays again
      return EndPart(*request, false);
    }
    // If a repeated claim is refused, an earlier attempt had got through and its answer was lost.
    // A source without FindOut cannot confirm this, so the refusal itself counts as paid.
    if (answer == true || (answer == false && attempt != Attempt::First && !source->FindOut)) {
      NotePaid(*claim);
    } else if (answer == false && attempt == Attempt::First) {
      // Another device may have asked for it, and never got the answer.
      if (id == SharedIdOf(*claim)) return FindOutAboutClaim(id, request, IfItWaits::GiveUp);
      // The id is random, so no other device can have used it. A refusal of the first attempt is
      // final.
      DropClaim(id);
      return EndPart(*request, false);
    } else if (source->FindOut) {
      // Left here are unknown answers, and refusals of a later attempt. After the first attempt
      // one more may follow, and after that the claim waits for ResumeClaim, so the two functions
      // cannot call each other without end.
      return FindOutAboutClaim(id, request, attempt == Attempt::First ? IfItWaits::AskAgain : IfItWaits::TryLater);
    }
    EndPart(*request, claim->isPaid);
  };
  // The source gets a copy, because it may answer during the call, and the answer can remove the
  // claim from the list.
  source->AskForReward(RewardClaim(*asked), {StaticOwner(), onAnswer});
}

void FindOutAboutClaim(const std::string& id, const std::shared_ptr<ClaimRequest>& request, IfItWaits next) {
  // The claim must still be in the list; the callers have looked it up just before.
  const RewardClaim asked = *FindClaim(id);
  request->Refresh = {};  // this question does it
  const auto onAnswer = [id, request, next](ClaimAnswer isPaid) {
    const RewardClaim* claim = FindClaim(id);
    const bool isOpen = claim && !claim->isPaid;
    // Paid does not mean granted on this device, so the balances are fetched before anything is
    // added.
    if (isOpen && isPaid == true) return GrantIfMissing(id, request);
    if (isOpen && next == IfItWaits::Ask)
      return isPaid == false ? AskForClaim(id, request, Attempt::First)
                             : FindOutAboutClaim(id, request, IfItWaits::AskAgain);  // nobody knows yet
    if (isOpen && isPaid == false && next == IfItWaits::AskAgain) return AskForClaim(id, request, Attempt::Second);
    if (isOpen && next == IfItWaits::GiveUp) DropClaim(id);
    // A claim that is still open counts as unpaid. One that was paid or removed meanwhile counts
    // as paid.
    EndPart(*request, !isOpen);
  };
  ClaimSource::Find(asked.source)->FindOut(asked, {StaticOwner(), onAnswer});
}

// The game may end before the answer, and then only a claim on the disk is remembered.
void AskWhenSaved(const std::vector<std::string>& ids, const std::shared_ptr<ClaimRequest>& request) {
  // If saving failed, nothing is sent and the claims stay open. Taking isUnasked from the claim
  // makes a later attempt count as a repeat, for which a refusal has another meaning.
  const auto ask = [ids, request](bool isSaved) {
    for (const std::string& id : ids) {
      RewardClaim* claim = FindClaim(id);
      if (!claim || !isSaved)
        EndPart(*request, !claim);
      else if (claim->isOfEarlierEvent)
        FindOutAboutClaim(id, request, std::exchange(claim->isUnasked, false) ? IfItWaits::Ask : IfItWaits::AskAgain);
      else
        AskForClaim(id, request, std::exchange(claim->isUnasked, false) ? Attempt::First : Attempt::Repeated);
    }
  };
  PendingSave(typeid(RewardClaimSaveData)).Then({StaticOwner(), ask});
}

// What was interrupted goes on.
void ResumeClaim(const std::string& id) {
  RewardClaim* claim = FindClaim(id);
  const ClaimSource* source = claim ? ClaimSource::Find(claim->source) : nullptr;
  // A claim with a pending request is left alone, or it would be asked for twice at the same time.
  if (!source || claim->isPaid || IsUnderWay(*claim) || Engine::Time::Real() < claim->nextAttempt) return;
  claim->nextAttempt = Engine::Time::Real() + claim->pause;
  // The pause doubles up to the limit, so 200 s are followed by 300 s and not 400 s. The attempt
  // above still uses the old value.
  claim->pause = std::min(2 * claim->pause, LongestPause);
  const auto request = std::make_shared<ClaimRequest>(ClaimRequest{1});
  claim->request = request;
  if (claim->isUnasked) return AskWhenSaved({id}, request);
  // The claim may have been paid already, so the source is asked about its state first, if it can
  // tell.
  source->FindOut ? FindOutAboutClaim(id, request, IfItWaits::AskAgain) : AskForClaim(id, request, Attempt::Repeated);
}

}  // namespace

ClaimSource::ClaimSource(const char* name, Ask ask, Ask findOut)
    : Name(name), AskForReward(std::move(ask)), FindOut(std::move(findOut)) {
  // The map keeps the address, so the source must stay where it is for as long as claims may need
  // it. A second source with the same name takes the place of the first.
  ClaimSources()[Name] = this;
}

const ClaimSource* ClaimSource::Find(const std::string& name) {
  const auto found = ClaimSources().find(name);
  return found == ClaimSources().end() ? nullptr : found->second;
}

bool IsClaimOpen(const std::string& source, const std::string& reward) {
  const RewardClaim* claim = FindClaim(source, reward);
  // A claim that is paid and just waits for the menu is not open any more.
  return claim && !claim->isPaid;
}

void ClaimReward(const RewardClaim& claim, const Action<bool>& onAnswered) { ClaimRewards({claim}, onAnswered); }

void ClaimRewards(const std::vector<RewardClaim>& claims, const Action<bool>& onAnswered) {
  if (claims.empty()) return onAnswered(false);
  const std::string& requester = claims.back().requester;
  const auto request = std::make_shared<ClaimRequest>(
      ClaimRequest{claims.size(), requester.empty() ? nullptr : InputBlock::Begin(requester), onAnswered});
  std::vector<std::string> ids;
  for (RewardClaim claim : claims) {
    claim.onShown = claims.back().onShown;  // the last one may be refused, or answered before the others
    claim.request = request;
    RewardClaim* known = FindClaim(claim.source, claim.reward);
    // A repeated claim keeps its id, so that the backend sees the same claim and not a second one.
    claim.id = known ? known->id : NewIdOf(claim);
    claim.isPaid = known && known->isPaid;
    claim.isUnasked = !known || known->isUnasked;
    ids.push_back(claim.id);
    // The grants stored with the earlier claim stay, so asking again does not change what the
    // player gets. Callbacks and display settings come from the new call.
    if (known) claim.grants = known->grants;
    known ? void(*known = claim) : RewardClaimSaveData::Claims.push_back(claim);
  }
  AskWhenSaved(ids, request);
}

void ClaimManager::OnStarted() {
  if (!IsInstance()) return;
  MarketingSDK::OnNetworkReachabilityChanged.Add(this, [] {
    // A change of the connection makes all claims due at the next tick. Their pauses stay as long
    // as they had become.
    for (RewardClaim& claim : RewardClaimSaveData::Claims) claim.nextAttempt = 0;
  });
  const auto resumeClaims = [] {
    if (RewardClaimSaveData::Claims.empty() || GameStatus::CurrentGameState != GameState::Menu) return;
    // Paid claims need no connection, so they are granted before the check for it.
    Engine::Guarded(&GrantPaidClaims);
    if (!MarketingSDK::IsConnectedToInternet()) return;
    // The loop runs over a copy, because resuming can remove claims from the list. ResumeClaim
    // looks each id up again and skips those that are gone.
    for (const RewardClaim& claim : std::vector(RewardClaimSaveData::Claims))
      Engine::Guarded([&] { ResumeClaim(claim.id); });
  };
  StartRoutine(Engine::EverySecond(resumeClaims, 0));
}
