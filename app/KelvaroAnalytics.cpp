#include "app/KelvaroAnalytics.h"

#include "engine/analytics/Analytics.h"

namespace Kelvaro {

void KelvaroAnalytics::KAmplitude::logEvent(const std::string& evt, engine::Json properties) {
    engine::analytics().log(evt, std::move(properties));
}

}  // namespace Kelvaro
