#include "engine/assets/RegisterComponent.h"
#include "player/GlobalSaveData.h"
#include "ui/level/start/ALevelStartPopup.h"
#include "ui/widgets/controls/GenericButton.h"

namespace {

// The start popup of a bonus level, which has no goals and takes no boosters.
class BonusLevelStartPopup : public ALevelStartPopup {
 public:
  Ref<GenericButton> bonusLevelPlayButton;

 protected:
  void AddListeners() override {
    ALevelStartPopup::AddListeners();
    bonusLevelPlayButton->Clicked.Add(this, &BonusLevelStartPopup::OnClickedPlayButton);
  }

  // The board would place and spend what was selected for the level before.
  void On_UIOPen() override {
    ALevelStartPopup::On_UIOPen();
    GlobalSaveData::RocketBooster.Deselect();
    GlobalSaveData::BombBooster.Deselect();
    GlobalSaveData::ColorBlasterBooster.Deselect();
  }

 private:
  BOOST_DESCRIBE_CLASS(BonusLevelStartPopup, (ALevelStartPopup), (bonusLevelPlayButton), (), ())
};
ENGINE_COMPONENT(BonusLevelStartPopup);

}  // namespace
