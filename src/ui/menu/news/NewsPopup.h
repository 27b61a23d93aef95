#pragma once
#include "engine/canvas/Pointer.h"
#include "ui/framework/AWindowController.h"
#include "ui/menu/news/NewsData.h"
#include "ui/popups/BasePopupController.h"
#include "ui/widgets/scroll/OptimizedScrollRect.h"

// Reports where on the screen its object was tapped, which a plain button does not.
class TapPositionButton : public Component, public Engine::ClickHandler {
 public:
  Event<Vec2> Tapped;
  void OnPointerClick(Engine::PointerEvent& event) override { Tapped.Raise(event.position); }

  BOOST_DESCRIBE_CLASS(TapPositionButton, (Component), (), (), ())
};

// Lists the announcements, and shows the one that is tapped in a message view on top of the list.
class NewsPopup : public AWindowController<> {
 public:
  Ref<BasePopupController> basePopupController;
  Ref<OptimizedScrollRect> optimizedScrollRect;
  Ref<Object> newsMessageContainerGo, newsMessageCard;
  Ref<Engine::Label> newsMessageTitleText, newsMessageDescriptionText;
  Ref<TapPositionButton> newsMessageDescriptionButton;
  Ref<GenericButton> newsMessageCloseButton, newsMessageBackgroundButton, newsMessageHelpAndSupportButton;

  void On_BackgroundClickClose() override;

 protected:
  void AddListeners() override;
  void On_UIOPen() override;

 private:
  void ShowMessage(const std::shared_ptr<NewsData>& news);
  void CloseMessage();
  void OpenLinkAt(Vec2 screenPosition);

  BOOST_DESCRIBE_CLASS(NewsPopup, (AWindowController<>),
                       (basePopupController, optimizedScrollRect, newsMessageContainerGo, newsMessageCard,
                        newsMessageTitleText, newsMessageDescriptionText, newsMessageDescriptionButton,
                        newsMessageCloseButton, newsMessageBackgroundButton, newsMessageHelpAndSupportButton),
                       (), ())
};
