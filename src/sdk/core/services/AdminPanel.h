#pragma once
#include "engine/device/DebugPanel.h"

// A line of text on the debug panel.
class LineItemAdminPanelItem {
 public:
  explicit LineItemAdminPanelItem(Engine::DebugPanel::Item item) : _item(std::move(item)) {}
  void UpdateInfo(const std::string& title, const std::string& text) {
    _item->title = title;
    _item->text = text;
  }

 private:
  Engine::DebugPanel::Item _item;
};

// Adds lines to the "Services" section of the debug panel.
class AdminPanel {
 public:
  static LineItemAdminPanelItem AddAdminPanelItemWithLineItem(const std::string& title, const std::string& text) {
    return LineItemAdminPanelItem(
        Engine::DebugPanel::Current().Add(nullptr, "Services", {.title = title, .text = text}));
  }
};
