#include "engine/cloud/CloudSettings.h"

#include "engine/assets/Assets.h"
#include "engine/cloud/web/WebText.h"
#include "engine/core/ReadFile.h"
#include "engine/files/Records.h"

namespace engine {

CloudSettings CloudSettings::read(const std::filesystem::path& file) {
    CloudSettings settings;
    const auto text = readFile(file);
    if (!text) throw std::runtime_error(file.string() + " can't be read");
    parseJson(*text, file.string());  // tells the line of a slip
    if (const Outcome outcome = fromJson(*text, settings); !outcome.error.empty())
        throw std::runtime_error(file.string() + ": " + outcome.error);
    if (!settings.address.empty() && !isSafeAddress(settings.address))
        throw std::runtime_error(file.string() + ": the address has to begin with https://");
    if (!settings.trustedCertificate.empty())
        settings.trustedCertificate =
            std::filesystem::canonical(file).parent_path() / settings.trustedCertificate;
    return settings;
}

}  // namespace engine
