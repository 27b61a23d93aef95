/*
 * Plays a queue of dialogue lines in a popup. OnPropertiesSet copies the lines and creates one
 * character for each speaker ID, On_UIOPen unfolds the frame and slides in the first speakers, and
 * from then on taps drive Speak until the queue is empty. FinishDialogue then plays the closing
 * animation, and On_UIClose clears up and reports to the Dialogue. _canSpeak is true only between
 * the end of the opening animation and the start of the closing one, and gates both taps and
 * skipping.
 */
#include "meta/scenes/dialogue/DialogueWindow.h"

#include "engine/assets/RegisterComponent.h"
#include "engine/canvas/CanvasTweens.h"
#include "foundation/managers/InputHandler.h"
#include "foundation/signals/MetaSceneSignals.h"
#include "ui/framework/ScreenRoute.h"

namespace Game::MetaScene::DialogueSystem::DialogueUI {

ENGINE_COMPONENT(DialogueWindow);

namespace {

using Brivanta::Utility::GenericUtilities::InputHandler;

constexpr float DialogueFrameDuration = 0.5f;

const ScreenRoute DialogueRoute = ScreenRoute::Open<DialogueSceneRequested>(
    "DialoguePopup", [](const Ref<Dialogue>& dialogue) { return std::make_shared<DialogueProps>(dialogue); });

// Direction from the origin of the pointer coordinates, as a unit vector: (300, 400) has length
// 500 and gives (0.6, 0.8). A pointer exactly at the origin gives the zero vector instead of a
// division by zero.
Vec2 PointerDirection() {
  const Vec2 position = InputHandler::GetMousePosition();
  const float length = Distance(position, Vec2());
  return length > 0 ? position / length : Vec2();
}

}  // namespace

void DialogueWindow::AddListeners() { skipButton->Clicked.Add(this, &DialogueWindow::OnSkipButtonClicked); }

void DialogueWindow::Test() { Signals::Get<DialogueSceneRequested>().Dispatch(debugDialogue); }

void DialogueWindow::OnPropertiesSet() {
  DestroyCharacters();
  _sentenceQueue.clear();
  _currentDialogue = Properties().dialogue;
  if (!_currentDialogue) return;
  for (const DialogueSentenceData& line : _currentDialogue->dialogue) {
    _sentenceQueue.push_back(line);
    // A speaker's first line decides the side and the data of the character; later lines with the
    // same ID reuse it.
    if (FindCharacter(line.characterData->ID)) continue;
    const auto& spot = line.characterData->side == SentenceSide::Right ? rightCharacterSpot : leftCharacterSpot;
    DialogueCharacter& character = *characterTemplate->GetObject().Copy(spot.Get()).Get<DialogueCharacter>();
    character.Initialize(line.characterData);
    _activeCharacters.emplace_back(character);
  }
}

DialogueCharacter* DialogueWindow::FindCharacter(const std::string& id) const {
  for (const Ref<DialogueCharacter>& character : _activeCharacters)
    if (character->ID() == id) return character.Get();
  return nullptr;
}

void DialogueWindow::DestroyCharacters() {
  for (const Ref<DialogueCharacter>& character : std::exchange(_activeCharacters, {})) {
    character->SkipAnimation();
    character->GetObject().Destroy();
  }
}

void DialogueWindow::On_UIOPen() {
  AWindowController::On_UIOPen();
  skipButton->GetObject().SetActive(false);
  SetFrame(0);
  // Half a second for the frame and 0.45 for the slide: taps and skipping do nothing for the first
  // 0.95 seconds.
  _frameSequence = AnimateFrame(1)
                       .AppendCall(this, &DialogueWindow::SlideInFirstSpeakers)
                       .AppendInterval(DialogueCharacter::SlideDuration)
                       .OnComplete(this, [this] {
                         _canSpeak = true;
                         skipButton->GetObject().SetActive(true);
                         Speak();
                       });
}

// A second speaker on the same side enters with their first line instead, so that the two do not overlap.
void DialogueWindow::SlideInFirstSpeakers() {
  for (std::size_t i = 0; i < std::min<std::size_t>(_activeCharacters.size(), 2); ++i) {
    DialogueCharacter& character = *_activeCharacters[i];
    const auto isTheirs = [&](const DialogueSentenceData& line) { return line.characterData->ID == character.ID(); };
    // The search finds a line every time, because each character was created from a queued one and
    // Speak removes none before this sequence has ended.
    character.Initialize(std::ranges::find_if(_sentenceQueue, isTheirs)->characterData);
    if (i == 0 || character.Side() != _activeCharacters[0]->Side()) character.ToggleVisible(true);
  }
}

// The bands and the dimmed background.
Engine::Sequence DialogueWindow::AnimateFrame(float amount) {
  return Engine::Tweens::NewSequence()
      .Append(Engine::Tweens::ScaleY(topBand, amount, DialogueFrameDuration))
      .Join(Engine::Tweens::ScaleY(bottomBand, amount, DialogueFrameDuration))
      .Join(Engine::Tweens::Fade(*background, amount, DialogueFrameDuration));
}

void DialogueWindow::SetFrame(float amount) {
  for (const auto& band : {topBand, bottomBand}) band->GetTransform().SetLocalScale({1, amount, 1});
  background->SetAlpha(amount);
}

void DialogueWindow::OnFrame() {
  if (!IsVisible()) return;
  if (InputHandler::GetMouseButtonDown()) _inputStartPos = PointerDirection();
  // At the default threshold of 0.1 the two directions may differ by about 5.7 degrees; a larger
  // change is a swipe and does not advance the dialogue.
  if (InputHandler::GetMouseButtonUp() && Distance(_inputStartPos, PointerDirection()) <= swipeThreshold) Speak();
}

void DialogueWindow::Speak() {
  if (!_canSpeak) return;
  if (sentence->IsSentencing()) return sentence->FinishSentenceEarly();
  sentence->ResetSentence();
  if (_sentenceQueue.empty()) return FinishDialogue();
  // Copied, since pop_front destroys the queued element while the line is still needed below.
  const DialogueSentenceData line = _sentenceQueue.front();
  _sentenceQueue.pop_front();
  DialogueCharacter* speaker = FindCharacter(line.characterData->ID);
  if (!speaker) return Log::Error("Couldn't find requested character.");
  for (const Ref<DialogueCharacter>& other : _activeCharacters) {
    if (other == speaker) continue;
    other->OnTurnFinished();
    if (other->Side() == speaker->Side()) other->ToggleVisible(false);
  }
  speaker->OnTurnStarted(line);
  sentence->Animate(line, sentenceAnimSpeed);
  speaker->ToggleVisible(true);
}

bool DialogueWindow::OnBackKey() {
  OnSkipButtonClicked();
  return true;
}

void DialogueWindow::OnSkipButtonClicked() {
  if (_canSpeak) FinishDialogue();
}

void DialogueWindow::FinishDialogue() {
  _canSpeak = false;
  for (const Ref<DialogueCharacter>& character : _activeCharacters) character->ToggleVisible(false);
  sentence->OnDialogueClosed();
  skipButton->GetObject().SetActive(false);
  // The delay lets the characters slide out before the frame folds, so the window closes 0.95
  // seconds after this call.
  _frameSequence = AnimateFrame(0).SetDelay(DialogueCharacter::SlideDuration).OnComplete(this, &UIWindow::UI_Close);
}

void DialogueWindow::On_UIClose() {
  AWindowController::On_UIClose();
  _canSpeak = false;
  // A sequence left running could still call Speak or close the window again after this point.
  _frameSequence.Kill();
  SetFrame(0);
  sentence->OnDialogueClosed();
  DestroyCharacters();
  // Comes last, so that the waiting scene item continues only after the window has been reset.
  if (_currentDialogue) _currentDialogue->OnDialogFinished();
}

}  // namespace Game::MetaScene::DialogueSystem::DialogueUI
