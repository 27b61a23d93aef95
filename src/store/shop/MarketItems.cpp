/*
 * Defines two kinds of row for the store list, bundles and gold packs, both filled in
 * OnInitialized once the base class has read the rewards. A bundle sorts its rewards into one
 * amount per group, hands these to its three cells, and divides the width of the row among the
 * cells that stay visible. Its colours, fonts and sprites come from StoreSpriteManager by product
 * id. The classes are local to this file and are registered as components.
 */
#include <cctype>

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Stack.h"
#include "foundation/utils/DisplayTexts.h"
#include "foundation/utils/LocalizationUtils.h"
#include "store/purchases/StoreUtils.h"
#include "store/shop/AStoreUIItem.h"
#include "store/shop/BadgeController.h"
#include "store/shop/StoreSpriteManager.h"

namespace {

// Marks a group without a reward. An amount of 0 still counts as filled.
constexpr int EmptySlot = -1;

// One group of rewards in a bundle: its boosters, its super powers or its unlimited lives.
class BundleItemCell : public Component {
 public:
  std::vector<Ref<Object>> iconRectTransforms, infinityIcons;
  // Both lists run parallel to iconRectTransforms: entry i places icon i.
  std::vector<Vec2> iconLongCellPositions, iconShortCellPositions;
  Ref<Engine::Label> amountText;

  // A time is given in minutes. The long layout is for the only cell of a bundle.
  void UpdateView(int amount, bool inTime, bool isLong) {
    GetObject().SetActive(amount != EmptySlot);
    if (amount == EmptySlot) return;
    std::string hourSuffix = LocalizationUtils::HourSuffix;
    // The cast to unsigned char is needed because std::tolower is undefined for negative values,
    // which the bytes of non-ASCII letters can have.
    for (char& letter : hourSuffix) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
    // Whole hours only, as the division drops the rest: 120 and 150 minutes both give 2.
    amountText->text = inTime ? Format("{0}{1}", amount / 60, hourSuffix) : Format("x{0}", amount);
    for (const Ref<Object>& icon : infinityIcons) icon->SetActive(inTime);
    const std::vector<Vec2>& positions = isLong ? iconLongCellPositions : iconShortCellPositions;
    // The chosen list needs a position for every icon, or at() throws.
    for (std::size_t i = 0; i < iconRectTransforms.size(); ++i)
      iconRectTransforms[i]->GetRect().SetAnchoredPosition(positions.at(i));
  }

 private:
  BOOST_DESCRIBE_CLASS(BundleItemCell, (Component),
                       (iconRectTransforms, iconLongCellPositions, iconShortCellPositions, infinityIcons, amountText),
                       (), ())
};
ENGINE_COMPONENT(BundleItemCell);

// A bundle in the store list: gold and up to three cells of other rewards.
class BundleItem : public AStoreUIItem {
 public:
  Ref<BadgeController> badgeController;
  Ref<Engine::Label> titleText, goldAmount;
  Ref<BundleItemCell> boosterCell, superPowerCell, healthCell;
  Ref<Engine::Image> artworkImage, bundleBackground, texture, rewardBackground, buyButtonImage;
  std::vector<Ref<Engine::Image>> cellBackgrounds;

  // Also called from OnInitialized, so the ribbon can be refreshed later without rebuilding the
  // row.
  void OnIAPInfoUpdated() override { badgeController->SetBadge(StoreUtils::GetFirstBadge(ProductData())); }

 protected:
  void OnInitialized() override {
    SetRewards();
    titleText->text = Title();
    OnIAPInfoUpdated();
    ApplyTheme();
  }

