#pragma once
#include <string>

#include "engine/base/Describe.h"
#include "engine/frame/Time.h"
#include "ui/widgets/scroll/OptimizedScrollViewItem.h"

// One announcement as the backend sends it.
class NewsData : public OptimizedScrollViewItemData {
 public:
  std::string id, lang, title;
  std::string description;  // with markup, which may hold links
  Engine::DateTime updatedAt;
  int levelFilter = 0;
  std::string levelFilterOperator;  // empty: for every level

  BOOST_DESCRIBE_CLASS(NewsData, (), (id, lang, title, description, updatedAt, levelFilter, levelFilterOperator), (),
                       ())
};
