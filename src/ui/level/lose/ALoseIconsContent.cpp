/*
 * Lays out and pops in as many icons as the count asks for, then lets them pulse in turn until the
 * content is hidden. A derived class supplies the count through Present.
 */
#include "ui/level/lose/ALoseIconsContent.h"

#include <algorithm>

#include "engine/tween/Tweens.h"

namespace Tweens = Engine::Tweens;

// Recorded before Show moves an icon, because a later show may need the template positions again.
void ALoseIconsContent::OnCreated() {
  for (const Ref<Engine::Image>& icon : childrenImages)
    _initialPositions.push_back(icon->GetTransform().LocalPosition());
}

Engine::Sequence ALoseIconsContent::Show(int count) {
  count = std::min<int>(count, childrenImages.size());
  const std::vector<Ref<Object>>& places = count == 2 ? twoPiecePositions : threePiecePositions;
  const Engine::Sequence sequence = Tweens::NewSequence();
  for (int i = 0; i < std::ssize(childrenImages); ++i) {
    Object& icon = childrenImages[i]->GetObject();
    icon.SetActive(i < count);
    if (i >= count) continue;
    // With a count of 2 and two places, the icons take those places. A count of 1 is compared with
    // the three-piece list, does not match, and leaves the icon at its first position.
    icon.GetTransform().SetLocalPosition(count == std::ssize(places) ? places[i]->GetTransform().LocalPosition()
                                                                     : _initialPositions[i]);
    sequence.Join(PopIn(icon, duration).SetEase(ease).SetDelay(delay));
  }
  return sequence.AppendCall(this, [this, count] { StartIdleLoop(count); });
}

// Icon i grows from i * 0.4 seconds and is back to size a second later. The third runs from 0.8 to
// 1.8, and the interval keeps all still until 3.
void ALoseIconsContent::StartIdleLoop(int count) {
  const Engine::Sequence loop = Tweens::NewSequence().AppendInterval(3);
  for (int i = 0; i < count; ++i) {
    Object& icon = childrenImages[i]->GetObject();
    loop.Insert(i * 0.4f, Tweens::Scale(icon, 1.1f, 0.5f).SetEase(Engine::Ease::Linear))
        .Insert(i * 0.4f + 0.5f, Tweens::Scale(icon, 1, 0.5f).SetEase(Engine::Ease::Linear));
  }
  _idleTween = loop.SetLoops(-1);
}
