#pragma once
#include <memory>

// A nullable pointer to a shared immutable record, such as the meta of an item.
template <class Record>
using Shared = std::shared_ptr<const Record>;
