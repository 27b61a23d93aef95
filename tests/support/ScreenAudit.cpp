/*
 * Turns faults in a screen's bindings, terms, texts and buttons into test failures.
 * UIScreen::Inspector leads to InspectScreen, which checks the component fields at a screen's
 * first opening and hands the screen to ScreenSampler, which measures texts and buttons over the
 * following frames. Findings are strings, and equal strings count as the same fault, both between
 * samples and in ReportOnce. What was reported or checked is remembered for the whole process,
 * while BeginTest clears only the opened ids. Install must come before the first screen opens.
 */
#include "support/ScreenAudit.h"

#include <set>

#include "engine/assets/Templates.h"
#include "engine/base/BoundingBox.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Control.h"
#include "engine/canvas/Graphic.h"
#include "engine/canvas/RectMask.h"
#include "engine/canvas/ScrollView.h"
#include "engine/draw/Screen.h"
#include "engine/input/Seen.h"
#include "engine/text/Label.h"
#include "engine/text/LocalisedText.h"
#include "engine/text/Terms.h"
#include "ui/framework/ATransitionComponent.h"
#include "ui/framework/UIScreen.h"
#include "ui/framework/UIWindow.h"

namespace {

using Findings = std::set<std::string>;

constexpr float SmallestButton = 80;
constexpr float OverflowTolerance = 4;
// The samples fall on the frames 0, 20, 40 and so on up to 120, and the screen is dropped after
// 140 frames.
constexpr int FramesBetweenSamples = 20, SamplesPerOpening = 7;

// An id stays here after its screen has closed, until BeginTest empties the set.
std::set<std::string> openedScreens;

// A fault that shows up in several tests fails only the first of them in this process, so running
// a later test alone can bring it up again.
void ReportOnce(const std::string& finding) {
  static Findings reported;
  if (reported.insert(finding).second) ADD_FAILURE() << "Screen audit: " << finding;
}

// Reads the members through the type's field record. The engine's own components are recognised by
// their mangled type name, in which the namespace Engine appears as N, the length 6 and the name.
// That is the scheme of GCC and Clang, so another compiler's names would not match.
void CheckFields(const Component& component, Findings& findings) {
  if (!component.Type().Fields) return;
  // Transitions, scroll views and the engine's own components work without any of their references.
  const bool needsReferences = !std::string_view(typeid(component).name()).starts_with("N6Engine") &&
                               !dynamic_cast<const ATransitionComponent*>(&component) &&
                               !dynamic_cast<const Engine::ScrollView*>(&component);
  // An empty term is no fault: it marks a text that is not looked up.
  const auto checkTerm = [&](const std::string& term) {
    if (!term.empty() && !Engine::Terms::Current().Has(term))
      findings.insert(Format("{}: the term \"{}\" has no text", component.GetObject().Path(), term));
  };
  if (const auto* body = dynamic_cast<const Engine::TextBody*>(&component)) checkTerm(body->term);
  for (const Engine::RecordMember& member : component.Type().Fields->Members) {
    const void* value = member.In(&component);
    // The type must be compared before the cast, because the member's address comes as a bare void
    // pointer.
    if (*member.Type->Type == typeid(Engine::LocalisedText))
      checkTerm(static_cast<const Engine::LocalisedText*>(value)->term);
    // IsUnbound is tested before it is called, as a member's type may come without such a
    // function.
    if (needsReferences && member.Type->IsUnbound && !(member.Flags & Engine::MayBeUnbound) &&
        member.Type->IsUnbound(value))
      findings.insert(Format("{}: {}.{} is not bound; bind it, or note it as Engine::MayBeUnbound in a public Notes[]",
                             component.GetObject().Path(), component.Type().Name, member.Name));
  }
}

void CheckText(Engine::Label& label, Findings& findings) {
  const Engine::TextLayout& layout = label.Layout();
  if (label.text.empty() || !label.IsEnabled() || !Engine::SeenRect(label.GetObject())) return;
  const Engine::Rect box = label.GetRect().LocalRect();
  // The height of a line includes the space above and below its letters, which may stick out.
  const float height = layout.Extent().y - layout.Size() * 0.4f;
  // With a letter size of 50, 20 units are taken off the height. In a box 50 high an extent of 74
  // counts as 54 and just passes, while 75 counts as 55 and is reported.
  if (layout.Extent().x > box.width + OverflowTolerance || height > box.height + OverflowTolerance)
    findings.insert(Format("{}: the text \"{}\" needs {} x {} but its box is {} x {}", label.GetObject().Path(),
                           label.text, std::lround(layout.Extent().x), std::lround(height), std::lround(box.width),
                           std::lround(box.height)));
}

// The box around all of a button's touch targets in screen units, not cut by masks or the screen's edges.
std::optional<Engine::Rect> TouchArea(const Object& button) {
  const auto* canvas = button.GetInParents<Engine::Canvas>();
  const Engine::Camera* camera = canvas ? canvas->GetCamera() : nullptr;
  // Without a camera there are no screen coordinates, and CheckButton skips a button that has no
  // area.
  if (!camera) return std::nullopt;
  Engine::BoundingBox box;
  for (const Engine::Graphic* graphic : button.GetAllInChildren<Engine::Graphic>()) {
    // Only graphics that take touches count, so a small icon passes when a larger touch target
    // belongs to the same button.
    if (!graphic->isTouchTarget || !graphic->IsEnabled()) continue;
    for (const Vec3& corner : graphic->GetRect().WorldCorners()) box.Add(camera->WorldToScreen(corner));
  }
  const Engine::Rect area = box.ToRect();
  if (area.width < 1 || area.height < 1) return std::nullopt;  // scaled to nothing
  return area;
}

void CheckButton(const Component& button, bool isInWindow, Findings& findings) {
  const Object& object = button.GetObject();
  const std::optional<Engine::Rect> area = button.IsEnabled() ? TouchArea(object) : std::nullopt;
  if (!area) return;
  const Vec2 screen = Engine::Screen::Current().Size();
  const float right = area->x + area->width, top = area->y + area->height;
  const bool isSeen = Engine::SeenRect(object).has_value();
  const std::string place = Format("{}: the button of {} x {} at {}, {}", object.Path(), std::lround(area->width),
                                   std::lround(area->height), std::lround(area->x), std::lround(area->y));
  // The shorter side decides: 200 x 70 is reported. Half a unit of slack lets 79.5 pass.
  if (isSeen && std::min(area->width, area->height) < SmallestButton - 0.5f)
    findings.insert(place + " is smaller than 80 units");

  // Lists scroll their buttons out of sight, a backdrop may exceed the screen, and panels slide away.
  if (object.GetInParents<Engine::RectMask>() || area->width >= screen.x - 1) return;
  const bool sticksOut = area->x < -1 || area->y < -1 || right > screen.x + 1 || top > screen.y + 1;
  const bool isBeside = right < 0 || top < 0 || area->x > screen.x || area->y > screen.y;
  // A button wholly outside is a fault only in a window, and one that is cut by the edge only
  // while it is seen. On a screen 1080 wide, a button 100 wide at x 1000 ends at 1100 and sticks
  // out, whereas at x 1200 it is beside the screen.
  if (isBeside ? isInWindow : sticksOut && isSeen) findings.insert(place + " lies outside the screen");
}

// Samples the screens for a while after they have opened. A fault of the layout counts when two samples in a row find
// it with the same figures, so that what is still moving into place is not taken for one.
class ScreenSampler : public Engine::Service {
 public:
  explicit ScreenSampler(Engine::Loop& loop) : Service(loop) {
    loop.In(Engine::Phase::FrameEnd).Add(this, &ScreenSampler::OnFrameEnd);
  }

