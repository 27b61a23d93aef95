/*
 * Asks the game's own server for its events when the debug panel opens, and turns the answer into
 * one panel line per named event. The lines belong to one owner object, and replacing that object
 * replaces the whole list.
 */
#include "app/debug/AnalyticsEventList.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/data/JsonValue.h"
#include "engine/device/DebugPanel.h"
#include "sdk/backend/BackendServers.h"

ENGINE_COMPONENT(AnalyticsEventList);

using Engine::DebugPanel;
using Engine::JsonValue;

namespace {

constexpr const char* PanelGroup = "Analytics events";
constexpr double Timeout = 2;

// The words in the data of an event, such as "main_menu play" for a click.
std::string WordsOf(const JsonValue& data) {
  std::string words;
  // Members that are not text, or are empty, are skipped: "main_menu", 3 and "play" give
  // "main_menu play".
  for (const Engine::JsonMember& member : data.Object())
    if (const std::string* word = member.Value.AsText(); word && !word->empty())
      words += (words.empty() ? "" : " ") + *word;
  constexpr std::size_t MostLetters = 60;
  return words.substr(0, MostLetters);
}

}  // namespace

void AnalyticsEventList::OnCreated() {
  DebugPanel::Current().OpenChanged.Add(this, &AnalyticsEventList::OnPanelOpenChanged);
}

void AnalyticsEventList::OnPanelOpenChanged(bool isOpen) {
  if (isOpen) BackendServers::Get("/analytics/events", Timeout, {this, &AnalyticsEventList::OnAnswer});
}

void AnalyticsEventList::OnAnswer(const Engine::HttpAnswer& answer) {
  JsonValue received;
  std::string error;
  // Returns before the old owner is replaced, so a failed request or unreadable JSON leaves the
  // earlier lines standing.
  if (!answer.IsSuccess() || !ParseJson(answer.Body, received, error)) return;
  _lines = std::make_unique<Engine::Tracked>();  // takes the earlier lines out of the panel
  for (const JsonValue& event : received["events"].Items())
    if (const std::string* name = event["event_name"].AsText())
      DebugPanel::Current().Add(_lines.get(), PanelGroup, {.title = *name, .text = WordsOf(event["event_data"])});
}
