#include "social/network/SocialLoginPopup.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/services/AuthenticationsManager.h"
#include "social/network/LocalSocialNetwork.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/popups/BasePopupController.h"

namespace {

// One person to choose.
class SocialLoginPerson : public Component {
 public:
  Ref<GenericButton> button;
  Ref<Engine::Image> picture;
  Ref<Engine::Label> nameText;

  void Show(const LocalSocialNetwork::Person& person) {
    nameText->text = person.name;
    picture->sprite = Engine::Sprite::Find("social/" + person.id);
  }

 private:
  BOOST_DESCRIBE_CLASS(SocialLoginPerson, (Component), (button, picture, nameText), (), ())
};
ENGINE_COMPONENT(SocialLoginPerson);

// Asks the player who they are in the social network inside the game.
class SocialLoginPopup : public AWindowController<SocialLoginPopupProperties> {
 public:
  Ref<BasePopupController> basePopupController;
  std::vector<Ref<SocialLoginPerson>> people;

 protected:
  void AddListeners() override {
    basePopupController->DeclineButtonClicked.Add(this, &UIWindow::UI_Close);
    const auto& known = LocalSocialNetwork::Current().People();
    for (std::size_t i = 0; i < people.size(); ++i) {
      people[i]->GetObject().SetActive(i < known.size());
      if (i >= known.size()) continue;
      people[i]->Show(known[i]);
      people[i]->button->Clicked.Add(this, [this, id = known[i].id] {
        _chosen = id;
        UI_Close();
      });
    }
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    basePopupController->Show(true, "", false);
    _chosen.clear();
  }

  void On_UIClose() override {
    AWindowController::On_UIClose();
    std::exchange(Properties().OnChosen, {})(_chosen);
  }

 private:
  std::string _chosen;

  using Base = AWindowController<SocialLoginPopupProperties>;
  BOOST_DESCRIBE_CLASS(SocialLoginPopup, (Base), (basePopupController, people), (), ())
};
ENGINE_COMPONENT(SocialLoginPopup);

const ScreenRoute SocialLoginRoute = ScreenRoute::Open<RequestShowSocialLoginPopup>("SocialLoginPopup");

}  // namespace
