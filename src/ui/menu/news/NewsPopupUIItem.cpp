/*
 * Fills one row of the news list and reports taps on it. OnItemChanged keeps its own copy of the
 * entry, and a later tap uses that copy to mark the entry as read and to dispatch it.
 */
#include "engine/assets/RegisterComponent.h"
#include "engine/text/DateForms.h"
#include "engine/text/Label.h"
#include "foundation/signals/MainMenuSignals.h"
#include "ui/menu/news/NewsData.h"
#include "ui/menu/news/NewsSaveData.h"
#include "ui/widgets/controls/GenericButton.h"

namespace {

// One row of the news list.
class NewsPopupUIItem : public OptimizedScrollViewItem {
 public:
  Ref<Engine::Label> notReadMessageText, notReadMessageDateText, readMessageText, readMessageDateText;
  Ref<Object> readMessageContainerGo;  // covers the unread look
  Ref<GenericButton> selfButton;

  void OnCreated() override { selfButton->Clicked.Add(this, &NewsPopupUIItem::OnClicked); }

  void OnItemChanged(OptimizedScrollViewItemData& data) override {
    // The cast is unchecked, so the list must hold nothing but NewsData.
    _newsData = static_cast<NewsData&>(data);
    notReadMessageText->text = readMessageText->text = _newsData.title;
    notReadMessageDateText->text = readMessageDateText->text = Engine::WriteLocalDate(_newsData.updatedAt, "dd MMM");
    // Set in both directions, so a row that gets another entry does not keep the look of the last
    // one.
    readMessageContainerGo->SetActive(NewsSaveData::IsMessageReadAlready(_newsData.id));
  }

 private:
  void OnClicked() {
    // Switches the look at once, without waiting for the list to refresh.
    readMessageContainerGo->SetActive(true);
    NewsSaveData::AddToReadMessageIds(_newsData.id);
    Signals::Get<NewsUIItemClicked>().Dispatch(std::make_shared<NewsData>(_newsData));
  }

  NewsData _newsData;

  BOOST_DESCRIBE_CLASS(NewsPopupUIItem, (OptimizedScrollViewItem),
                       (notReadMessageText, notReadMessageDateText, readMessageText, readMessageDateText,
                        readMessageContainerGo, selfButton),
                       (), ())
};
ENGINE_COMPONENT(NewsPopupUIItem);

}  // namespace
