#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/images/SlicedFilledImage.h"

// A buy button that shows a store price, and another text while it is disabled.
class IAPPriceButton : public Component {
 public:
  Ref<GenericButton> button;
  Ref<Engine::Image> buttonImage;
  Engine::Sprite disabledSprite, enabledSprite;
  Ref<Engine::Label> disabledText, enabledText;

  static std::string DecidePrice(float price, const std::string& currencyCode);
  static std::string ConvertCurrencyCodeToSymbol(const std::string& currencyCode);

  GenericButton& Button() const { return *button; }
  void SetButtonPrice(float price, const std::string& currencyCode, bool isAvailable);
  void SetInteractable(bool interactable);

 private:
  BOOST_DESCRIBE_CLASS(IAPPriceButton, (Component),
                       (button, buttonImage, disabledSprite, enabledSprite, disabledText, enabledText), (), ())
};

// A bar whose fill can be tweened.
class ImagedProgressBar : public Component {
 public:
  float duration = 0.5f;
  Engine::Ease ease;
  Ref<SlicedFilledImage> image;

  void SetFill(float fillTarget, bool isInstant);

 private:
  Engine::Tween _fillTween;
  BOOST_DESCRIBE_CLASS(ImagedProgressBar, (Component), (duration, ease, image), (), ())
};

enum class PiggyBankObjectState { BeforeMin, AfterMin, Max };

// The figure of the piggy bank, with one group of images for each state of its content.
class PiggyBankObject : public Component {
 public:
  std::vector<Ref<Engine::Image>> v1Images, v2Images, v3Images;
  PiggyBankObjectState State = PiggyBankObjectState::BeforeMin;

  void Init(std::int64_t minBreakable, std::int64_t maxBreakable);
  virtual void UpdateCoins(std::int64_t amount);
  PiggyBankObjectState DecideState(std::int64_t amount) const;

 private:
  std::int64_t _minBreakable = 0, _maxBreakable = 0;
  BOOST_DESCRIBE_CLASS(PiggyBankObject, (Component), (v1Images, v2Images, v3Images), (), ())
};

// The figure with its amount and a mark for a full jar.
class PiggyBankObjectWithAmount : public PiggyBankObject {
 public:
  Ref<Engine::Image> bestValueImage;
  Ref<Engine::Label> amountText;

  void UpdateCoins(std::int64_t amount) override;
  void SetAmount(std::int64_t amount) { amountText->text = Engine::ToText(amount); }

 private:
  BOOST_DESCRIBE_CLASS(PiggyBankObjectWithAmount, (PiggyBankObject), (bestValueImage, amountText), (), ())
};
