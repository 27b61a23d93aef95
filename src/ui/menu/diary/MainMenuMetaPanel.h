#pragma once
#include "engine/draw/Sprite.h"
#include "engine/text/LocalisedText.h"
#include "meta/scenes/MetaSceneMinifiedInformation.h"
#include "ui/menu/pager/AMainMenuPanelController.h"
#include "ui/widgets/scroll/OptimizedScrollRect.h"

// The diary page: a list of all scenes, kept centred on the one that the player is building.
class MainMenuMetaPanel : public AMainMenuPanelController {
 public:
  // What one row of the diary shows.
  class MainMenuMetaPanelOptimizedScrollViewItemData : public OptimizedScrollViewItemData {
   public:
    bool isForComingSoon = false;
    MetaSceneMinifiedInformation metaSceneMinifiedInformation;

    void Initialize(bool comingSoon, const MetaSceneMinifiedInformation& information) {
      isForComingSoon = comingSoon;
      metaSceneMinifiedInformation = information;
    }
  };

  Ref<Object> comingSoonGo;  // covers the list while the meta game is off
  Ref<OptimizedScrollRect> optimizedScrollRect;
  Engine::LocalisedText comingSoonLocalizedText;
  Engine::Sprite comingSoonSceneSprite;

 protected:
  void AddListeners() override;
  void OnLoadingCompleted() override;
  void On_UIOPen() override;
  void OnMainMenuSelectedIndexChanged(bool withNavigationButton) override;

 private:
  void UpdateView();

  BOOST_DESCRIBE_CLASS(MainMenuMetaPanel, (AMainMenuPanelController),
                       (comingSoonGo, optimizedScrollRect, comingSoonLocalizedText, comingSoonSceneSprite), (), ())
};
