#pragma once
#include "engine/data/Record.h"
#include "ui/framework/UIScreen.h"

// The properties that a template gives its screen. A record that is not described takes at least the options of its base.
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

// A screen that is opened with properties of its own kind.
template <class T, class Base = UIScreen>
class AUIScreenController : public Base {
 public:
  TemplateProperties<T> properties;  // for openings without any

  // Those that it was opened with.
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
