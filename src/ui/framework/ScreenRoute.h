#pragma once
#include <functional>
#include <memory>
#include <string_view>
#include <type_traits>
#include <vector>

#include "foundation/signals/Signals.h"
#include "ui/framework/UIFrame.h"

// Connects a signal to a screen. A route is a constant in the .cpp file of its screen (docs/adding-a-screen.md):
//
//   const ScreenRoute NewsRoute = ScreenRoute::Open<RequestShowNewsPopup>("News_Popup");
//
// The UI manager subscribes all routes when it creates the frame.
class ScreenRoute {
 public:
  // Opens the window or shows the panel. The signal carries either nothing or the screen's properties.
  template <class Signal>
  static ScreenRoute Open(const char* screenId) {
    return Open<Signal>(screenId, []<class... Payload>(const Payload&... payload) {
      static_assert(sizeof...(Payload) <= 1 && (std::is_convertible_v<Payload, AnyProperties> && ...),
                    "The payload would be dropped. Include the header of the properties that the signal carries, or "
                    "pass a function that turns the payload into properties.");
      return AnyProperties(payload...);
    });
  }

  // The same for any other payload: `makeProperties` takes all of it and returns the properties as a shared_ptr.
  template <class Signal, class F>
  static ScreenRoute Open(const char* screenId, F makeProperties) {
    return {screenId, Subscriber<Signal>([=](UIFrame& frame, const auto&... payload) {
              frame.ShowScreen(screenId, makeProperties(payload...));
            })};
  }

  // Closes the window or hides the panel. The signal carries nothing.
  template <class Signal>
  static ScreenRoute Close(const char* screenId) {
    return {screenId, Subscriber<Signal>([=](UIFrame& frame) { frame.HideScreen(screenId); })};
  }

  // For a request with logic of its own: `handler` takes the frame and then the whole payload.
  template <class Signal, class F>
  static ScreenRoute Handle(F handler) {
    return {"", Subscriber<Signal>(handler)};
  }

  ScreenRoute(const ScreenRoute&) = delete;

  std::string_view ScreenId() const { return _screenId; }  // empty for Handle

  static const std::vector<const ScreenRoute*>& All() { return Registered(); }
  static void SubscribeAll(UIFrame& frame);  // the subscriptions end with the frame

 private:
  using AnyProperties = std::shared_ptr<ScreenProperties>;
  using Subscribe = std::function<void(UIFrame&)>;

  ScreenRoute(const char* screenId, Subscribe subscribe);
  static std::vector<const ScreenRoute*>& Registered();

  template <class Signal, class F>
  static Subscribe Subscriber(F handler) {
    return [handler](UIFrame& frame) { Listen(Signals::Get<Signal>(), frame, handler); };
  }
  // An Action may ignore the payload. Spelling the parameters out makes a handler that does so a compile error.
  template <class F, class... Payload>
  static void Listen(ASignal<Payload...>& signal, UIFrame& frame, F handler) {
    signal.AddListener(&frame, [&frame, handler](Engine::Passed<Payload>... payload) { handler(frame, payload...); });
  }

  const char* _screenId;
  Subscribe _subscribe;
};
