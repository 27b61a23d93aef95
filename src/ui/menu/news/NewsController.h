#pragma once
#include <memory>
#include <vector>

#include "engine/frame/Time.h"

class NewsData;

// Fetches the announcements from the backend at most once an hour, and keeps those meant for the player's level.
class NewsController {
 public:
  static constexpr int FetchCooldownInMinutes = 60;

  static const std::vector<std::shared_ptr<NewsData>>& GetNewsDatas() { return _newsDatas; }  // newest first
  static void CollectAnnouncements();
  static void ResetStaticVariables();

 private:
  static void OnAnswer(bool success, const std::vector<NewsData>& announcements);

  static inline std::vector<std::shared_ptr<NewsData>> _newsDatas;
  static inline Engine::DateTime _lastFetchedAnnouncementsDate;  // of the last success
};
