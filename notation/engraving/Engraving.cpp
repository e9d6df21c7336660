/*
 * Carries one order from score to finished engraving. `engrave` sets the options on the shared
 * toolkit, rewrites the score for one percussion line if asked, loads it, and takes times,
 * picture, MEI, options and MIDI from that load. The toolkit holds options and score between its
 * calls, so a whole order runs under one lock. The default options and the choice of options by
 * level type are here too.
 */
#include "notation/engraving/Engraving.h"

#include <mutex>

#include <glib.h>

#include "engine/core/Pattern.h"
#include "engine/midi/MidiFile.h"
#include "notation/engraving/EngravedPage.h"

namespace Kelvaro::Notation {

REGISTER(VerovioStringOptionsSO);
REGISTER(VerovioConversionSettingsSO);

namespace {

/// The one that all orders share.
Toolkit& ToolkitInstanceWithOptions(const Toolkit::Options& options) {
    static Toolkit toolkit;
    // Without the reset, options set by the order before would still hold where this one doesn't
    // name them.
    toolkit.ResetOptions();
    toolkit.SetOptions(options);
    return toolkit;
}

/// Hit windows and lyrics count in the ticks of the app's songs.
std::string inTicksOfSongs(std::string base64) {
    constexpr int ticksPerQuarter = 480;
    gsize size = 0;
    // Decodes within the string's own buffer, which stays longer than the result; only the first
    // `size` bytes are the file.
    g_base64_decode_inplace(base64.data(), &size);
    engine::MidiFile song = engine::MidiFile::read({base64.data(), size});
    // At 120 ticks a quarter note, an event at 90 moves to 90 * 480 / 120 = 360. The song's own
    // tick count is the divisor, so it may change only after the loop.
    for (engine::MidiTrack& track : song.tracks)
        for (engine::MidiEvent& event : track)
            event.absoluteTime = event.absoluteTime * ticksPerQuarter / song.ticksPerQuarter;
    song.ticksPerQuarter = ticksPerQuarter;
    return song.write();
}

}  // namespace

VerovioStringOptionsSO* VerovioConversionSettingsSO::settingsFor(SharedUtil::LevelTypeEnum levelType) const {
    // The keys are the names of the enum's values; a level type without an entry gets the default
    // settings.
    const auto found =
        settings.find(std::string(engine::EnumNames<SharedUtil::LevelTypeEnum>::of(levelType)));
    return (found == settings.end() ? defaultSettings : found->second).get();
}

const Toolkit::Options& DefaultVerovioOptions() {
    static const Toolkit::Options options{{"font", "Bravura"},          {"footer", "none"},
                                          {"header", "none"},           {"evenNoteSpacing", "false"},
                                          {"adjustPageHeight", "true"}, {"spacingNonLinear", "1.00"},
                                          {"spacingLinear", "0.06"},    {"unit", "12"},
                                          {"breaks", "none"},           {"scale", "100"},
                                          {"pageMarginBottom", "0"},    {"pageMarginLeft", "0"},
                                          {"pageMarginRight", "0"},     {"pageMarginTop", "0"},
                                          {"stemWidth", "0.40"},        {"staffLineWidth", "0.30"},
                                          {"pageWidth", "60000"},       {"smuflTextFont", "none"}};
    return options;
}

Engraving engrave(const EngravingOrder& order) {
    using NotationHelper::MakeMeiContentPercussiveSingleStaffLine;
    static std::mutex oneOrderAtATime;
    // Held to the end, since each call below works on the options and score that the calls before
    // left in the toolkit.
    const std::lock_guard lock(oneOrderAtATime);
    Toolkit& toolkit = ToolkitInstanceWithOptions(order.options);

    std::string score = order.score;
    if (order.useXmlRhythmPercussionFix) {
        // This load serves only to turn the score into MEI, which the rewriting needs; the result
        // is loaded afresh below. The second switch skips this step and so expects MEI from the
        // start.
        toolkit.LoadData(score);
        score = MakeMeiContentPercussiveSingleStaffLine(toolkit.GetMEI());
    }
    if (order.useMeiRhythmPercussionFix) score = MakeMeiContentPercussiveSingleStaffLine(score);
    toolkit.LoadData(score);

    Engraving engraving;
    engraving.timemap = TimemapData::CreateFromJSON(toolkit.RenderToTimemap());
    const std::string svg = toolkit.RenderToSVG();
    engraving.svg = finishPage(svg, toolkit.GetMEI(), engraving.timemap);
    engraving.options = toolkit.GetOptions();
    if (order.wantsMidi) engraving.midi = inTicksOfSongs(toolkit.RenderToMIDI());
    return engraving;
}

// Applies the patterns one after the other to the whole text: ` lines="5"` becomes ` lines="1"`.
// The label's group is empty, so nothing of it is kept. Turning `pname` and `oct` into `ploc` and
// `oloc` makes places on the staff of pitches; the blank and the "=" in those patterns leave
// longer names such as `oct.ges` alone.
std::string NotationHelper::MakeMeiContentPercussiveSingleStaffLine(std::string mei) {
    using engine::Pattern;
    // Each keeps what its group has matched, and puts the text in place of the rest.
    static const std::pair<Pattern, const char*> rewrites[] = {
        {Pattern(R"(( clef\.shape)="[a-zA-Z]+")"), R"(="perc")"},
        {Pattern(R"(( clef\.line)="[0-9]+")"), R"(="1")"},
        {Pattern(R"(( lines)="[0-9]+")"), R"(="1")"},
        {Pattern(R"(( stem\.dir)="[a-zA-Z]+")"), R"(="down")"},
        {Pattern(R"((<clef [^>]*shape)="[a-zA-Z]+")"), R"(="perc")"},
        {Pattern(R"((<clef [^>]*line)="[0-9]+")"), R"(="1")"},
        {Pattern(R"(()<label[^>]+.*</label>)"), ""},
        {Pattern("( )oct="), "oloc="},
        {Pattern("( )pname="), "ploc="}};
    for (const auto& [pattern, text] : rewrites)
        mei = pattern.replaceAll(mei, [&](const Pattern::Match& match) { return match[1] + text; });
    return mei;
}

}  // namespace Kelvaro::Notation
