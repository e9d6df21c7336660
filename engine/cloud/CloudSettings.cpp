/*
 * Reads the settings file and throws an exception that names the file for whatever it can't
 * accept. The checks build on each other: readable text, then JSON, then the record with its kinds
 * of values and its names, and last the address.
 */
#include "engine/cloud/CloudSettings.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/cloud/web/WebText.h"
#include "engine/core/ReadFile.h"
#include "engine/files/Records.h"

namespace engine {

namespace {

/// A misspelt address would have a tablet begin a service of its own.
std::string aboutUnknown(const Reading& reading, const std::string& text, const std::filesystem::path& file) {
    const std::string& place = reading.firstUnknown;
    // Of a place such as "mail/sever" this keeps "sever". Without a slash rfind gives npos, and
    // npos + 1 is 0, so the whole text is kept.
    const std::string name = place.substr(place.rfind('/') + 1);
    const auto at = text.begin() + std::ptrdiff_t(std::min(text.find('"' + name + '"'), text.size()));
    return fmt::format("{}: line {}: there is no setting \"{}\"", file.string(),
                       1 + std::count(text.begin(), at, '\n'), name);
}

}  // namespace

CloudSettings CloudSettings::read(const std::filesystem::path& file) {
    CloudSettings settings;
    const auto text = readFile(file);
    if (!text) throw std::runtime_error(file.string() + " can't be read");
    parseJson(*text, file.string());  // tells the line of a slip
    const Reading reading = RecordReader::read(*text, settings);
    if (!reading.error.empty()) throw std::runtime_error(file.string() + ": " + reading.error);
    if (!reading.firstWrong.empty())
        throw std::runtime_error(
            fmt::format("{}: {} holds a value of another kind", file.string(), reading.firstWrong));
    if (!reading.firstUnknown.empty()) throw std::runtime_error(aboutUnknown(reading, *text, file));
    if (!settings.address.empty() && !isSafeAddress(settings.address))
        throw std::runtime_error(file.string() + ": the address has to begin with https://");
    // A relative name is taken from the folder of the settings file, with links resolved, and not
    // from the working directory. An absolute one replaces that folder.
    if (!settings.trustedCertificate.empty())
        settings.trustedCertificate =
            std::filesystem::canonical(file).parent_path() / settings.trustedCertificate;
    return settings;
}

}  // namespace engine
