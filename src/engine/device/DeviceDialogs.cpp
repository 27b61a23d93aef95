/*
 * Fills in three dialogs on each frame from the services behind them: a purchase in the local
 * store, a placeholder ad and an alert. The dialogs keep no result themselves; buttons and the
 * back key hand the player's choice straight to the service. Only the ad dialog has a state of its
 * own, the time at which it was shown.
 */
#include <algorithm>
#include <cmath>
#include <cstdio>

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/RectTransform.h"
#include "engine/device/Ads.h"
#include "engine/device/Alert.h"
#include "engine/device/DeviceOverlay.h"
#include "engine/device/ProductStore.h"
#include "engine/frame/Time.h"
#include "engine/text/Label.h"

namespace Engine {

namespace {

constexpr int BeforeTheGame = -2000;  // A dialog takes the back key before the game's screens see it.

// Asks the player to confirm or cancel a purchase in the local store.
class StoreDialog : public Component {
 public:
  static constexpr int Order = BeforeTheGame;

  Ref<Label> title, price;

  void Confirm() { ProductStore::Current().Answer(true); }
  void Cancel() { ProductStore::Current().Answer(false); }

  void OnFrame() override {
    const StoreProduct* product = ProductStore::Current().ProductAwaitingAnswer();
    if (!product) return;
    char number[64];
    // Two decimals are kept, so 4.5 shows as 4.50. A text longer than the buffer would be cut, not
    // overrun it.
    std::snprintf(number, sizeof(number), "%.2f", product->price);
    title->text = product->title;
    price->text = Format("{} {}", std::string(number), product->currency);
    // This comes last, so product is not read after the purchase has been answered.
    if (TakeBackKey()) Cancel();
  }

 private:
  BOOST_DESCRIBE_CLASS(StoreDialog, (Component), (title, price, Confirm, Cancel), (), ())
};
ENGINE_COMPONENT(StoreDialog);

// Plays the placeholder of a rewarded ad. When it has run to its end, closing it claims the reward, too.
class AdDialog : public Component {
 public:
  static constexpr int Order = BeforeTheGame;

  float duration = 3;  // seconds
  Ref<Object> progress, claimButton;
  Ref<Label> countdown;

  void Claim() { Ads::Current().Finish(true); }
  void Close() { Ads::Current().Finish(Played() >= duration); }

  // Each showing starts from zero. Unscaled time lets the ad run on while the game's time is
  // slowed or stopped.
  void OnEnabled() override { _start = Time::UnscaledNow(); }
  void OnFrame() override {
    const float played = Played();
    progress->GetRect().SetAnchors({0, 0}, {played / duration, 1});
    // Rounded up, so 1.2 s of 3 shows 2, and the text is empty only at the end.
    countdown->text = played < duration ? ToText(static_cast<int>(std::ceil(duration - played))) : "";
    claimButton->SetActive(played >= duration);
    if (TakeBackKey()) Close();
  }

 private:
  // Capped at duration, so the bar stops at full width and the comparisons with duration turn true
  // exactly at the end.
  float Played() const { return std::min(static_cast<float>(Time::UnscaledNow() - _start), duration); }

  double _start = 0;
  BOOST_DESCRIBE_CLASS(AdDialog, (Component), (duration, progress, claimButton, countdown, Claim, Close), (), ())
};
ENGINE_COMPONENT(AdDialog);

// Shows the current alert. The back key closes it only where one of the choices is free of consequences.
class AlertDialog : public Component {
 public:
  static constexpr int Order = BeforeTheGame;

  Ref<Label> title, text;
  Ref<Object> buttons;

  void ChooseFirst() { Alert::Current().Choose(0); }
  void ChooseSecond() { Alert::Current().Choose(1); }
  void ChooseThird() { Alert::Current().Choose(2); }

  void OnFrame() override {
    // Taken before the checks, so the press is kept from the game even when this alert ignores it.
    const bool isBackKeyPressed = TakeBackKey();
    const Alert::Content* content = Alert::Current().Shown();
    if (!content) return;
    if (isBackKeyPressed && content->backKeyChoice >= 0)
      return Alert::Current().Choose(static_cast<std::size_t>(content->backKeyChoice));
    title->text = content->title;
    text->text = content->text;
    // A content height of 300 gives 780; 50 gives 530, raised to 600; 700 gives 1180, cut to 980.
    text->GetObject().Parent()->GetRect().SetHeight(
        std::clamp(text->ContentHeight() + HeightWithoutText, 600.0f, 980.0f));
    buttons->GetTransform().SetLocalScale(content->choices.size() < 3 ? 1.3f : 1);
    // There are three button objects; those without a choice are hidden and their labels left
    // alone.
    for (std::size_t i = 0; i < 3; ++i) {
      Object& button = buttons->Child(static_cast<int>(i));
      const bool isOffered = i < content->choices.size();
      button.SetActive(isOffered);
      if (isOffered) button.Find("label")->Get<Label>()->text = content->choices[i].label;
    }
  }

 private:
  static constexpr float HeightWithoutText = 480;

  BOOST_DESCRIBE_CLASS(AlertDialog, (Component), (title, text, buttons, ChooseFirst, ChooseSecond, ChooseThird), (), ())
};
ENGINE_COMPONENT(AlertDialog);

}  // namespace

}  // namespace Engine
