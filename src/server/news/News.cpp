// getInGameAnnouncement: the news that the game lists behind its news button.
#include "engine/data/Record.h"
#include "server/core/Data.h"
#include "server/core/Identity.h"
#include "server/core/Operation.h"

namespace Server {

namespace {

// The part of an item that the game receives. Assigning a NewsItem to it copies these fields and
// leaves out the day.
struct NewsAnswer {
  std::string id, lang, title, description;
  Engine::DateTime updatedAt;
  int levelFilter = 0;
  std::string levelFilterOperator;
  BOOST_DESCRIBE_CLASS(NewsAnswer, (), (id, lang, title, description, updatedAt, levelFilter, levelFilterOperator), (),
                       ())
};

struct NewsItem : NewsAnswer {
  int day = 0;  // the item appears this many days after the first start of the server
  BOOST_DESCRIBE_CLASS(NewsItem, (NewsAnswer), (day), (), ())
  static constexpr Engine::Note Notes[] = {{"id", Engine::Required},
                                           {"lang", Engine::Required},
                                           {"title", Engine::Required},
                                           {"description", Engine::Required},
                                           {"day", Engine::Required, Between<0, 10'000>}};
};

struct NewsFile {
  std::vector<NewsItem> news;
  BOOST_DESCRIBE_CLASS(NewsFile, (), (news), (), ())
  static constexpr Engine::Note Notes[] = {{"news", Engine::Required}};
};
const Data<NewsFile> AllNews("news");

// An item in the player's language replaces the English one.
const Operation GetNews("getInGameAnnouncement", [](Call& call) {
  const auto language = call.Argument<std::string>("lang");
  const Engine::DateTime begin = IdentityOf(call.Records).CreatedAt;
  // The key is the item's id, so its translations share one entry. The list comes out in the text
  // order of the ids: "10" stands before "9".
  std::map<std::string, NewsAnswer> answer;
  for (const NewsItem& item : AllNews->news) {
    // With day 3, an item appears 72 hours after CreatedAt, not at a midnight.
    const Engine::DateTime published = begin + std::chrono::days(item.day);
    if (published > call.Now || (item.lang != "EN" && item.lang != language)) continue;
    NewsAnswer& news = answer[item.id];
    // An entry in the player's language stays. For "DE", the English text is replaced if it came
    // first and skipped if it comes later, so their order in the file doesn't matter.
    if (news.lang == language) continue;
    news = item;
    // Must follow the assignment, which overwrites updatedAt with the item's own value.
    news.updatedAt = published;
  }
  std::vector<NewsAnswer> list;
  for (auto& [id, news] : answer) list.push_back(std::move(news));
  return list;
});

}  // namespace

}  // namespace Server
