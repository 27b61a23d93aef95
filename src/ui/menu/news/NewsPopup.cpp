/*
 * Shows the news list and, on top of it, a single message. RequestShowNewsPopup opens the popup
 * through the route, and On_UIOPen fills the list from NewsController and fits the frame to it. A
 * tapped row sends NewsUIItemClicked, which leads to ShowMessage. Closing goes in two steps, first
 * the message and then the popup.
 */
#include "ui/menu/news/NewsPopup.h"

#include <algorithm>

#include "analytics/TallymetricEventHelper.h"
#include "engine/assets/RegisterComponent.h"
#include "engine/device/OtherApplications.h"
#include "foundation/signals/MainMenuSignals.h"
#include "ui/framework/ScreenRoute.h"
#include "ui/menu/news/NewsController.h"

ENGINE_COMPONENT(TapPositionButton);
ENGINE_COMPONENT(NewsPopup);

namespace {

const ScreenRoute NewsRoute = ScreenRoute::Open<RequestShowNewsPopup>("News_Popup");

// The frame fits its rows, up to the number from which they scroll.
constexpr std::size_t FewestRows = 2, MostRows = 6;
// Used as 200 + 158 for each row. An empty list still gets two rows, 516; four rows give 832; ten
// are held at six, 1148, and scroll.
constexpr float HeightWithoutRows = 200, RowHeight = 158;
constexpr float HeightWithoutText = 330;  // of an open message

void SendNewsClick(const char* buttonName) {
  TallymetricEventHelper::SendClickEvent(GameScreenNames::NewsPopup, buttonName);
}

}  // namespace

void NewsPopup::AddListeners() {
  basePopupController->DeclineButtonClicked.Add(this, &NewsPopup::UI_Close);
  newsMessageCloseButton->Clicked.Add(this, &NewsPopup::CloseMessage);
  newsMessageBackgroundButton->Clicked.Add(this, &NewsPopup::CloseMessage);
  newsMessageHelpAndSupportButton->Clicked.Add(this, [] {
    Signals::Get<RequestShowFeedbackPopup>().Dispatch();
    SendNewsClick(ClickButtonNames::Support);
  });
  newsMessageDescriptionButton->Tapped.Add(this, &NewsPopup::OpenLinkAt);
  Signals::Get<NewsUIItemClicked>().AddListener(this, &NewsPopup::ShowMessage);
}

void NewsPopup::On_UIOPen() {
  AWindowController::On_UIOPen();
  basePopupController->Show(true, "", false);
  // A message left open the last time must not cover the list.
  newsMessageContainerGo->SetActive(false);
  // A copy of the list, whose shared pointers keep these announcements alive even if a new answer
  // replaces the controller's list meanwhile.
  const auto news = NewsController::GetNewsDatas();
  optimizedScrollRect->UpdateData(news);
  const auto rows = std::clamp<std::size_t>(news.size(), FewestRows, MostRows);
  basePopupController->UpdateContainerRect(0, HeightWithoutRows + RowHeight * static_cast<float>(rows));
}

// The back key arrives here too, and closes an open message before the list.
void NewsPopup::On_BackgroundClickClose() { newsMessageContainerGo->IsSetActive() ? CloseMessage() : UI_Close(); }

void NewsPopup::ShowMessage(const std::shared_ptr<NewsData>& news) {
  newsMessageContainerGo->SetActive(true);
  newsMessageTitleText->text = news->title;
  // The description is the content of a scroll view. Its links are read anew with its text.
  Engine::Label& description = *newsMessageDescriptionText;
  description.text = news->description;
  // The card grows with the text between two limits: a content height of 500 gives 830, 100 gives
  // the minimum of 560, and 900 gives the maximum of 1060, where the text scrolls.
  newsMessageCard->GetRect().SetHeight(std::clamp(description.ContentHeight() + HeightWithoutText, 560.0f, 1060.0f));
  // At least as tall as the view around it, so that a short text still fills it. The parent's
  // height is read after the card has been resized.
  description.GetRect().SetHeight(
      std::max(description.ContentHeight(), description.GetObject().Parent()->GetRect().Height()));
  // Back to the start, or a new message would open at the place where the last one was scrolled
  // to.
  description.GetRect().SetAnchoredY(0);
  SendNewsClick(ClickButtonNames::MessageOpen);
}

// The close button, a tap on the background and the back key all end here, and all are reported as
// the same click.
void NewsPopup::CloseMessage() {
  newsMessageContainerGo->SetActive(false);
  SendNewsClick(ClickButtonNames::ExitButton);
}

void NewsPopup::OpenLinkAt(Vec2 screenPosition) {
  const std::string& address = newsMessageDescriptionText->LinkAt(screenPosition);
  // A tap beside any link gives an empty address and does nothing. The click is reported only if
  // the address could be opened.
  if (!address.empty() && Engine::OtherApplications::Current().OpenAddress(address))
    SendNewsClick(ClickButtonNames::ClickLink);
}
