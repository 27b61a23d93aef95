#pragma once
#include <string_view>

// Codes of the languages that operating systems number from 0 (Afrikaans) to 43 (unknown).
struct LanguageHelper {
  static constexpr std::string_view Get2LetterISOCode(int language) {
    constexpr std::string_view codes =
        "AFAREUBYBGCAZHCSDANLENETFOFIFRDEELIWHUISINITJAKOLVLTNOPLPTRORUSHSKSLESSVTHTRUKVICNTWENEN";
    return language < 0 || language >= static_cast<int>(codes.size() / 2) ? "EN" : codes.substr(language * 2, 2);
  }
};
