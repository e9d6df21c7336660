/*
 * Reads the engraver's JSON list of moments into lines, one for each entry and in the same order.
 */
#include "notation/engraving/TimemapData.h"

#include "engine/core/Type.h"
#include "notation/Xml.h"

namespace Kelvaro::Notation {

TimemapData TimemapData::CreateFromJSON(const std::string& json) try {
    TimemapData timemap;
    for (const engine::Json& entry : engine::Json::parse(json)) {
        const auto ids = [&](const char* ofNotes, const char* ofRests) {
            // Rests are put behind the notes in one list, so later lookups by id needn't tell them
            // apart. A missing list counts as empty.
            auto all = entry.value(ofNotes, std::vector<std::string>());
            for (std::string& id : entry.value(ofRests, std::vector<std::string>()))
                all.push_back(std::move(id));
            return all;
        };
        // Times are rounded, not cut: 1250.6 becomes 1251. An entry without a tempo gets -1.
        timemap.lines.push_back({.tstamp = int(std::lround(entry.value("tstamp", 0.))),
                                 .qstamp = entry.value("qstamp", 0.),
                                 .on = ids("on", "restsOn"),
                                 .off = ids("off", "restsOff"),
                                 .tempo = int(std::lround(entry.value("tempo", -1.)))});
    }
    return timemap;
} catch (const engine::Json::exception&) {
    throw NotationError("its times can't be read");
}

}  // namespace Kelvaro::Notation
