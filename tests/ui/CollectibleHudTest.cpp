#include <string>
#include <vector>

#include "board/effects/camera/BoardCameraSettings.h"
#include "engine/data/Templates.h"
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
  CollectibleHudTest() {
    Object& object = Engine::Templates::Find("hud/InGameGoldCounter")->Copy(Frame->windowLayer.Get());
    Hud = object.Get<InGameGoldCollectibleHud>();
    Hud->totalAmountText = Engine::Templates::Find("kit/Text")->Copy(&object).Get<Engine::Label>();
    Hud->itemReachAnimTarget = Hud->totalAmountText->GetObject();
    Hud->OnAnimComplete.Add(Hud.Get(), [this](const std::string& id) { Completed.push_back(id); });
    Hud->SetCurrentAmount(0);
  }
  void Send(const std::string& id, int amount, int items) {
    Hud->AddWithItemAnim(id, amount, {0, -6, 0}, {{items, Hud->TempDatas[0]}, {-1, nullptr}});
  }
  const std::string& Text() const { return Hud->totalAmountText->text; }

  Ref<InGameGoldCollectibleHud> Hud;
  std::vector<std::string> Completed;
};

TEST_F(CollectibleHudTest, AmountsAreFormatted) {
  using enum CollectibleHudBase::DisplayOption;
  const std::tuple<long long, CollectibleHudBase::DisplayOption, const char*> cases[] = {
      {999, Abbreviation, "999"},          {1000, Abbreviation, "1K"},       {1234, Abbreviation, "1.23K"},
      {1005, Abbreviation, "1.01K"},       {999'999, Abbreviation, "1000K"}, {1'234'567, Abbreviation, "1.23M"},
      {2'000'000'000, Abbreviation, "2B"}, {-1500, Abbreviation, "-1.5K"},   {1'234'567, Comma, "1,234,567"},
      {1'234'567, Dot, "1.234.567"},       {1'234'567, None, "1234567"},     {0, Dot, "0"}};
  for (const auto& [amount, option, text] : cases) EXPECT_EQ(CollectibleHudBase::FormatAmount(amount, option), text);
}

TEST_F(CollectibleHudTest, OverlappingFlightsPayOnArrivalAndThePoolShrinksAgain) {
  Send("1", 10, 3);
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
  Hud->GetObject().SetActive(false);
  EXPECT_EQ(Text(), "25");
  EXPECT_THAT(Completed, ElementsAre("1", "2"));

  Hud->GetObject().SetActive(true);
  Send("3", 300, 3);
  World->Run(3);
  EXPECT_EQ(Text(), "325");
  EXPECT_THAT(Completed, ElementsAre("1", "2", "3"));
}

}  // namespace
