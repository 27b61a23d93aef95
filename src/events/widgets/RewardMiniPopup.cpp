/*
 * Shows the rewards of a bundle in a speech bubble that points at a given position. Each display
 * picks a layout by the number of rewards, turns and shifts the bubble to fit the screen, then
 * fills it with item and plus sign copies kept from earlier displays. The pointer stays on its
 * position while the bubble slides sideways. With no rewards the content is hidden at once, and
 * the frame update closes the popup.
 */
#include <algorithm>

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/RectTransform.h"
#include "engine/data/CurveOf.h"
#include "engine/tween/Tweens.h"
#include "events/framework/RewardMiniPopupProperties.h"
#include "foundation/signals/RewardSignals.h"
#include "foundation/utils/RewardKinds.h"
#include "meta/rewards/items/BaseRewardAnimationUIItem.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/popups/BaseTooltipPopup.h"

namespace {

// The size of the bubble for one number of rewards, and the places in it.
struct RewardMiniPopupPlacementInformation {
  // Place and size of the text, applied on each display even when the text is empty.
  Vec2 explanationPosition, explanationSizeDelta;
  int width = 0, height = 0;
  // One place per reward, and one per gap between neighbors. Too few item places throw, while
  // missing plus sign places just leave out the sign.
  std::vector<Vec2> itemPositions, plusSignPositions;

  BOOST_DESCRIBE_CLASS(RewardMiniPopupPlacementInformation, (),
                       (explanationPosition, explanationSizeDelta, width, height, itemPositions, plusSignPositions), (),
                       ())
};

// A tooltip that lists the rewards of a bundle beside the button that was pressed.
class RewardMiniPopup : public BaseTooltipPopup<RewardMiniPopupProperties> {
 public:
  std::vector<RewardMiniPopupPlacementInformation> placements, placementsWithExplanation;  // from two rewards up
  Ref<BaseRewardAnimationUIItem> rewardItemTemplate;
  Ref<Object> plusSignTemplate;
  Engine::Ease ease;
  Ref<Engine::Label> explanationText;
  Ref<Object> rewardContainerContainerTransform;       // turns around the pointer's tip when the popup is flipped
  Ref<Object> bubble;                                  // in it, shifted away from the edges of the screen
  Ref<Object> rewardContainerInnerContainerTransform;  // in the bubble, and always upright
  float pointerMargin = 0;                             // The pointer stays this far from the bubble's corners.

  // Closing waits for the frame update and is not done inside UpdateDisplay, which only hides the
  // content.
  void OnFrame() override {
    BaseTooltipPopup::OnFrame();
    if (IsVisible() && Properties().eventTypeAmounts.empty()) UI_Close();
  }

 protected:
  void UpdateDisplay() override {
    const RewardMiniPopupProperties& shown = Properties();
    // The first layout is for two rewards, so four layouts allow up to five rewards. Any beyond
    // that are not shown.
    const std::size_t count = std::min(shown.eventTypeAmounts.size(), placements.size() + 1);
    rewardContainerContainerTransform->SetActive(count > 0);
    if (count == 0) return;

    // A copy, since the single-reward case below changes it. One or two rewards give index 0,
    // three give index 1. Both lists need the same length, because the limit above comes from
    // `placements` alone and at() throws past the end.
    RewardMiniPopupPlacementInformation layout =
        (shown.explanation.empty() ? placements : placementsWithExplanation).at(std::max<std::size_t>(count, 2) - 2);
    // A single reward borrows the layout for two and is centered in it.
    if (count == 1) layout.itemPositions[0].x = 0;
    explanationText->text = shown.explanation;
    explanationText->GetRect().SetSizeDelta(layout.explanationSizeDelta);
    explanationText->GetTransform().SetLocalPosition(Vec3(layout.explanationPosition));
    PlaceBubble(layout);
    PlaceItems(layout, count);

    // Stops the pop of an earlier display, which would otherwise compete with the new one for the
    // scale.
    Engine::Tweens::Kill(rewardContainerContainerTransform.Get());
    rewardContainerContainerTransform->GetTransform().SetLocalScale(0.97f);
    Engine::Tweens::Scale(rewardContainerContainerTransform, 1, 0.5f).SetEase(ease);
  }

