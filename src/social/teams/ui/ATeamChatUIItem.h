#pragma once
#include <memory>
#include <string>

#include "engine/tween/Tween.h"
#include "foundation/Names.h"
#include "foundation/enums/EconomyWords.h"
#include "meta/rewards/RewardClaim.h"
#include "social/teams/TeamChatMessages.h"

namespace Engine {
class Label;
}

// A row of the team chat. Rows are pooled: each shows many messages of one kind in turn.
class ATeamChatUIItem : public Component {
 public:
  // `isUpdating`: the message it shows has changed. `playStartScaleAnimation`: it is a new message.
  virtual void UpdateView(const std::shared_ptr<ATeamChatMessage>& message, bool isUpdating,
                          bool playStartScaleAnimation) = 0;
  virtual std::shared_ptr<ATeamChatMessage> GetTeamChatMessage() const = 0;  // null before the first one

  std::string GetTeamChatMessageId() const { return GetTeamChatMessage() ? GetTeamChatMessage()->messageId : ""; }

 protected:
  void ScaleIn();

  // Claims the gold for the message that the row holds. If it still does so when the gold is granted, the amount rises
  // from the button, and a coin flies to the counter.
  void ClaimGold(const ClaimSource& source, int amount, DiffReasonAction action, Object& button,
                 Engine::Label& rewardAmountText, const Action<>& onPaid, const Action<>& onAnswered);

 private:
  bool ShowGold(int amount, const std::string& messageId, Object& button, Engine::Label& rewardAmountText);
  void PlayTextAnimation(int amount, const Object& button, Engine::Label& text);

  Engine::Sequence _animTextSeq;
  Vec3 _restPosition;  // of the rising text
  BOOST_DESCRIBE_CLASS(ATeamChatUIItem, (Component), (), (), ())
};
