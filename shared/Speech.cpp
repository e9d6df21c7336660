/*
 * Finds the sound for words: a recording whose file name is derived from the text or, for a single
 * word without one, a clip that the speaking voice makes when it is played.
 */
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
            // The hyphen waits for the next letter or digit, so none stands at either end and a
            // run of other characters gives just one: "Don't  stop!" becomes don-t-stop.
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
    // Punctuation alone leaves no name to look for and nothing to read.
    if (clipName(word).empty()) return nullptr;
    if (const auto recording = recordingOf("words", word)) return recording;
    return assets().shared<AudioClip>("typed/" + word, [&] {
        // The word is captured by value, because the voice is asked for it only after this
        // function has returned.
        return AudioClip::madeWhenPlayed(word, [word] { return speak(word, word); });
    });
}

}  // namespace Kelvaro
