#pragma once
#include "engine/base/Describe.h"
#include "engine/net/Http.h"
#include "engine/objects/Component.h"
#include "foundation/Names.h"

// Lists in the debug panel the newest analytics events that the server inside the game has received.
class AnalyticsEventList : public Component {
 public:
  void OnCreated() override;

 private:
  void OnPanelOpenChanged(bool isOpen);
  void OnAnswer(const Engine::HttpAnswer& answer);

  std::unique_ptr<Engine::Tracked> _lines;  // their owner

  BOOST_DESCRIBE_CLASS(AnalyticsEventList, (Component), (), (), ())
};
