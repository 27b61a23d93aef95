#pragma once
#include <memory>

#include "engine/canvas/RectTransform.h"
#include "foundation/Names.h"

// The properties of an independent UI.
class IIndependentUIProperties {
 public:
  virtual ~IIndependentUIProperties() = default;
  virtual Object* Parent() const = 0;  // the UI is stretched over this object
  virtual bool CheckForAlreadyShown() const = 0;
};

// A piece of UI that any screen can embed by name.
class IIndependentUI {
 public:
  virtual ~IIndependentUI() = default;
  virtual void Show(const std::shared_ptr<IIndependentUIProperties>& properties) = 0;
  virtual void Hide() = 0;
};

// Base of independent UIs, with a properties type of their own.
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