  // Reopening a screen replaces its entry, so the frame count and the last sample start afresh and
  // the screen is not sampled twice in a frame.
  void Watch(UIScreen& screen) {
    std::erase_if(_watched, [&](const Watched& watched) { return watched.Screen == &screen; });
    _watched.push_back({screen});
  }

 private:
  struct Watched {
    Ref<UIScreen> Screen;
    int Frames = 0;
    Findings LastSample;
  };

  void OnFrameEnd() {
    for (Watched& watched : _watched)
      if (watched.Screen && watched.Screen->IsFullyOpen() && watched.Frames++ % FramesBetweenSamples == 0)
        Sample(watched);
    // A screen that has closed or been destroyed is dropped at once. This also drops one that is
    // not yet fully open at the first frame end after Watch.
    std::erase_if(_watched, [](const Watched& watched) {
      return !watched.Screen || !watched.Screen->IsFullyOpen() ||
             watched.Frames >= FramesBetweenSamples * SamplesPerOpening;
    });
  }

  static void Sample(Watched& watched) {
    const bool isWindow = dynamic_cast<UIWindow*>(watched.Screen.Get()) != nullptr;
    Findings sample;
    for (Component* component : watched.Screen->GetObject().GetAllInChildren<Component>()) {
      if (auto* label = dynamic_cast<Engine::Label*>(component)) CheckText(*label, sample);
      if (dynamic_cast<Engine::ClickHandler*>(component)) CheckButton(*component, isWindow, sample);
    }
    // The figures are part of the strings, so a button that moves from x 10 to x 30 gives two
    // different findings and is not reported. Rounding to whole units keeps tiny jitter from
    // hiding a lasting fault.
    for (const std::string& finding : sample)
      if (watched.LastSample.contains(finding)) ReportOnce(finding);
    watched.LastSample = std::move(sample);
  }

  std::vector<Watched> _watched;
};

void InspectScreen(UIScreen& screen) {
  // Screens that a test puts together in code are not the game's.
  if (!screen.GetObject().TemplateId()) return;
  openedScreens.insert(screen.ScreenId());
  ScreenAudit::ScreenOpened.Raise(screen);
  // The bindings come from the template, so one look per id is enough. The layout depends on what
  // is shown, so the sampler below watches every opening.
  static std::set<std::string> checked;
  if (checked.insert(screen.ScreenId()).second) {
    Findings findings;
    for (const Component* component : screen.GetObject().GetAllInChildren<Component>(true))
      CheckFields(*component, findings);
    for (const std::string& finding : findings) ReportOnce(finding);
  }
  Engine::Loop::Of<ScreenSampler>().Watch(screen);
}

}  // namespace

void ScreenAudit::Install() { UIScreen::Inspector = &InspectScreen; }

// Must run before the test opens its first screen, or ids from the test before would satisfy its
// expectations.
void ScreenAudit::BeginTest() { openedScreens.clear(); }

// This is the live set, not a copy: read it before the next BeginTest.
const std::set<std::string>& ScreenAudit::OpenedScreens() { return openedScreens; }
