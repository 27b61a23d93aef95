#pragma once
#include <vector>

#include "ui/level/start/BoosterUIItem.h"
#include "ui/popups/ANoticePopup.h"

class LevelMission;

// What the next level asks for, how many moves it gives, and what may be taken along.
class LevelStartPopup : public ANoticePopup {
 public:
  Engine::LocalisedText levelString, movesString;
  Ref<Engine::Label> movesText;
  std::vector<Ref<Object>> goals;  // tiles; those that the level has no mission for are hidden
  Ref<BoosterUIItem> rocketBoosterUIItem, bombBoosterUIItem, colorBlasterBoosterUIItem;

 protected:
  void Confirmed() override;
  void On_UIOPen() override;

 private:
  static void ShowGoal(Object& tile, const LevelMission& mission);

  BOOST_DESCRIBE_CLASS(LevelStartPopup, (ANoticePopup),
                       (levelString, movesString, movesText, goals, rocketBoosterUIItem, bombBoosterUIItem,
                        colorBlasterBoosterUIItem),
                       (), ())
};
