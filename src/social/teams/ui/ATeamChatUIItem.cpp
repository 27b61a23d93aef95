/*
 * Plays the effects that chat rows share: the pop-in of a new message and the gold earned by
 * answering one. ClaimGold starts a claim through ClaimReward, and the grant comes back to
 * ShowGold, which decides whether this row may still show it. The message id taken at the start
 * links these steps, as a pooled row can hold another message by then.
 */
#include "social/teams/ui/ATeamChatUIItem.h"

#include "engine/canvas/CanvasTweens.h"
#include "engine/text/Label.h"
#include "foundation/signals/TeamSignals.h"

namespace Tweens = Engine::Tweens;

void ATeamChatUIItem::ScaleIn() {
  // Starts from nothing; OutBack overshoots the full size slightly before it settles.
  GetTransform().SetLocalScale(0);
  Tweens::Scale(GetObject(), 1, 0.3f).SetEase(Engine::Ease::OutBack);
}

void ATeamChatUIItem::ClaimGold(const ClaimSource& source, int amount, DiffReasonAction action, Object& button,
                                Engine::Label& rewardAmountText, const Action<>& onPaid, const Action<>& onAnswered) {
  // Copied now, to be compared with the row's id at grant time. The button and the label are
  // captured by reference, so they must live as long as the row.
  const std::string id = GetTeamChatMessageId();
  ClaimReward({.source = source.Name,
               .reward = id,
               .grants = {{{{EventRewardType::Gold, amount}}, {DiffReason::team, action, id}}},
               .onPaid = onPaid,
               .showGrant = {this, [this, id, amount, &button, &rewardAmountText](
                                       bool& isShown) { isShown = ShowGold(amount, id, button, rewardAmountText); }}},
              {this, [onAnswered](bool) { onAnswered(); }});
}

bool ATeamChatUIItem::ShowGold(int amount, const std::string& messageId, Object& button,
                               Engine::Label& rewardAmountText) {
  // The row itself may be hidden: the last life for a request completes it.
  if (GetTeamChatMessageId() != messageId || !GetObject().Parent()->IsActive()) return false;
  // A hidden row skips the rising text, but the signal for the coin still goes out.
  if (GetObject().IsActive()) PlayTextAnimation(amount, button, rewardAmountText);
  Signals::Get<TeamRequestPlayGoldEarnAnimationFromHelp>().Dispatch(amount, &button);
  return true;
}

void ATeamChatUIItem::PlayTextAnimation(int amount, const Object& button, Engine::Label& label) {
  constexpr float Rise = 0.4f;  // world units
  Object& text = label.GetObject();
  // Stops an earlier run, so that two sequences do not move and fade the same label.
  _animTextSeq.Kill();
  label.text = Format("+{0}", amount);
  // Taken afresh from the button, so a run cut short halfway does not shift the next one.
  _restPosition = button.GetTransform().Position() + Vec3(0, Rise);
  text.GetTransform().SetPosition(_restPosition);
  label.SetAlpha(0);
  text.SetActive(true);
  _animTextSeq = Tweens::NewSequence()
                     .AppendInterval(0.05f)
                     .Append(Tweens::Fade(label, 1, 0.15f))
                     .Join(Tweens::Move(text, _restPosition + Vec3(0, Rise), 0.4f))
                     .Append(Tweens::Fade(label, 0, 0.25f))
                     .OnComplete(this, [this, &label] {
                       label.GetObject().SetActive(false);
                       label.GetTransform().SetPosition(_restPosition);
                     });
}
