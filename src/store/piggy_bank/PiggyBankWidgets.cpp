/*
 * Implements the widgets of the piggy bank popup: the price button, the fill bar and the figure.
 * The button switches sprite and label together with its interactable state. The figure needs Init
 * before UpdateCoins, which turns an amount into a state and shows the images of that state.
 */
#include "store/piggy_bank/PiggyBankWidgets.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Text.h"
#include "engine/text/DateForms.h"
#include "store/purchases/StoreUtils.h"
#include "ui/widgets/images/ImageExtensions.h"

ENGINE_COMPONENT(IAPPriceButton);
ENGINE_COMPONENT(ImagedProgressBar);
ENGINE_COMPONENT(PiggyBankObject);
ENGINE_COMPONENT(PiggyBankObjectWithAmount);

std::string IAPPriceButton::DecidePrice(float price, const std::string& currencyCode) {
  // Writing 0.5 in the local format gives a text such as "0,5", whose second character is the
  // decimal mark. A price text of "4.99" in USD then becomes "4,99$".
  const std::string decimalMark = Engine::WriteLocalNumber(0.5).substr(1, 1);
  return Engine::Replace(StoreUtils::GetPriceText(price), ".", decimalMark) + ConvertCurrencyCodeToSymbol(currencyCode);
}

std::string IAPPriceButton::ConvertCurrencyCodeToSymbol(const std::string& currencyCode) {
  // A code without a symbol here is shown unchanged, for example "EUR".
  return currencyCode == "USD" ? "$" : currencyCode == "TRY" ? "TL" : currencyCode;
}

void IAPPriceButton::SetButtonPrice(float price, const std::string& currencyCode, bool isAvailable) {
  SetInteractable(isAvailable);
  enabledText->text = disabledText->text = DecidePrice(price, currencyCode);
}

void IAPPriceButton::SetInteractable(bool interactable) {
  button->interactable = interactable;
  buttonImage->sprite = interactable ? enabledSprite : disabledSprite;
  enabledText->GetObject().SetActive(interactable);
  disabledText->GetObject().SetActive(!interactable);
}

void ImagedProgressBar::SetFill(float fillTarget, bool isInstant) {
  // A running tween would otherwise overwrite the new fill.
  _fillTween.Kill();
  if (isInstant)
    image->SetFillAmount(fillTarget);
  else
    _fillTween = Game::Common::DOFillAmount(*image, fillTarget, duration).SetEase(ease).BindTo(this);
}

void PiggyBankObject::Init(std::int64_t minBreakable, std::int64_t maxBreakable) {
  _minBreakable = minBreakable;
  _maxBreakable = maxBreakable;
}

PiggyBankObjectState PiggyBankObject::DecideState(std::int64_t amount) const {
  using enum PiggyBankObjectState;
  // With limits of 1000 and 3000, 999 is BeforeMin, 1000 is AfterMin and 3000 is Max. Equal limits
  // leave no room for AfterMin.
  return amount < _minBreakable ? BeforeMin : amount < _maxBreakable ? AfterMin : Max;
}

void PiggyBankObject::UpdateCoins(std::int64_t amount) {
  State = DecideState(amount);
  const auto show = [this](const std::vector<Ref<Engine::Image>>& images, PiggyBankObjectState state) {
    for (const Ref<Engine::Image>& image : images) image->GetObject().SetActive(State == state);
  };
  show(v1Images, PiggyBankObjectState::BeforeMin);
  show(v2Images, PiggyBankObjectState::AfterMin);
  show(v3Images, PiggyBankObjectState::Max);
}

void PiggyBankObjectWithAmount::UpdateCoins(std::int64_t amount) {
  // The base call comes first because it sets the State that is read next.
  PiggyBankObject::UpdateCoins(amount);
  bestValueImage->GetObject().SetActive(State == PiggyBankObjectState::Max);
}