 private:
  void PlaceBubble(const RewardMiniPopupPlacementInformation& layout) {
    const bool isFlipped = Properties().isFlipped;
    // A flipped popup hangs 0.12 lower than the pointer position.
    GetTransform().SetPosition(Vec3(Properties().pointerPosition - Vec2(0, isFlipped ? 0.12f : 0)));
    const Quaternion turn = Quaternion::Euler({0, 0, isFlipped ? 180.0f : 0.0f});
    rewardContainerContainerTransform->GetTransform().SetLocalRotation(turn);
    // The same half turn again inside the turned container adds up to a full one, so the content
    // reads upright.
    rewardContainerInnerContainerTransform->GetTransform().SetLocalRotation(turn);

    const Vec2 size(static_cast<float>(layout.width), static_cast<float>(layout.height));
    // Must be read after the position is set above, as the shift depends on it.
    const float x = GetTransform().LocalPosition().x;
    // How far the bubble's center may move from the middle of the screen. The lower limit of 0
    // centers a bubble wider than the canvas and keeps the clamp bounds in order.
    const float room = std::max(0.0f, (UIFrameHelper::GetUIFrameCanvasWidth() - size.x) / 2);
    const float reach = size.x / 2 - pointerMargin;
    // With a canvas of 1000, a bubble of 600 and x at 350, the room is 200 and the shift is -150.
    // A margin of 60 allows up to 240 either way, so it stays. The margin must not exceed half the
    // width, or the bounds would cross.
    const float shift = std::clamp(std::clamp(x, -room, room) - x, -reach, reach);
    bubble->GetRect().SetSizeDelta(size);
    // The half turn mirrors the x axis, so the sign is reversed to move the same way on screen.
    bubble->GetRect().SetAnchoredX(isFlipped ? -shift : shift);
  }

  void PlaceItems(const RewardMiniPopupPlacementInformation& layout, std::size_t count) {
    // Copies left from a larger bundle would otherwise stay visible.
    for (const Ref<Object>& item : _items) item->SetActive(false);
    for (const Ref<Object>& plus : _plusSigns) plus->SetActive(false);
    for (std::size_t i = 0; i < count; ++i) {
      const EventTypeAmount& reward = Properties().eventTypeAmounts[i];
      const bool isTimed = Game::Common::IsTimedReward(reward.EventRewardType);
      auto& item = *ShowCopy(_items, i, rewardItemTemplate->GetObject(), layout.itemPositions.at(i))
                        .Get<BaseRewardAnimationUIItem>();
      item.Initialize(reward.EventRewardType, isTimed ? reward.Amount / 60 : reward.Amount, isTimed);
      item.GetTransform().SetLocalScale(Properties().itemScale);
      item.ArrangeRewardVisualWithoutBannerDisplayForNonTimedReward();
    }
    // One sign fewer than rewards: three rewards get two signs, and one gets none.
    for (std::size_t i = 0; i + 1 < count && i < layout.plusSignPositions.size(); ++i)
      ShowCopy(_plusSigns, i, *plusSignTemplate, layout.plusSignPositions[i]).SetLastSibling();
  }

  // Makes a copy only when the index is one past the last, so callers must count up from 0 without
  // gaps. An existing copy is shown and moved.
  Object& ShowCopy(std::vector<Ref<Object>>& copies, std::size_t index, const Object& prototype, Vec2 position) {
    if (index == copies.size()) copies.push_back(prototype.Copy(rewardContainerInnerContainerTransform.Get()));
    Object& copy = *copies[index];
    copy.SetActive(true);
    copy.GetTransform().SetLocalPosition(Vec3(position));
    return copy;
  }

  // They grow to the largest number shown so far and are reused after that.
  std::vector<Ref<Object>> _items, _plusSigns;

  using Base = BaseTooltipPopup<RewardMiniPopupProperties>;
  BOOST_DESCRIBE_CLASS(RewardMiniPopup, (Base),
                       (placements, placementsWithExplanation, rewardItemTemplate, plusSignTemplate, ease,
                        explanationText, rewardContainerContainerTransform, bubble,
                        rewardContainerInnerContainerTransform, pointerMargin),
                       (), ())
};
ENGINE_COMPONENT(RewardMiniPopup);

const ScreenRoute RewardMiniPopupRoute = ScreenRoute::Open<RequestShowRewardMiniPopup>("RewardMiniPopup");

}  // namespace
