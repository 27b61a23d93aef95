/*
 * Lets data name a tween: a table maps each name to a function that builds it from an object, an
 * end value and a duration. The templates wrap factories of different signatures into that one
 * signature, unpacking the end value as a vector or a single number. Static Add objects fill the
 * table during static initialization, and the JSON reader for kinds looks names up in it.
 */
#include "engine/tween/TweenKind.h"

#include <map>

#include "engine/data/Record.h"
#include "engine/tween/Tweens.h"

namespace Engine {

namespace {

// Created on first use, so that registrations in other files work whatever order their static
// objects are initialized in. The keys are views, so a registered name must stay in memory, as a
// string literal does.
std::map<std::string_view, TweenKind::Maker>& Makers() {
  static std::map<std::string_view, TweenKind::Maker> makers;
  return makers;
}

using Make = Tween (*)(TweenTarget, Vec3, float);
using MakeAxis = Tween (*)(TweenTarget, float, float);

template <Make make>
Tween Whole(Object& object, const TweenValue& to, float seconds) {
  return make(object, to.As<Vec3>(), seconds);
}
template <MakeAxis make>
Tween OneAxis(Object& object, const TweenValue& to, float seconds) {
  return make(object, to.As<float>(), seconds);
}
template <Tween (*make)(TweenTarget, Vec3, float, Turn)>
Tween Turned(Object& object, const TweenValue& to, float seconds) {
  return make(object, to.As<Vec3>(), seconds, Turn::Shorter);
}
template <Tween (*make)(TweenTarget, Vec3, float, int, float)>
Tween Punched(Object& object, const TweenValue& to, float seconds) {
  return make(object, to.As<Vec3>(), seconds, 10, 1);
}

const TweenKind::Add kinds[] = {
    {"Move", Whole<Tweens::Move>},
    {"MoveX", OneAxis<Tweens::MoveX>},
    {"MoveY", OneAxis<Tweens::MoveY>},
    {"MoveBy", Whole<Tweens::MoveBy>},
    {"MoveLocal", Whole<Tweens::MoveLocal>},
    {"MoveLocalX", OneAxis<Tweens::MoveLocalX>},
    {"MoveLocalY", OneAxis<Tweens::MoveLocalY>},
    {"MoveLocalBy", Whole<Tweens::MoveLocalBy>},
    {"Scale", Whole<Tweens::Scale>},
    {"ScaleX", OneAxis<Tweens::ScaleX>},
    {"ScaleY", OneAxis<Tweens::ScaleY>},
    {"Rotate", Turned<Tweens::Rotate>},
    {"RotateLocal", Turned<Tweens::RotateLocal>},
    {"RotateBy", Whole<Tweens::RotateBy>},
    {"PunchPosition", Punched<Tweens::PunchPosition>},
    {"PunchRotation", Punched<Tweens::PunchRotation>},
    {"PunchScale", Punched<Tweens::PunchScale>},
};

}  // namespace

// A name that is added again replaces the earlier maker.
TweenKind::Add::Add(std::string_view name, Maker make) { Makers()[name] = make; }

TweenKind TweenKind::Find(std::string_view name) {
  const auto found = Makers().find(name);
  // Takes the name from the table's key rather than from the argument, whose text may be gone
  // sooner.
  return found == Makers().end() ? TweenKind() : TweenKind(found->first, found->second);
}

void JsonOf<TweenKind>::Read(const JsonValue& from, TweenKind& into, JsonReader& reader) {
  into = from.IsText() ? TweenKind::Find(*from.AsText()) : TweenKind();
  if (!into) reader.Refuse(from, "a kind of tween");
}

JsonValue JsonOf<TweenKind>::Write(const TweenKind& value, JsonWriter&) { return std::string(value.Name()); }

void JsonOf<TweenValue>::Read(const JsonValue& from, TweenValue& into, JsonReader& reader) {
  if (from.IsText()) {
    Color color;
    JsonOf<Color>::Read(from, color, reader);
    into = color;
  } else if (from.IsList()) {
    std::vector<double> parts;
    JsonOf<std::vector<double>>::Read(from, parts, reader);
    if (parts.size() < 2 || parts.size() > 4) reader.Refuse(from, "two to four numbers");
    // Pads with zeros, so [1, 2] becomes 1, 2, 0, 0, and four indexes exist whatever the list's
    // length was.
    parts.resize(4);
    into = {parts[0], parts[1], parts[2], parts[3]};
  } else {
    double number = 0;
    JsonOf<double>::Read(from, number, reader);
    into = number;
  }
}

// Writes four numbers whichever form was read, so a colour given as text comes back as a list.
JsonValue JsonOf<TweenValue>::Write(const TweenValue& value, JsonWriter& writer) {
  return JsonOf<std::vector<double>>::Write({value.x, value.y, value.z, value.w}, writer);
}

}  // namespace Engine
