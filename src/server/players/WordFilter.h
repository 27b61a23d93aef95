#pragma once
#include <string>
#include <string_view>

namespace Server {

// Throws Refusal with the type "1061" if the text holds a word that others should not have to read. Use it for every
// text that a player writes for others.
void CheckWords(std::string_view text);

// Removes surrounding white space and cuts the text to at most this many characters.
std::string CutText(std::string_view text, std::size_t most);

}  // namespace Server
