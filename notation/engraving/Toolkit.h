#pragma once

#include <map>
#include <string>

namespace Kelvaro::Notation {

/// Verovio, the engraver. Its calls take up to a second, so they are for worker threads; one thread at a time
/// may use one toolkit. The library is loaded with the first call.
///
/// Each call throws a `NotationError` where the library isn't there, or breaks or hangs on a score. The
/// toolkit then begins afresh: its options and its score are gone.
class Toolkit {
public:
    using Options = std::map<std::string, std::string>;

    Toolkit() = default;
    ~Toolkit();
    Toolkit(const Toolkit&) = delete;
    Toolkit& operator=(const Toolkit&) = delete;

    void ResetOptions() { call("resetOptions"); }
    /// What the library doesn't take is named in the log.
    void SetOptions(const Options& options);
    /// All of them, as JSON.
    std::string GetOptions() { return call("getOptions"); }

    /// MusicXML or MEI. Throws where it is refused, so that the score before is never taken for it.
    void LoadData(const std::string& score);
    std::string GetMEI() { return call("getMEI", "{}"); }
    /// The first page.
    std::string RenderToSVG() { return call("renderToSVG", "", 1); }
    /// JSON: when each note and rest begins and ends.
    std::string RenderToTimemap() { return call("renderToTimemap", R"({"includeRests": true})"); }
    /// A MIDI file in Base64, with 120 ticks a quarter note.
    std::string RenderToMIDI() { return call("renderToMIDI"); }

private:
    std::string call(const char* name, const std::string& text = {}, int number = 0);

    void* instance_ = nullptr;
};

}  // namespace Kelvaro::Notation
