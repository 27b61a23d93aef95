#pragma once
#include "engine/canvas/Image.h"
#include "engine/text/Label.h"
#include "foundation/Names.h"

// The rank in a row: a medal for the first three places, a number for all others.
class UIRankItem : public Component {
 public:
  Ref<Engine::Label> rankText;
  Ref<Engine::Image> rankBg;
  Engine::Sprite firstPlace, secondPlace, thirdPlace;

  void Initialize(int rank);
  int Rank() const { return _rank; }

 private:
  int _rank = 0;
  BOOST_DESCRIBE_CLASS(UIRankItem, (Component), (rankText, rankBg, firstPlace, secondPlace, thirdPlace), (), ())
};
