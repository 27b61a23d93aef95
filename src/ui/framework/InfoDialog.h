#pragma once
#include <string>

#include "engine/canvas/CanvasGroup.h"
#include "engine/text/Label.h"
#include "engine/tween/Tween.h"
#include "foundation/Names.h"

// A short message that floats up and fades. A later one takes its place, but of two that come at once, such as from
// both team events when the player leaves the team, the second waits.
class InfoDialog : public Component {
 public:
  Vec2 targetPosition, initialOffset;
  float scaleDuration = 0.1f, animationDuration = 2, stayDuration = 1, fadeDuration = 0.75f;
  float readingDuration = 1.5f;  // how long a message stays at least when a window opens below it
  Ref<Engine::CanvasGroup> infoMessagePanel;
  Ref<Engine::Label> infoMessageTextOuter, infoMessageTextInner;

  void ShowInfoMessage(const std::string& message);
  // Called when a window opens, because the message covers it. It ends as soon as it can have been read.
  void MakeRoom();

 private:
  void End();

  Engine::Sequence _tween;
  std::string _message, _next;
  std::int64_t _shownInFrame = -1;
  double _shownAt = 0;
  BOOST_DESCRIBE_CLASS(InfoDialog, (Component),
                       (targetPosition, initialOffset, scaleDuration, animationDuration, stayDuration, fadeDuration,
                        readingDuration, infoMessagePanel, infoMessageTextOuter, infoMessageTextInner),
                       (), ())
};
