#pragma once
#include "engine/tween/Tween.h"
#include "foundation/constants/Constants.h"
#include "ui/menu/pager/MainMenuScrollRect.h"

// The pager of the main menu. After a drag or a navigation request it snaps to exactly one page.
class MainMenuScrollLayer : public Component {
 public:
  static constexpr int PageCount = Game::Common::Constants::GetNavigationMenuItemCount();
  static constexpr int MiddleIndex = PageCount / 2;

  Ref<MainMenuScrollRect> menuScrollRect;

  int SelectedIndex() const { return _selectedIndex; }  // -1 until the remote config has loaded
  void ChangeScrollable(bool isScrollable) { menuScrollRect->ChangeScrollEnableState(isScrollable); }

  void OnCreated() override;

 private:
  static constexpr float PositionOf(int index) { return static_cast<float>(index) / (PageCount - 1); }

  void OnLoadingCompleted();
  void OnDragBegin();
  void OnDragEnded(float velocity);
  void OnScrollValueChanged(float value);
  void OnNavigationRequested(int index, bool isInstant);
  void StopMotion();
  void ReArrangeScrolls(bool isInstant, bool withButton);
  int FindTargetPage() const;
  void OnSnapFinished();

  Engine::Tween _snap;
  float _scrollLastXValue = 0, _scrollVelocityX = 0;
  int _selectedIndex = -1;
  bool _canAcceptScrollMoves = true;

  BOOST_DESCRIBE_CLASS(MainMenuScrollLayer, (Component), (menuScrollRect), (), ())
};
