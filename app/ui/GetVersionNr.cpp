/*
 * Shows the app's version and the time its program file was last written on the text element of
 * the same object, once at the start.
 */
#include "app/ui/GetVersionNr.h"

#include <filesystem>

#include "engine/device/Device.h"
#include "engine/text/TextElement.h"

namespace Kelvaro {

REGISTER(GetVersionNr);

const std::string& GetVersionNr::Version() { return engine::device().app.version; }

engine::DateTime GetVersionNr::Date() {
    std::error_code error;
    // If the link can't be read the path stays empty and the next call fails too, so checking
    // error once at the end covers both.
    const auto program = std::filesystem::read_symlink("/proc/self/exe", error);
    const auto written = std::filesystem::last_write_time(program, error);
    return error ? engine::DateTime() : engine::DateTime(std::chrono::file_clock::to_sys(written));
}

void GetVersionNr::onStart() {
    if (auto* label = get<engine::TextElement>())
        label->setText("v. " + Version() + " (" + ToVersionDateString(shortFormat) + ")");
}

}  // namespace Kelvaro
