#include "engine/data/RegisterComponent.h"
#include "engine/text/Terms.h"
#include "foundation/extensions/DisplayTexts.h"
#include "foundation/signals/ResourceSignals.h"
#include "meta/rewards/PlayerHealthManager.h"
#include "meta/rewards/PlayerHealthSaveData.h"
#include "ui/popups/ANoticePopup.h"

namespace {

// Shows how long the next life takes.
class NoMoreLivesPopup : public ANoticePopup {
 protected:
  void AddListeners() override {
    ANoticePopup::AddListeners();
    Signals::Get<PlayerHealthChangedByTimer>().AddListener(this, &NoMoreLivesPopup::Update);
  }
  void On_UIOPen() override {
    ANoticePopup::On_UIOPen();
    Update();
  }

 private:
  void Update() {
    const Engine::Terms& terms = Engine::Terms::Current();
    const std::chrono::seconds left(PlayerHealthManager::RemainingTime());
    basePopupController->UpdateTitleText(
        terms.Text(PlayerHealthSaveData::PlayerHealth() > 0 ? "NoMoreLives/Lives" : "NoMoreLives/Title"));
    basePopupController->UpdateContentText(
        left.count() > 0 ? Format("{}\n{}", contentString.Text(), Game::Common::ToDisplayTimeWithDay(left, -1))
                         : terms.Text("NoMoreLives/Full"));
  }

  BOOST_DESCRIBE_CLASS(NoMoreLivesPopup, (ANoticePopup), (), (), ())
};
ENGINE_COMPONENT(NoMoreLivesPopup);

}  // namespace
