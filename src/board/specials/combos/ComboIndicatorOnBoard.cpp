/*
 * Previews what a link would produce while it is being drawn. Each LinkStackChanged runs
 * UpdateView, which decides whether the badge is visible, places it by the last piece, and fills
 * it with one special piece or, if the link already holds a special, with a combo sprite.
 * LinkFinished hides it. The preview has a side effect: for a propeller with several blasters it
 * stores a colour in ComboColorBlasterController, so a change or the end of the link has to drop
 * that choice.
 */
#include "board/specials/combos/ComboIndicatorOnBoard.h"

#include "board/grid/LinkRules.h"
#include "board/items/MetaManager.h"
#include "board/items/PieceMeta.h"
#include "board/pieces/Piece.h"
#include "board/play/BoardManager.h"
#include "board/specials/combos/ComboColorBlasterController.h"
#include "engine/assets/RegisterComponent.h"
#include "foundation/config/RemoteConfigs.h"
#include "foundation/signals/BoardSignals.h"
#include "foundation/utils/Lists.h"
#include "ui/framework/UIFrameHelper.h"

ENGINE_COMPONENT(ComboIndicatorOnBoard);

void ComboIndicatorOnBoard::OnCreated() {
  Signals::Get<LinkStackChanged>().AddListener(this, &ComboIndicatorOnBoard::UpdateView);
  Signals::Get<LinkFinished>().AddListener(this, &ComboIndicatorOnBoard::HideView);
  container->SetActive(false);
}

void ComboIndicatorOnBoard::HideView() {
  container->SetActive(false);
  ComboColorBlasterController::ForgetChosenColor();
}

void ComboIndicatorOnBoard::UpdateView(const Pieces& pieces, bool) {
  ComboColorBlasterController::ForgetChosenColor();  // it was chosen for the link as it was before
  const int count = static_cast<int>(pieces.size());
  const int minimum = BoardUtils::GetMinimumSpecialPieceRequirement();
  const bool hasSpecial = BoardUtils::FindSpecialPieceCountInPieceList(pieces) > 0;
  // At least 3 pieces here means ShowCombo can read pieces[1]; at least 1 in the other case means
  // UpdatePosition can read the last piece. A minimum of -1 keeps the badge off for links without
  // specials. With a minimum of 5, a link of 4 hides it and a link of 5 shows it.
  const bool isShown = hasSpecial ? count >= 3
                                  : minimum != -1 && count >= std::max(minimum, 1) &&
                                        !BoardManager::Instance()->IsVirtualTutorialLinkPlaying;
  container->SetActive(isShown);
  if (!isShown) return;

  UpdatePosition(pieces);
  // ShowSpecialPiece may have left this shared renderer turned or at scale 0.9, so it is reset
  // before the next icon.
  specialComboSpriteRenderer->GetTransform().SetLocalScale(1);
  specialComboSpriteRenderer->GetTransform().SetLocalAngle(0);
  specialComboBgSpriteRenderer->sprite = hasSpecial ? specialComboBgGoldSprite : specialComboBgSilverSprite;
  if (hasSpecial)
    ShowCombo(pieces);
  else
    ShowSpecialPiece(pieces);
}

void ComboIndicatorOnBoard::ShowSpecialPiece(const Pieces& pieces) {
  UpdateFx(static_cast<int>(pieces.size()));
  const PieceType type = BoardUtils::GetSpecialPieceTypeForCurrentLinkCount(pieces);
  const Shared<PieceMeta> meta = MetaManager::TryGetPieceMeta(type);
  // A type without a meta or a sprite switches the whole badge off again, after UpdateView had
  // turned it on.
  if (!meta || meta->sprites.empty()) return container->SetActive(false);
  specialComboSpriteRenderer->sprite = meta->sprites.front();

  Transform& icon = specialComboSpriteRenderer->GetTransform();
  // A rocket is shown diagonally while its direction is still left to chance.
  if (!RemoteConfigs::rocketUseSmartSpawn && BoardUtils::IsAnyRocketPieceType(type))
    icon.SetLocalAngle(type == PieceType::RocketVertical ? -45 : 45);
  if (type == PieceType::Propeller) {
    icon.SetLocalScale(0.9f);
    icon.SetLocalAngle(90);
  }
}

