#pragma once

#include <string>

namespace Kelvaro {

/// What the device may speak, as far as the app answers in kind.
enum class SystemLanguage {
    Unknown,
    Basque,
    Belarusian,
    Catalan,
    Chinese,
    ChineseSimplified,
    ChineseTraditional,
    Czech,
    Danish,
    Dutch,
    English,
    Finnish,
    French,
    German,
    Greek,
    Hungarian,
    Icelandic,
    Indonesian,
    Italian,
    Japanese,
    Korean,
    Norwegian,
    Polish,
    Portuguese,
    Romanian,
    Russian,
    SerboCroatian,
    Slovak,
    Spanish,
    Swedish,
    Turkish,
    Hebrew,
    Ukrainian,
};

/// From a tag such as "en-GB" or "zh-Hant-TW".
SystemLanguage systemLanguageOf(const std::string& tag);

}  // namespace Kelvaro
