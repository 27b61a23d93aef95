#pragma once
#include <memory>

#include "foundation/Names.h"
#include "foundation/signals/Signals.h"

class WindowProperties;
enum class TutorialType : int;

// Base of the tutorial kinds. A kind decides whether it applies, describes its popup and reports its end to the
// TutorialManager.
class TutorialBase : public Tracked, public std::enable_shared_from_this<TutorialBase> {
 public:
  // One tutorial step as a level file describes it.
  struct Meta {
    virtual ~Meta() = 0;
  };

  std::shared_ptr<Meta> TutorialMeta;
  std::vector<int> ShownIds;  // in the current level
  Event<TutorialBase&> OnTutorialFinished, OnTutorialStepChanged;

  virtual const char* TutorialPanelName() const = 0;  // the screen id of its popup
  virtual ::TutorialType GetTutorialType() const = 0;
  virtual bool IsCheckTutorialAfterFinish() const { return false; }  // the next queued tutorial follows at once
  virtual bool CanShowTutorial(const Meta* meta) = 0;
  // False when the board no longer has what the tutorial asks for, so that the player could not finish it.
  virtual bool IsPlayable(const Meta* /*meta*/) const { return true; }
  virtual void StartTutorial(const Meta* meta) = 0;
  virtual std::shared_ptr<WindowProperties> GetWindowProperties(const Meta* meta) const = 0;
  virtual bool IsSingleTapTutorial() const { return false; }
  virtual bool ShouldBeClosedFromManager() const { return true; }

  // The manager calls this at every end, also a forced one. It removes the listeners and undoes the start.
  void StopTutorial() {
    _listenerOwner.reset();
    OnStopped();
  }

 protected:
  virtual void OnStopped() {}

  void FinishTutorial() {
    const std::shared_ptr<TutorialBase> keptAlive = shared_from_this();
    OnTutorialFinished.Raise(*this);
  }
  void ChangeTutorialStep() { OnTutorialStepChanged.Raise(*this); }

  // Listens to a signal until the tutorial ends.
  template <class Signal, class F>
  void Listen(F handler) {
    if (!_listenerOwner) _listenerOwner = std::make_unique<ListenerOwner>();
    Signals::Get<Signal>().AddListener(_listenerOwner.get(), std::move(handler));
  }

 private:
  struct ListenerOwner : Tracked {};
  std::unique_ptr<ListenerOwner> _listenerOwner;
};

inline TutorialBase::Meta::~Meta() = default;
