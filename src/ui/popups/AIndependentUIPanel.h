#pragma once
#include <memory>

#include "engine/canvas/RectTransform.h"
#include "foundation/Names.h"

// What an independent piece of UI is shown with.
class IIndependentUIProperties {
 public:
  virtual ~IIndependentUIProperties() = default;
  virtual Object* Parent() const = 0;  // it fills this rectangle
  virtual bool CheckForAlreadyShown() const = 0;
};

// UI that is shown by name wherever a screen has room for it.
class IIndependentUI {
 public:
  virtual ~IIndependentUI() = default;
  virtual void Show(const std::shared_ptr<IIndependentUIProperties>& properties) = 0;
  virtual void Hide() = 0;
};

template <class T>
class AIndependentUIPanel : public Component, public IIndependentUI {
 public:
  std::shared_ptr<T> Properties;  // of the last showing
  Engine::RectTransform& PanelRect() const { return GetObject().GetRect(); }

  void Show(const std::shared_ptr<IIndependentUIProperties>& properties) override {
    Object& object = GetObject();
    if (properties->CheckForAlreadyShown() && object.IsActive())
      return Log::Error("Ignored show request. {} is already shown!", object.Name());
    const std::shared_ptr<T> given = std::dynamic_pointer_cast<T>(properties);
    if (!given) return Log::Error("{} was given properties of another panel", object.Name());
    Properties = given;
    object.SetParent(Properties->Parent(), false);
    PanelRect().Fill();
    object.SetLayer(Properties->Parent()->Layer(), true);
    object.SetActive(true);
    OnShown();
  }

  void Hide() override {
    GetObject().SetActive(false);
    OnHidden();
  }

 protected:
  virtual void OnShown() = 0;
  virtual void OnHidden() = 0;

 private:
  BOOST_DESCRIBE_CLASS(AIndependentUIPanel, (Component), (), (), ())
};
