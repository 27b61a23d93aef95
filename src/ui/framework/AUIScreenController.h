#pragma once
#include "engine/data/Record.h"
#include "ui/framework/UIScreen.h"

// The default properties in a screen's template. A type without a description reads only the options of its base.
template <class T>
struct TemplateProperties : T {};

template <class T>
struct Engine::JsonOf<TemplateProperties<T>> {
  using Read_ = std::conditional_t<Engine::DescribedRecord<T>, T, typename T::Described>;
  static void Read(const JsonValue& from, TemplateProperties<T>& into, JsonReader& reader) {
    JsonOf<Read_>::Read(from, into, reader);
  }
  static JsonValue Write(const TemplateProperties<T>& value, JsonWriter& writer) {
    return JsonOf<Read_>::Write(value, writer);
  }
  static void Detach(TemplateProperties<T>& copy, const CopyMap& map) { JsonOf<Read_>::Detach(copy, map); }
};

// A screen with a properties type of its own.
template <class T, class Base = UIScreen>
class AUIScreenController : public Base {
 public:
  TemplateProperties<T> properties;  // used when the opener passes none

  // The properties of the present opening.
  T& Properties() const { return _given ? *_given : const_cast<TemplateProperties<T>&>(properties); }

  bool Accepts(const ScreenProperties* given) const override {
    if (!given || dynamic_cast<const T*>(given)) return true;
    Log::Error("{} was given properties of another screen", this->ScreenId());
    return false;
  }

 protected:
  void SetProperties(const std::shared_ptr<ScreenProperties>& given) override {
    _given = std::dynamic_pointer_cast<T>(given);
  }

 private:
  std::shared_ptr<T> _given;
  BOOST_DESCRIBE_CLASS(AUIScreenController, (Base), (properties), (), ())
};