// Works on a copy, so sorting leaves the link's own order alone. The two pieces of highest
// priority define the combo, and the stable sort keeps link order between equals.
void ComboIndicatorOnBoard::ShowCombo(Pieces pieces) {
  std::stable_sort(pieces.begin(), pieces.end(), [](const Ref<Piece>& a, const Ref<Piece>& b) {
    return BoardUtils::GetPieceTypePriorityValue(a->GetPieceType()) >
           BoardUtils::GetPieceTypePriorityValue(b->GetPieceType());
  });
  PieceType second = pieces[1]->GetPieceType();
  std::vector<PieceType> blasters;
  for (const auto& piece : pieces)
    if (BoardUtils::IsAnyColorBlasterPieceType(piece->GetPieceType())) blasters.push_back(piece->GetPieceType());
  const bool hasOnePropeller = pieces[0]->GetPieceType() == PieceType::Propeller && second != PieceType::Propeller;
  if (hasOnePropeller && blasters.size() >= 2) {
    // Besides giving a sprite, this stores the colour that OnPreActivate keeps unless it is
    // forgotten first. Duplicates stay in this list, so two blasters of one kind are enough to get
    // here, whereas OnPreActivate needs two distinct kinds to make a choice.
    const PieceType chosen = ComboColorBlasterController::FindMostCommonBasicPieceOnBoardForColorBlaster(blasters, -1);
    second = Game::Common::Contains(blasters, PieceType::RainbowBlaster) ? PieceType::RainbowBlaster : chosen;
  }
  SetComboSpriteForPieceTypes(pieces[0]->GetPieceType(), second);
}

void ComboIndicatorOnBoard::SetComboSpriteForPieceTypes(PieceType firstSpecialPieceType,
                                                        PieceType secondSpecialPieceType) {
  using enum Game::SpecialPiece::SpecialComboPieceType;
  // The two comparisons add up to 0, 1 or 2. One rainbow blaster is enough for the rainbow sprite
  // beside a propeller, rocket or bomb, but a pair of blasters needs both to be rainbow.
  const int rainbows =
      (firstSpecialPieceType == PieceType::RainbowBlaster) + (secondSpecialPieceType == PieceType::RainbowBlaster);
  const auto choose = [&]() -> const Engine::Sprite& {
    switch (BoardUtils::GetSpecialPieceTypeFromTwoPieceType(firstSpecialPieceType, secondSpecialPieceType)) {
      case PropellerWithPropeller: return propeller_propeller_comboSprite;
      case PropellerWithBomb: return bomb_propeller_comboSprite;
      case PropellerWithHorizontalRocket:
      case PropellerWithVerticalRocket: return rocket_propeller_comboSprite;
      case RocketWithRocket: return rocket_rocket_comboSprite;
      case RocketWithBomb: return bomb_rocket_comboSprite;
      case PropellerWithColorBlaster:
        return rainbows > 0 ? rainbowBlaster_propeller_comboSprite : bomb_bomb_comboSprite;
      case RocketWithColorBlaster: return rainbows > 0 ? rocket_rainbowBlaster_comboSprite : bomb_bomb_comboSprite;
      case BombWithColorBlaster: return rainbows > 0 ? rainbowBlaster_bomb_comboSprite : bomb_bomb_comboSprite;
      case ColorBlasterWithColorBlaster:
        return rainbows == 2 ? rainbowBlaster_rainbowBlaster_comboSprite : bomb_bomb_comboSprite;
      default: return bomb_bomb_comboSprite;
    }
  };
  specialComboSpriteRenderer->sprite = choose();
}

// In the first column the badge stands on the right, to stay on the screen.
void ComboIndicatorOnBoard::UpdatePosition(const Pieces& pieces) {
  const Piece& last = *pieces.back();
  const bool isInFirstColumn = last.Location.x == 0;
  specialComboBgSpriteRenderer->GetTransform().SetLocalEuler({0, isInFirstColumn ? 180.0f : 0.0f, 0});
  // The offset is added in world space, before the conversion to UI coordinates.
  GetTransform().SetPosition(UIFrameHelper::GetWorldToUIPosition(
      last.GetTransform().Position() + (isInFirstColumn ? _positiveRelativePosition : _negativeRelativePosition)));
}

// One layer of sparkles for each threshold that the link has reached.
void ComboIndicatorOnBoard::UpdateFx(int linkStackCount) {
  const int reached = BoardUtils::CountReachedLinkRewards(linkStackCount);
  // Above 3 the layers stay as the previous call left them. With 2 reached, fx and fx_2 play and
  // fx_3 stops.
  if (reached > 3) return;
  fxContainer->SetActive(reached > 0);
  int layer = 0;
  for (const auto& sparkles : {fx, fx_2, fx_3}) {
    const bool isOn = ++layer <= reached;
    sparkles->GetObject().SetActive(isOn);
    if (isOn)
      sparkles->Play();
    else
      sparkles->Stop();
  }
}
