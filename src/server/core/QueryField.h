#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/JsonValue.h"

namespace Server {

// A field of a GraphQL request, with its arguments and the fields that are selected from its result.
struct QueryField {
  std::string Name;
  Engine::JsonValue Arguments = Engine::JsonValue::EmptyObject();
  std::vector<QueryField> Selected;

  // Keeps only the selected members of the result.
  Engine::JsonValue Select(const Engine::JsonValue& result) const;
};

// Reads a document with one field, such as "query A($id: Int!) { find(id: $id) { name } }". Throws Refusal.
QueryField ReadQuery(std::string_view document, const Engine::JsonValue& variables);

}  // namespace Server
