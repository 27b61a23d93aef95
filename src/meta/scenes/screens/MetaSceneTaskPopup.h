/*
 * Declares a popup that shows tasks in rows copied from one template and drives a purchase through
 * callbacks from those rows. The row list is shared by the refresh, the tick-off and the star
 * handler, so its contents between openings matter. Block requests from the rows end at
 * graphicRaycaster, and the layout numbers are used by FitRows.
 */
#pragma once
#include <vector>

#include "engine/canvas/CanvasGroup.h"
#include "meta/scenes/screens/MetaSceneTaskPopupProperties.h"
#include "meta/scenes/screens/MetaSceneTaskUIItem.h"
#include "ui/framework/AWindowController.h"
#include "ui/popups/BasePopupController.h"
#include "ui/widgets/images/SlicedFilledImage.h"

// Lists the tasks that can be bought now, and ticks a task off after its purchase.
class MetaSceneTaskPopup : public AWindowController<MetaSceneTaskPopupProperties> {
 public:
  Ref<Engine::CanvasGroup> graphicRaycaster;  // takes no touches while a row is animated
  Ref<BasePopupController> basePopupController;
  Ref<Object> metaSceneTaskUIItemParent;
  // Source of the copies. It is not itself in the row list, so refreshing never fills it or
  // switches it.
  Ref<MetaSceneTaskUIItem> metaSceneTaskUIItemTemplate;
  Ref<Object> arrowGo;
  Ref<GenericButton> chestButton;
  Ref<Object> completeAllTasksButtonContainer;
  Ref<GenericButton> completeAllTasksButton;
  Ref<Engine::Label> completeAllTasksStarCountText;
  Ref<SlicedFilledImage> stageProgressBarImage;
  Ref<Engine::Label> stageProgressText;
  // Three rows give a container height of 400 + 3 * 200 = 1000.
  float heightWithoutRows = 400, rowHeight = 200;
  int mostRowsAtFullSize = 5;  // more rows are scaled down to fit the screen

  void On_BackgroundClickClose() override;

 protected:
  void AddListeners() override;
  void On_UIOPen() override;
  void On_UIClose() override;

 private:
  void OnCloseButtonClicked();
  void OnChestButtonClicked();
  void OnCompleteAllTasksButtonClicked();
  void OnMetaSceneTaskUIItemStarClicked(MetaSceneTaskUIItem& row);
  // The flag is inverted: blocking means that touches are not taken.
  void OnRequestUIScreenBlockStateChange(bool isBlocking) { graphicRaycaster->takesTouches = !isBlocking; }
  // Needs the rows from before the purchase, so it must run before any UpdateView.
  void TickOffTask(int taskId, const std::shared_ptr<MenuBlock>& menuBlock);
  void OnTaskTickedOff(const std::shared_ptr<MenuBlock>& menuBlock);
  // The flag concerns the progress bar alone; the star buttons appear without animation.
  void UpdateView(bool animateProgressBar);
  void UpdateProgressBar(bool withAnim);
  void FitRows(int count);

  // Grows to the longest list shown so far. Check that a row is active before trusting its task.
  std::vector<Ref<MetaSceneTaskUIItem>> _metaSceneTaskUIItems;

  using Base = AWindowController<MetaSceneTaskPopupProperties>;
  BOOST_DESCRIBE_CLASS(MetaSceneTaskPopup, (Base),
                       (graphicRaycaster, basePopupController, metaSceneTaskUIItemParent, metaSceneTaskUIItemTemplate,
                        arrowGo, chestButton, completeAllTasksButtonContainer, completeAllTasksButton,
                        completeAllTasksStarCountText, stageProgressBarImage, stageProgressText, heightWithoutRows,
                        rowHeight, mostRowsAtFullSize),
                       (), ())
};
