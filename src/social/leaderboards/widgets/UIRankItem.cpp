/*
 * Switches between a medal and a number, so one of the two is active after Initialize.
 */
#include "social/leaderboards/widgets/UIRankItem.h"

#include "engine/assets/RegisterComponent.h"

ENGINE_COMPONENT(UIRankItem);

void UIRankItem::Initialize(int rank) {
  _rank = rank;
  const Engine::Sprite* medals[] = {&firstPlace, &secondPlace, &thirdPlace};
  // Rank 0 or less shows the number too.
  const bool hasMedal = rank >= 1 && rank <= 3;
  if (hasMedal) rankBg->sprite = *medals[rank - 1];
  rankBg->GetObject().SetActive(hasMedal);
  rankText->GetObject().SetActive(!hasMedal);
  rankText->text = Engine::ToText(rank);
}
