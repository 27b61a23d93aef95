#pragma once
#include <string>

#include "engine/canvas/CanvasGroup.h"
#include "engine/text/Label.h"
#include "social/leaderboards/widgets/RankingEntry.h"
#include "social/leaderboards/widgets/UIRankItem.h"
#include "store/season_pass/PremiumName.h"
#include "ui/widgets/controls/GenericButton.h"

// The kinds of rows, set in their templates.
BOOST_DEFINE_ENUM_CLASS(LeaderboardUIItemType, LeaderboardPlayer, LeaderboardTeam, LeaderboardWeekly, LeaderboardPodium,
                        LeaderboardFriend, EndlessLeague, TeamProgressive, TeamBattlePlayer, TeamBattleTeam)

// Base of the rows of all rankings (docs/rankings.md). A row shows one RankingEntry after another; the list that owns
// it decides which, and when the row can be seen.
class LeaderboardUIItem : public Component {
 public:
  Ref<GenericButton> backgroundButton;  // the whole row
  Ref<Object> playerBg;                 // highlights the player's own row; optional
  Ref<Engine::Label> nameText, scoreText;
  Ref<Object> scoreGo;  // the score with its frame
  Ref<Engine::CanvasGroup> canvasGroup;
  Ref<UIRankItem> rankItem;             // optional
  Ref<Object> nameTextShineScrollerGo;  // the shine over a premium name; optional
  LeaderboardUIItemType type = {};

  Event<LeaderboardUIItem&> OnClicked;

  // Ignored for an entry without an id. `temp` marks the copies that are pinned to the edge of a list, which are always
  // highlighted.
  void Initialize(const RankingEntry& entry, bool show = true, bool temp = false);
  const RankingEntry& Entry() const { return _entry; }

  virtual void SetName(const std::string& name);
  virtual void RemoveUser() {}  // the player has left the team that the row shows
  virtual void SetRankOfItem(int rank) { _rankOfItem = rank; }
  int RankOfItem() const { return _rankOfItem; }  // the position in its list

  // Both leave the row active, so that it keeps its place in the layout.
  void Show() { SetShown(true); }
  void Hide() { SetShown(false); }

  bool IsPremium() const { return !_premiumKey.empty(); }

  void OnCreated() override;

  static constexpr Engine::Note Notes[] = {{"playerBg", Engine::MayBeUnbound},
                                           {"rankItem", Engine::MayBeUnbound},
                                           {"nameTextShineScrollerGo", Engine::MayBeUnbound}};

 protected:
  // Fills the fields that a derived row adds.
  virtual void OnInitialized(const RankingEntry& /*entry*/) {}
  const std::string& PremiumKey() const { return _premiumKey; }

 private:
  void SetShown(bool isShown);

  RankingEntry _entry;
  int _rankOfItem = 0;
  std::string _premiumKey;  // the look of a premium name
  PlayerNameStyle _nameStyle;
  BOOST_DESCRIBE_CLASS(LeaderboardUIItem, (Component),
                       (backgroundButton, playerBg, nameText, scoreText, scoreGo, canvasGroup, rankItem,
                        nameTextShineScrollerGo, type),
                       (), ())
};
