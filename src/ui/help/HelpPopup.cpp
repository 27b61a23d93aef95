#include <algorithm>

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/Layouts.h"
#include "engine/canvas/ScrollView.h"
#include "engine/data/Record.h"
#include "engine/text/Label.h"
#include "foundation/signals/Signals.h"
#include "foundation/utils/Lists.h"
#include "sdk/adapters/HelpshiftClient.h"
#include "sdk/core/MarketingSDK.h"
#include "sdk/core/consent/DataCollectionManager.h"
#include "ui/framework/AWindowController.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/popups/BasePopupController.h"

namespace {

// A question of the help. A tap opens or closes its answer.
class HelpQuestion : public Component {
 public:
  std::string term;               // of the question; the answer has the same term with "Answer" at its end
  std::vector<std::string> tags;  // the problems that this answer helps with
  Ref<GenericButton> button;
  Ref<Engine::Label> questionText, answerText;
  Ref<Object> answer, arrow;

  void OnCreated() override {
    questionText->term = term;
    answerText->term = term + "Answer";
    button->Clicked.Add(this, [this] { SetOpen(!answer->IsSetActive()); });
    SetOpen(false);
  }

  void SetOpen(bool isOpen) {
    answer->SetActive(isOpen);
    arrow->GetTransform().SetLocalAngle(isOpen ? 180 : 0);
  }

 private:
  BOOST_DESCRIBE_CLASS(HelpQuestion, (Component), (term, tags, button, questionText, answerText, answer, arrow), (), ())
};
ENGINE_COMPONENT(HelpQuestion);

class HelpPopupProperties : public WindowProperties {
 public:
  explicit HelpPopupProperties(std::string topic = {}) : topic(std::move(topic)) {}
  std::string topic;  // the name of a question or section, or a tag; empty for the whole help
};
struct RequestShowHelpPopup : ASignal<std::string> {};  // topic

// Answers the usual questions about the game.
class HelpPopup : public AWindowController<HelpPopupProperties> {
 public:
  Ref<BasePopupController> basePopupController;
  Ref<Engine::ScrollView> scrollView;
  Ref<GenericButton> consentButton;  // changes the answer to the consent question

 protected:
  void AddListeners() override {
    basePopupController->DeclineButtonClicked.Add(this, &HelpPopup::UI_Close);
    consentButton->Clicked.Add(this, [] { MarketingSDK::DataCollectionManager().ChangeConsent("help"); });
  }

  void On_UIOPen() override {
    AWindowController::On_UIOPen();
    basePopupController->Show(true, "", false);
    consentButton->GetObject().SetActive(DataCollectionManager::GDPRApplies());
    Object& rows = *scrollView->content;
    const Object* shown = nullptr;
    for (int i = 0; i < rows.ChildCount(); ++i) {
      Object& row = rows.Child(i);
      HelpQuestion* question = row.Get<HelpQuestion>();
      const std::string& topic = Properties().topic;
      const bool isMeant = row.Name() == topic || (question && Game::Common::Contains(question->tags, topic));
      if (question) question->SetOpen(isMeant);
      if (isMeant) shown = &row;
    }
    Engine::Layouts::Current().Rebuild(scrollView->GetObject());
    const float top = shown ? -shown->GetRect().LocalPosition().y - shown->GetRect().Height() / 2 : 0;
    const float bottom = std::max(scrollView->ContentSize().y - scrollView->ViewportSize().y, 0.0f);
    rows.GetRect().SetAnchoredY(std::clamp(top, 0.0f, bottom));
  }

 private:
  using Base = AWindowController<HelpPopupProperties>;
  BOOST_DESCRIBE_CLASS(HelpPopup, (Base), (basePopupController, scrollView, consentButton), (), ())
};
ENGINE_COMPONENT(HelpPopup);

const ScreenRoute HelpRoute = ScreenRoute::Open<RequestShowHelpPopup>(
    "HelpPopup", [](const std::string& topic) { return std::make_shared<HelpPopupProperties>(topic); });

// Shows the help inside the game. There is nobody to talk to, so a conversation opens the answer to its problem.
class LocalHelpshiftClient : public HelpshiftClient {
 public:
  void ShowConversation(const ScreenOptions& options) override {
    HelpshiftClient::ShowConversation(options);
    Open(options.tags.empty() ? "" : options.tags.front());
  }
  void ShowFAQs(const ScreenOptions& options) override {
    HelpshiftClient::ShowFAQs(options);
    Open("");
  }
  void ShowFAQSection(const std::string& sectionId, const ScreenOptions& options) override {
    HelpshiftClient::ShowFAQSection(sectionId, options);
    Open(sectionId);
  }
  void ShowSingleFAQ(const std::string& faqId, const ScreenOptions& options) override {
    HelpshiftClient::ShowSingleFAQ(faqId, options);
    Open(faqId);
  }

 private:
  static void Open(const std::string& topic) { Signals::Get<RequestShowHelpPopup>().Dispatch(topic); }
};

const Engine::RegisterKind<HelpshiftClient, LocalHelpshiftClient> localHelp("Local");

}  // namespace
