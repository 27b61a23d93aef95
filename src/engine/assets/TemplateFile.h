#pragma once
#include <string_view>

namespace Engine {

// For optional templates: unlike Templates::Find, it neither loads the file nor logs that it is missing.
bool TemplateFileExists(std::string_view path);

}  // namespace Engine
