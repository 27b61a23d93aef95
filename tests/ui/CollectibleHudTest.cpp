/*
 * Checks how a collectible counter writes amounts and when it pays them out while items fly to it.
 * The fixture copies the gold counter into the window layer that FrameTest builds, swaps in an
 * item template and a plain label, and logs the id of each completed animation. Tests launch
 * flights, run the world clock and compare the label and the log, so the moment an amount shows up
 * matters as much as the sum.
 */
#include <string>
#include <vector>

#include "board/effects/camera/BoardCameraSettings.h"
#include "engine/assets/Templates.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/text/Label.h"
#include "ui/FrameScene.h"
#include "ui/framework/UIFrameHelper.h"
#include "ui/hud/collectibles/CollectibleHudBase.h"
#include "ui/hud/collectibles/InGameGoldCollectibleHud.h"

using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

class CollectibleHudTest : public FrameTest {
 protected:
  explicit CollectibleHudTest(const char* itemTemplate = "hud/FlyingCoin") {
    Object& object =
        Engine::Templates::Find("hud/InGameGoldCounter")->CopyWith(Frame->windowLayer.Get(), [&](Object& copy) {
          copy.Get<InGameGoldCollectibleHud>()->collectibleHudItemTemplate =
              Engine::Templates::Find<CollectibleHudItemBase>(itemTemplate);
        });
    Hud = object.Get<InGameGoldCollectibleHud>();
    Hud->totalAmountText = Engine::Templates::Find("kit/Text")->Copy(&object).Get<Engine::Label>();
    Hud->itemReachAnimTarget = Hud->totalAmountText->GetObject();
    Hud->OnAnimComplete.Add(Hud.Get(), [this](const std::string& id) { Completed.push_back(id); });
    Hud->SetCurrentAmount(0);
  }
  // The amount is split over the items: 10 with 2 items pays 5 and 5. The entry with a count of -1
  // and no data adds no item.
  void Send(const std::string& id, int amount, int items) {
    Hud->AddWithItemAnim(id, amount, {0, -6, 0}, {{items, Hud->TempDatas[0]}, {-1, nullptr}});
  }
  const std::string& Text() const { return Hud->totalAmountText->text; }

  Ref<InGameGoldCollectibleHud> Hud;
  std::vector<std::string> Completed;
};

