/*
 * Puts a news button on the home page without the page knowing about it. A static HomePageElement
 * registers the button's slot and asset, and NewsController supplies the data. When news is
 * fetched or the read count changes, the button checks again whether it should be shown. A tap
 * only sends a signal, which opens the popup.
 */
#include <algorithm>

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/text/Label.h"
#include "events/framework/AEventButton.h"
#include "foundation/signals/MainMenuSignals.h"
#include "ui/menu/floating/HomePageElement.h"
#include "ui/menu/news/NewsController.h"
#include "ui/menu/news/NewsData.h"
#include "ui/menu/news/NewsSaveData.h"

namespace {

// The floating button that opens the news. It is shown while there are announcements.
class NewsButton : public AEventButton {
 public:
  Ref<Engine::Label> newsCountText;
  Ref<Object> unReadMessageContainerGo;

  bool CanBeShown() const override { return !NewsController::GetNewsDatas().empty(); }

 protected:
  void AddListeners() override {
    Signals::Get<NewsDataFetched>().AddListener(this, &NewsButton::CheckForShow);
    Signals::Get<NewsDataReadCountChanged>().AddListener(this, &NewsButton::CheckForShow);
  }

  void OnGenericButtonClicked() override {
    Signals::Get<RequestShowNewsPopup>().Dispatch();
    TallymetricEventHelper::SendClickEvent(GameScreenNames::MainMenu, ClickButtonNames::NewsButton);
  }

  void UpdateView() override {
    const auto& all = NewsController::GetNewsDatas();
    // One unread announcement is enough for both marks. With an empty list the result is false.
    const bool hasUnread = std::any_of(all.begin(), all.end(),
                                       [](const auto& news) { return !NewsSaveData::IsMessageReadAlready(news->id); });
    // Counts all announcements, not the unread ones: with five in the list and two unread, it says
    // 5.
    newsCountText->text = Engine::ToText(all.size());
    unReadMessageContainerGo->SetActive(hasUnread);
    ChangeExclamationSignState(hasUnread);
  }

 private:
  BOOST_DESCRIBE_CLASS(NewsButton, (AEventButton), (newsCountText, unReadMessageContainerGo), (), ())
};
ENGINE_COMPONENT(NewsButton);

// Registered as the program starts, by the constructor of this constant. Nothing else refers to it
// by name, so removing it would take the button off the page.
const HomePageElement NewsButtonElement({HomeSlot::RightColumn, "menu/NewsButton"});

}  // namespace
