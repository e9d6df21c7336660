#include "engine/cloud/CloudSettings.h"

#include "engine/core/ReadFile.h"
#include "engine/files/Records.h"

namespace engine {

CloudSettings CloudSettings::read(const std::filesystem::path& file) {
    CloudSettings settings;
    const auto text = readFile(file);
    if (!text) throw std::runtime_error(file.string() + " can't be read");
    if (const Outcome outcome = fromJson(*text, settings); !outcome.error.empty())
        throw std::runtime_error(file.string() + ": " + outcome.error);
    if (!settings.trustedCertificate.empty())
        settings.trustedCertificate =
            std::filesystem::canonical(file).parent_path() / settings.trustedCertificate;
    return settings;
}

}  // namespace engine
