/*
 * Runs the looping animation of the header. PlayArtworkAnimations builds an endless sequence that
 * moves and enlarges the plane between two scene markers, and at the end of a flight
 * ChangeCityNames starts one tween per board. Those tweens call ShowScrambled with a part from 0
 * to 1 until the names are readable.
 */
#include "store/season_pass/JourneyPassArtwork.h"

#include <array>

#include "engine/assets/RegisterComponent.h"
#include "engine/base/Random.h"
#include "engine/tween/Tweens.h"

ENGINE_COMPONENT(JourneyPassArtwork);

namespace {

constexpr std::array Cities{"PARIS",   "ROME",   "NEW YORK", "RIO",    "LONDON",  "TOKYO",
                            "ANTALYA", "ATHENS", "CAIRO",    "MUMBAI", "BEIJING", "SYDNEY",
                            "VENICE",  "MADRID", "ISTANBUL", "MANILA", "BERLIN",  "SEOUL"};
// Other times derive from this one: the plane is at full scale after 5 * 0.45 = 2.25, and names
// settle in 5 / 2 = 2.5, within the pause of 3 between flights.
constexpr float FlightTime = 5;

}  // namespace

void JourneyPassArtwork::PlayArtworkAnimations() {
  // Makes a second call restart the animation instead of running two sequences on one plane.
  StopArtworkAnimations();
  _nextCity = 0;
  Object& plane = *planeImageRectTransform;
  const auto putAtStart = [this, &plane] {
    plane.GetTransform().SetPosition(planeImageStartTransform->GetTransform().Position());
    plane.GetTransform().SetLocalScale(planeImageStartTransform->GetTransform().LocalScale());
  };
  const auto start = [this, &plane, putAtStart] {
    putAtStart();
    plane.SetActive(true);
    for (const auto& particle : planeUiParticles) particle->Play();
  };
  const auto end = [this, &plane, putAtStart] {
    // Hidden first, so that the jump back to the start is not seen.
    plane.SetActive(false);
    ChangeCityNames();
    putAtStart();
  };
  start();
  ChangeCityNames();
  // The end is a local position, so that the flight fits every window.
  _planeSequence =
      Engine::Tweens::NewSequence()
          .AppendCall(this, start)
          .Append(Engine::Tweens::MoveLocal(plane, planeImageEndTransform->GetTransform().LocalPosition(), FlightTime)
                      .SetEase(Engine::Ease::Linear))
          .Join(Engine::Tweens::Scale(plane, 1, FlightTime * 0.45f).SetEase(Engine::Ease::Linear))
          .AppendCall(this, end)
          .AppendInterval(3)
          .SetLoops(-1);
  shineUiParticle->Play();
}

void JourneyPassArtwork::StopArtworkAnimations() {
  _planeSequence.Kill();
  for (const auto& particle : planeUiParticles) particle->Stop();
  shineUiParticle->Stop();
}

void JourneyPassArtwork::ChangeCityNames() {
  // An old tween left running would write to the same label as its successor.
  for (Engine::Tween& tween : _nameTweens) tween.Kill();
  _nameTweens.clear();
  for (std::size_t i = 0; i < screenTexts.size(); ++i) {
    const std::string city = Cities[_nextCity++ % Cities.size()];
    _nameTweens.push_back(Engine::Tweens::To(
        this, [] { return 0.0f; }, [this, i, city](float part) { ShowScrambled(i, city, part); }, 1, FlightTime / 2));
  }
}

// The letters settle from left to right, as on a board of flaps.
void JourneyPassArtwork::ShowScrambled(std::size_t screen, const std::string& city, float part) {
  std::string text = city;
  // With "PARIS" and a part of 0.5, i starts at 2: "PA" stands and three letters are random. At 1
  // the loop has nothing left to scramble. Spaces stay, so "NEW YORK" keeps its gap.
  for (auto i = static_cast<std::size_t>(part * static_cast<float>(city.size())); i < text.size(); ++i)
    if (text[i] != ' ') text[i] = static_cast<char>('A' + Engine::VisualRandom().Range(0, 26));
  screenTexts[screen]->text = text;
}
