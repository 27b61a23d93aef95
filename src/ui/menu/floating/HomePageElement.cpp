/*
 * Collects the descriptions that HomePageElement objects hand over in their constructors, sorted
 * by template path.
 */
#include "ui/menu/floating/HomePageElement.h"

#include <algorithm>

namespace {

std::vector<HomePageElement::Description>& RegisteredElements() {
  // Created on first use, because elements in other .cpp files may be constructed before this
  // file's own globals.
  static std::vector<HomePageElement::Description> elements;
  return elements;
}

}  // namespace

HomePageElement::HomePageElement(const Description& description) {
  auto& elements = RegisteredElements();
  // Goes before the first greater path, so equal paths stay in the order of registration.
  elements.insert(std::find_if(elements.begin(), elements.end(),
                               [&](const Description& other) { return other.templatePath > description.templatePath; }),
                  description);
}

const std::vector<HomePageElement::Description>& HomePageElement::All() { return RegisteredElements(); }