 private:
  void SetRewards() {
    int timed = EmptySlot, counted = EmptySlot, powers = EmptySlot, lives = EmptySlot;
    for (const auto& [type, amount] : IAPItemRewards) {
      if (type == EventRewardType::Gold) goldAmount->text = Game::Common::ToStoreAmountDisplayString(amount);
      // Picks the slot of the group this reward belongs to. Gold and unknown types get null and
      // take no cell.
      int* slot = StoreUtils::IsUnlimitedBooster(type)              ? &timed
                  : StoreUtils::IsCountedBooster(type)              ? &counted
                  : StoreUtils::IsSuperPower(type)                  ? &powers
                  : type == EventRewardType::UnlimitedHealthBooster ? &lives
                                                                    : nullptr;
      // The first reward of a group sets the amount and later ones are ignored, so three timed
      // boosters of 60 minutes show as a single 60.
      if (slot && *slot == EmptySlot) *slot = amount;
    }
    const bool noBoosters = timed == EmptySlot && counted == EmptySlot;
    const bool noPowers = powers == EmptySlot, noLives = lives == EmptySlot;
    // Counted boosters win over timed ones: with 3 counted and 60 minutes timed the cell shows x3,
    // and without counted ones it shows the hour. With neither, timed is still EmptySlot and the
    // cell hides itself. The last argument picks the long layout when the other two groups are
    // empty.
    boosterCell->UpdateView(counted >= 1 ? counted : timed, counted < 1, noPowers && noLives);
    superPowerCell->UpdateView(powers, false, noBoosters && noLives);
    healthCell->UpdateView(lives, true, noBoosters && noPowers);
    // Adding the flags counts the visible cells, from 0 to 3.
    ShareRowAmongCells(!noBoosters + !noPowers + !noLives);
  }

  void ShareRowAmongCells(int shownCells) {
    // Without a visible cell there is nothing to share, and the division below would be by zero.
    if (shownCells == 0) return;
    Object& row = *boosterCell->GetObject().Parent();
    const float gap = row.Get<Engine::Stack>()->spacing;
    // Adding one gap to the row lets every cell be counted with a gap of its own. A 620 wide row
    // with gaps of 10 and three cells gives 630 / 3 - 10 = 200, and 3 * 200 + 2 * 10 fills the 620
    // again.
    const float width = (row.GetRect().Width() + gap) / static_cast<float>(shownCells) - gap;
    for (BundleItemCell* cell : {boosterCell.Get(), superPowerCell.Get(), healthCell.Get()})
      cell->GetObject().GetRect().SetWidth(width);
  }

  void ApplyTheme() {
    const BundleItemTheme& theme = StoreSpriteManager::GetBundleItemTheme(ProductId());
    bundleBackground->sprite = theme.backgroundSprite;
    texture->color = theme.textureColor;
    titleText->material = theme.nameFont;
    rewardBackground->sprite = theme.cellOuterBackgroundSprite;
    for (const Ref<Engine::Image>& cell : cellBackgrounds) cell->sprite = theme.cellInnerBackgroundSprite;
    buyButtonImage->sprite = theme.costButtonSprite;
    artworkImage->sprite = StoreSpriteManager::GetBundleArtwork(ProductId());
  }

  BOOST_DESCRIBE_CLASS(BundleItem, (AStoreUIItem),
                       (badgeController, titleText, artworkImage, goldAmount, boosterCell, superPowerCell, healthCell,
                        bundleBackground, texture, rewardBackground, cellBackgrounds, buyButtonImage),
                       (), ())
};
ENGINE_COMPONENT(BundleItem);

// A gold pack in the store list.
class LineItem : public AStoreUIItem {
 public:
  Ref<Engine::Label> rewardText, titleText;
  Ref<Engine::Image> artworkImage;

 protected:
  void OnInitialized() override {
    artworkImage->sprite = StoreSpriteManager::GetBundleArtwork(ProductId());
    titleText->text = Title();
    // Only the first reward is shown. Without rewards the label keeps the text it had.
    if (!IAPItemRewards.empty())
      rewardText->text = Game::Common::ToStoreAmountDisplayString(IAPItemRewards.front().RewardAmount);
  }

 private:
  BOOST_DESCRIBE_CLASS(LineItem, (AStoreUIItem), (rewardText, titleText, artworkImage), (), ())
};
ENGINE_COMPONENT(LineItem);

}  // namespace
