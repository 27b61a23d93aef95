#pragma once
#include <string>
#include <string_view>

namespace Server {

// Throws Refusal with the type "1061" if the text holds a word that others should not have to read. Use it for every
// text that a player writes for others.
void CheckWords(std::string_view text);

// Makes one line of the text, with single blanks and few accents, and cuts it to at most this many letters. Use it for
// every text that a player writes for others.
std::string CutText(std::string_view text, std::size_t most);

}  // namespace Server
