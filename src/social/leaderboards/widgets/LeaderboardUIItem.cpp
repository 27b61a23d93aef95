/*
 * Fills a row from a ranking entry and reports taps on it. Initialize stores the entry and premium
 * key before it calls OnInitialized, since derived rows read both through the accessors.
 */
#include "social/leaderboards/widgets/LeaderboardUIItem.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(LeaderboardUIItem);

void LeaderboardUIItem::OnCreated() {
  if (backgroundButton) backgroundButton->Clicked.Add(this, [this] { OnClicked.Raise(*this); });
}

void LeaderboardUIItem::Initialize(const RankingEntry& entry, bool show, bool temp) {
  if (entry.userID.empty()) return;
  if (show) Show();
  _entry = entry;
  _premiumKey = GetPremiumCosmeticKey(entry.userID, entry.lFID);
  if (rankItem) rankItem->Initialize(entry.rank);
  if (playerBg) playerBg->SetActive(entry.isPlayer || temp);
  if (scoreGo) scoreGo->SetActive(true);
  // Negative scores are shown as 0, while the stored entry keeps its value.
  scoreText->text = Engine::ToText(std::max(entry.score, 0));
  nameText->text = entry.username;
  _nameStyle.Apply(*nameText, _premiumKey);
  if (nameTextShineScrollerGo) nameTextShineScrollerGo->SetActive(IsPremium());
  OnInitialized(_entry);
}

void LeaderboardUIItem::SetName(const std::string& name) {
  // Kept in the entry too, so a later redraw from Entry() uses the new name.
  _entry.username = name;
  nameText->text = name;
}

void LeaderboardUIItem::SetShown(bool isShown) {
  canvasGroup->alpha = isShown ? 1 : 0;
  canvasGroup->takesTouches = isShown;
}
