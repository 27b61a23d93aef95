#pragma once
#include <string>

#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/tween/Tween.h"
#include "ui/level/lose/ALoseContent.h"

// Tells how many moves of a bonus level would stay unused. The quit popup shows it by itself, outside the chain.
class QuitBonusLevelContent : public ALoseContent {
 public:
  Ref<Engine::Label> message, messageCountOuter, messageCountInner;
  Engine::LocalisedText bonusLevelMessage;

  void Configure();

  std::string ConfirmationYesClickButtonName() const override { return ClickButtonNames::ConfirmationYesBonusLevel; }
  bool CanBeShown() const override;
  Engine::Sequence PrepareAndShow() override { return {}; }

 protected:
  Engine::Sequence Show(int) override { return {}; }

 private:
  BOOST_DESCRIBE_CLASS(QuitBonusLevelContent, (ALoseContent),
                       (message, messageCountOuter, messageCountInner, bonusLevelMessage), (), ())
};
