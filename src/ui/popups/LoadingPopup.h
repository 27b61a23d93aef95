#pragma once
#include <string>
#include <vector>

#include "ui/framework/AWindowController.h"

// A spinner with a time limit.
class LoadingWheel {
 public:
  float rotateSpeed = 220;  // degrees a second
  Ref<Object> loadingCircleTransform;

  BOOST_DESCRIBE_CLASS(LoadingWheel, (), (rotateSpeed, loadingCircleTransform), (), ())

 protected:
  void StartTurning();
  void StopTurning() { _isActive = false; }
  bool Turn(float safetyMaxVisibleTime);  // true when the time is over

 private:
  bool _isActive = false;
  float _visibleTime = 0;
};

// Covers the game while it waits for the backend or for content.
class LoadingPopup : public AWindowController<>, public LoadingWheel {
 public:
  static inline std::vector<std::string> LoadingRequesters;

  float safetyMaxVisibleTime = 8;

  void OnFrame() override;
  void OnDestroyed() override;

 protected:
  void On_UIOPen() override;
  void On_UIClose() override { StopTurning(); }

 private:
  BOOST_DESCRIBE_CLASS(LoadingPopup, (AWindowController<>, LoadingWheel), (safetyMaxVisibleTime), (), ())
};

// A spinner inside another window. It hides itself after the time limit.
class NestedLoadingPopup : public Component, public LoadingWheel {
 public:
  float safetyMaxVisibleTime = 10;

  void OnEnabled() override { StartTurning(); }
  void OnDisabled() override { StopTurning(); }
  void OnFrame() override;

 private:
  BOOST_DESCRIBE_CLASS(NestedLoadingPopup, (Component, LoadingWheel), (safetyMaxVisibleTime), (), ())
};
