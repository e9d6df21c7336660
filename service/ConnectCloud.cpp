/*
 * Chooses the cloud that the app talks to and fills in its sign-in providers. An address makes it
 * a remote server; without one, a local service is built whose mails, token checks and reset pages
 * are wired up here.
 */
#include "service/ConnectCloud.h"

#include "engine/cloud/Cloud.h"
#include "engine/cloud/web/RemoteCloud.h"
#include "service/LocalCloud.h"
#include "service/Mail.h"
#include "service/ResetPage.h"
#include "service/TokenCheck.h"

using namespace engine;

namespace Kelvaro::Backend {

namespace {

std::shared_ptr<CloudBackend> serviceOnThisDevice(const CloudSettings& settings, LocalProject project) {
    const auto desk = std::make_shared<ResetDesk>();
    const auto service =
        std::make_shared<LocalCloud>(cloud().localFile, std::move(project),
                                     LocalOutside{.vouch = tokenCheck(settings.providers),
                                                  .sendMail = mailSender(settings.mail, cloud().localFile),
                                                  .removeMails = mailRemover(cloud().localFile),
                                                  .checkMailServer = mailServerCheck(settings.mail),
                                                  .pagesAddress = [desk] { return desk->open(); }});
    // The callback handed to the service shares ownership of the desk, so the desk gets only a
    // plain pointer back; a shared one could keep both alive for ever.
    desk->service = service.get();
    return service;
}

}  // namespace

void connectCloud(const CloudSettings& settings, LocalProject project) {
    // The address given at the start goes before the one in the settings.
    const std::string& address = cloud().givenAddress.empty() ? settings.address : cloud().givenAddress;
    cloud().connect(address.empty() ? serviceOnThisDevice(settings, std::move(project))
                                    : std::make_shared<RemoteCloud>(address, settings.trustedCertificate));
    cloud().trustedCertificate = settings.trustedCertificate;
    for (const SignInProvider& provider : settings.providers) cloud().providers.offer(provider);
}

}  // namespace Kelvaro::Backend
