#pragma once
#include <memory>

// A record that many read and nobody changes: metas of items, most of all. Empty when there is none.
template <class Record>
using Shared = std::shared_ptr<const Record>;