TEST_F(CollectibleHudTest, AmountsAreFormatted) {
  using enum CollectibleHudBase::DisplayOption;
  // The unit is chosen before rounding, so 999,999 becomes 1000K rather than 1M, while 1005 rounds
  // up from 1.005K to 1.01K. Trailing zeros go, and a negative amount takes the unit of its
  // absolute value.
  const std::tuple<long long, CollectibleHudBase::DisplayOption, const char*> cases[] = {
      {999, Abbreviation, "999"},          {1000, Abbreviation, "1K"},       {1234, Abbreviation, "1.23K"},
      {1005, Abbreviation, "1.01K"},       {999'999, Abbreviation, "1000K"}, {1'234'567, Abbreviation, "1.23M"},
      {2'000'000'000, Abbreviation, "2B"}, {-1500, Abbreviation, "-1.5K"},   {1'234'567, Comma, "1,234,567"},
      {1'234'567, Dot, "1.234.567"},       {1'234'567, None, "1234567"},     {0, Dot, "0"}};
  for (const auto& [amount, option, text] : cases) EXPECT_EQ(CollectibleHudBase::FormatAmount(amount, option), text);
}

TEST_F(CollectibleHudTest, OverlappingFlightsPayOnArrivalAndThePoolShrinksAgain) {
  Send("1", 10, 3);
  // The two flights need 53 items at the same time, and 10 does not divide by 3, yet the shares
  // must add up to exactly 110. Afterwards the container keeps maxPoolSize items.
  Send("2", 100, 50);
  World->Run(0.2);
  EXPECT_EQ(Text(), "0");
  World->Run(3);
  EXPECT_EQ(Text(), "110");
  EXPECT_THAT(Completed, UnorderedElementsAre("1", "2"));
  EXPECT_EQ(UIFrameHelper::GetUIFrameGoldAnimContainer()->ChildCount(), Hud->maxPoolSize);
}

TEST_F(CollectibleHudTest, DisablingPaysOnlyTheUnpaidSharesAndReusedItemsPayOnce) {
  Send("1", 5, 1);
  ASSERT_TRUE(World->RunUntil([&] { return Text() == "5"; }, 3));
  ASSERT_TRUE(Hud->WillPlayMenuAnim()) << "the item waits for its particles";
  Send("2", 20, 2);
  // The first item has already paid its 5, so switching the HUD off adds just the outstanding 20:
  // 5 + 20 = 25, not 30. Both animations also complete here, without the clock running.
  Hud->GetObject().SetActive(false);
  EXPECT_EQ(Text(), "25");
  EXPECT_THAT(Completed, ElementsAre("1", "2"));

  Hud->GetObject().SetActive(true);
  Send("3", 300, 3);
  World->Run(3);
  EXPECT_EQ(Text(), "325");
  EXPECT_THAT(Completed, ElementsAre("1", "2", "3"));
}

TEST_F(CollectibleHudTest, AnAnimationReportsEachItemAndCanBeEndedEarly) {
  using Animation = CollectibleHudBase::AnimationInfo;
  std::vector<std::string> events;
  const auto sendAndWatch = [&](const std::string& id) {
    Send(id, 10, 2);
    const std::shared_ptr<Animation> animation = Hud->Anims().find(id)->second;
    animation->OnItemRewardEarned.Add(Hud.Get(), [&](float share, CollectibleHudItemBase&, Animation&) {
      events.push_back(Format("+{}", static_cast<int>(share)));
    });
    animation->OnItemCompleted.Add(Hud.Get(), [&](CollectibleHudItemBase&, Animation& of) {
      events.push_back(Format("{} left", of.RemainingItemCount()));
    });
    animation->OnCompleted.Add(Hud.Get(), [&](Animation& of) { events.push_back("done " + of.ID()); });
    return animation;
  };
  const auto whole = sendAndWatch("1");
  World->Run(3);
  EXPECT_THAT(events, UnorderedElementsAre("+5", "+5", "1 left", "0 left", "done 1"));
  EXPECT_TRUE(whole->AnimationFinished);

  events.clear();
  const auto ended = sendAndWatch("2");
  // Ending by hand reports completion but pays nothing: 10 from the first animation and 100 from
  // the third make 110. The listeners belong to the ended animation, so items reused by the third
  // add no events.
  ended->ManuelComplete();
  Send("3", 100, 2);  // reuses the items
  World->Run(3);
  EXPECT_THAT(events, ElementsAre("done 2"));
  EXPECT_THAT(Completed, ElementsAre("1", "2", "3"));
  EXPECT_EQ(Text(), "110");
}

class StarCollectibleHudTest : public CollectibleHudTest {
 protected:
  StarCollectibleHudTest() : CollectibleHudTest("hud/FlyingStar") {}
};

TEST_F(StarCollectibleHudTest, AStarHidesOnArrivalWaitsForItsParticlesAndShowsAgainWhenReused) {
  // The second round is there for the reuse: it fails if the image stays hidden after the first
  // arrival. Each flight pays 1, which makes the total equal to the id.
  for (const int flight : {1, 2}) {
    const std::string id = Engine::ToText(flight);
    Hud->AddWithItemAnim(id, 1, {0, -6, 0}, {{1, std::make_shared<StarCollectibleHudItemData>()}});
    const Ref<CollectibleHudItemBase> star = Hud->Anims().find(id)->second->ItemDict().begin()->second;
    World->Run(0.55);
    EXPECT_TRUE(star->image->IsEnabled());
    EXPECT_FLOAT_EQ(star->image->Alpha(), 1);
    EXPECT_GT(star->GetObject().GetInChildren<Engine::ParticleSystem>()->Count(), 0);
    ASSERT_TRUE(World->RunUntil([&] { return Text() == id; }, 5));
    EXPECT_FALSE(star->image->IsEnabled());
    // 0.3 s after arrival the particles still hold the animation open; 0.5 s after it the star is
    // switched off.
    World->Run(0.3);
    EXPECT_TRUE(Hud->WillPlayMenuAnim());
    World->Run(0.2);
    EXPECT_FALSE(star->GetObject().IsActive());
  }
  EXPECT_THAT(Completed, ElementsAre("1", "2"));
}

}  // namespace
