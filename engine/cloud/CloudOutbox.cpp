/*
 * Keeps the letters that still have to go out in one JSON file, with a copy of that list in kept_.
 * load() fills the copy and keep() compares against it, so load() comes first: otherwise an empty
 * list would look unchanged and an old file would stay.
 */
#include "engine/cloud/CloudOutbox.h"

#include "engine/core/JsonText.h"
#include "engine/files/Saves.h"

namespace engine {

namespace {

constexpr const char* outboxFile = "outbox.json";

CloudOutbox::Letters readLetters(const std::string& text) {
    CloudOutbox::Letters letters;
    // Text that can't be parsed becomes null, and at() on null throws a Json::exception, so both
    // kinds of bad file end in the one catch in load().
    const Json stored = parseUntrustedJson(text, /*deepest=*/100).value_or(nullptr);
    for (const Json& each : stored.at("letters")) {
        CloudLetter letter{each.at("session")};
        if (each.contains("changes")) letter.changes = each.at("changes").get<CloudChanges>();
        letters.push_back(std::make_shared<CloudLetter>(std::move(letter)));
    }
    return letters;
}

std::string writeLetters(const CloudOutbox::Letters& letters) {
    Json list = Json::array();
    for (const auto& letter : letters) {
        list.push_back({{"session", letter->session}});
        if (letter->changes) list.back()["changes"] = *letter->changes;
    }
    return jsonText({{"letters", std::move(list)}});
}

}  // namespace

const CloudOutbox::Letters& CloudOutbox::load() {
    saves().loadText(outboxFile, [&](const std::string& text) -> Reading {
        try {
            kept_ = readLetters(text);
            return {};
        } catch (const Json::exception&) {
            return {.error = "it holds no list of writes"};
        }
    });
    return kept_;
}

void CloudOutbox::keep(Letters letters) {
    // This compares pointers, not contents: an equal letter that was made anew still causes a
    // write.
    if (letters == kept_) return;
    kept_ = std::move(letters);
    if (kept_.empty())
        saves().remove(outboxFile);
    else
        saves().saveText(outboxFile, [letters = kept_] { return writeLetters(letters); });
}

}  // namespace engine
