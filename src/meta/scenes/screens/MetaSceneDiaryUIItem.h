/*
 * Declares a diary row that carries the widgets for several looks of a scene side by side. A scene
 * reaches the row either from the scroll view through OnItemChanged or from a list that calls
 * Initialize. UpdateView and the button handlers take no scene argument, so they depend on what
 * the row has stored.
 */
#pragma once
#include "engine/canvas/CanvasGroup.h"
#include "engine/text/Label.h"
#include "meta/scenes/MetaSceneMinifiedInformation.h"
#include "ui/widgets/controls/GenericButton.h"
#include "ui/widgets/images/SlicedFilledImage.h"
#include "ui/widgets/scroll/OptimizedScrollViewItem.h"

namespace UI::Panels::MetaScene {

// One row of the diary: a scene that is completed, current or locked, or the coming-soon row.
class MetaSceneDiaryUIItem : public OptimizedScrollViewItem {
 public:
  Ref<Engine::CanvasGroup> canvasGroup;
  Ref<Object> sceneImageContainerForUnlocked;
  Ref<Engine::Image> sceneImage, lockedSceneImage;
  // The coming-soon row has its own, lower height: 200 against 360.
  float sceneImageHeight = 360, comingSoonSceneImageHeight = 200;
  Ref<Engine::Label> indexText, completedIndexText, lockedIndexText;
  // A title can be stacked from three labels. Only the inner one is missing from Notes, so code
  // that writes a title must allow for unbound middle and outer labels.
  Ref<Engine::Label> titleInnerSkewText, titleMidSkewText, titleOuterSkewText;
  Ref<Engine::Label> lockedTitleInnerSkewText, lockedTitleMidSkewText, lockedTitleOuterSkewText;

  Ref<Object> progressGo, completedGo, lockedGo;
  Ref<SlicedFilledImage> progressImage;
  Ref<Engine::Label> progressText;
  Ref<GenericButton> viewButton, goButton;
  Ref<Object> lockedStageBg, lockedText, lockedIcon, comingSoonInfoText;

  // A title whose material draws its outline needs only one layer.
  static constexpr Engine::Note Notes[] = {{"titleMidSkewText", Engine::MayBeUnbound},
                                           {"titleOuterSkewText", Engine::MayBeUnbound},
                                           {"lockedTitleMidSkewText", Engine::MayBeUnbound},
                                           {"lockedTitleOuterSkewText", Engine::MayBeUnbound}};

  void OnItemChanged(OptimizedScrollViewItemData& data) override;
  void UpdateView();

  // For lists that bind their rows themselves.
  using OptimizedScrollViewItem::Initialize;
  // Without the using-declaration above, this overload would hide every Initialize of the base
  // class.
  void Initialize(const MetaSceneMinifiedInformation& information, int index);

  void OnCreated() override;

 private:
  void OnViewButtonClicked();
  void OnGoButtonClicked();

  // Held by value, so the row does not depend on the lifetime of the object passed to Initialize.
  MetaSceneMinifiedInformation _information;
  int _index = 0;

  // A new widget must be added to this list to be visible to reflection. The scene and index are
  // left out, as they are runtime state.
  BOOST_DESCRIBE_CLASS(MetaSceneDiaryUIItem, (OptimizedScrollViewItem),
                       (canvasGroup, sceneImageContainerForUnlocked, sceneImage, lockedSceneImage, sceneImageHeight,
                        comingSoonSceneImageHeight, indexText, completedIndexText, lockedIndexText, titleInnerSkewText,
                        titleMidSkewText, titleOuterSkewText, lockedTitleInnerSkewText, lockedTitleMidSkewText,
                        lockedTitleOuterSkewText, progressGo, completedGo, lockedGo, progressImage, progressText,
                        viewButton, goButton, lockedStageBg, lockedText, lockedIcon, comingSoonInfoText),
                       (), ())
};

}  // namespace UI::Panels::MetaScene
