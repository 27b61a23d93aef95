/*
 * Lets the player log in to the social network inside the game, and shows the code for other
 * devices. In the popup, a click on a person or an accepted code sets _chosen and closes the
 * window, and On_UIClose hands _chosen to the callback in the properties. Closing it in another
 * way hands over an empty id. A separate component shows the player's own device code and hides
 * its row while there is none.
 */
#include "social/network/SocialLoginPopup.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/TextField.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "foundation/signals/MainMenuSignals.h"
#include "foundation/signals/ScreenSignals.h"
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
  Ref<Object> frame, deviceCode;  // the row of the code is shown while there can be another device
  Ref<Engine::TextField> codeField;
  Ref<GenericButton> codeButton;
  Engine::LocalisedText wrongCode;

 protected:
  void AddListeners() override {
    basePopupController->DeclineButtonClicked.Add(this, &UIWindow::UI_Close);
    const auto& known = LocalSocialNetwork::Current().People();
    for (std::size_t i = 0; i < people.size(); ++i) {
      // The rows are fixed, so the spare ones are hidden: with five rows and three people, rows 3
      // and 4 are switched off. People beyond the last row are not offered.
      people[i]->GetObject().SetActive(i < known.size());
      if (i >= known.size()) continue;
      people[i]->Show(known[i]);
      people[i]->button->Clicked.Add(this, [this, id = known[i].id] {
        _chosen = id;
        UI_Close();
      });
    }
    codeButton->Clicked.Add(this, [this] {
      _chosen = LocalSocialNetwork::Current().UseDeviceCode(codeField->Text());
      // A wrong code leaves the popup open and _chosen empty, so closing it afterwards reports
      // that nobody was chosen.
      if (_chosen.empty()) return ShowInfoDialog(wrongCode.Text());
      UI_Close();
    });
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    basePopupController->Show(true, "", false);
    // Without this, a choice from an earlier opening would be reported when the popup is closed
    // without a new one.
    _chosen.clear();
    codeField->SetText("");
    // The frame is resized just when the row changes its state, or each opening would change it
    // again. With a frame of 600 and a row of 80, hiding the row gives 520, and the next opening
    // leaves it at 520.
    if (const bool hasRow = LocalSocialNetwork::HasOtherDevices(); hasRow != deviceCode->IsSetActive()) {
      const float height = deviceCode->GetRect().Height();
      frame->GetRect().SetHeight(frame->GetRect().Height() + (hasRow ? height : -height));
      deviceCode->SetActive(hasRow);
    }
  }

  void On_UIClose() override {
    AWindowController::On_UIClose();
    // The callback is moved out of the properties before it runs, so they no longer hold it or
    // what it has captured.
    std::exchange(Properties().OnChosen, {})(_chosen);
  }

 private:
  std::string _chosen;

  using Base = AWindowController<SocialLoginPopupProperties>;
  BOOST_DESCRIBE_CLASS(SocialLoginPopup, (Base),
                       (basePopupController, people, frame, deviceCode, codeField, codeButton, wrongCode), (), ())
};
ENGINE_COMPONENT(SocialLoginPopup);

// Shows the code that the player types on another device, while logged in.
class SocialDeviceCode : public Component {
 public:
  Ref<Object> row;
  Ref<Engine::Label> label;
  Engine::LocalisedText text;

  // The signal runs the same code as enabling does, so a code that has changed while the row's
  // component is enabled is shown as well.
  void OnCreated() override { Signals::Get<UpdateOptionsPopup>().AddListener(this, &SocialDeviceCode::OnEnabled); }
  void OnEnabled() override {
    const std::string code = LocalSocialNetwork::Current().DeviceCode();
    row->SetActive(!code.empty());
    label->text = Engine::Replace(text.Text(), "{[CODE]}", code);
  }

 private:
  BOOST_DESCRIBE_CLASS(SocialDeviceCode, (Component), (row, label, text), (), ())
};
ENGINE_COMPONENT(SocialDeviceCode);

const ScreenRoute SocialLoginRoute = ScreenRoute::Open<RequestShowSocialLoginPopup>("SocialLoginPopup");

}  // namespace
