#include "shared/Speech.h"

#include <glib.h>

#include "engine/assets/Assets.h"
#include "engine/audio/SpeakingVoice.h"
#include "engine/text/Characters.h"

namespace Kelvaro {

using namespace engine;

namespace {

/// Letters and digits, with a hyphen for all that stands between them.
std::string clipName(const std::string& words) {
    std::string name;
    bool isBetween = false;
    for (const char32_t character : charactersOf(lowerCase(words))) {
        if (g_unichar_isalnum(character)) {
            if (isBetween && !name.empty()) name += '-';
            name += toText(character);
        }
        isBetween = !g_unichar_isalnum(character);
    }
    return name;
}

}  // namespace

std::shared_ptr<AudioClip> recordingOf(const std::string& folder, const std::string& words) {
    const std::string file = "speech/" + folder + "/" + clipName(words) + ".ogg";
    return assets().find(file) ? AudioClip::load(file) : nullptr;
}

std::shared_ptr<AudioClip> spokenWord(const std::string& word) {
    if (const auto recording = recordingOf("words", word)) return recording;
    return assets().shared<AudioClip>("typed/" + word, [&] { return speak(word, word); });
}

std::string wordsOf(const AudioClip& clip) {
    std::string words;
    const std::string title = clip.title();
    int depth = 0;
    for (const char sign : title.substr(std::min(title.find(' '), title.size()))) {
        depth += sign == '{';
        if (depth == 0) words += sign;
        depth -= sign == '}';
    }
    return words;
}

std::shared_ptr<AudioClip> spokenText(const std::string& text, const std::shared_ptr<AudioClip>& clip) {
    const std::string wanted = clipName(text);
    const bool isMadeHere = clip && clip->path().empty();
    if (wanted.empty() || isMadeHere || (clip && clipName(wordsOf(*clip)) == wanted)) return clip;
    return assets().shared<AudioClip>("typed/" + text, [&] { return speak(text, text); });
}

}  // namespace Kelvaro
