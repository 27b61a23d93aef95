#pragma once

// What the maker has to say to the players; nothing as yet.
class NewsController {
 public:
  static void CollectAnnouncements() {}
  static void ResetStaticVariables() {}
};
