#include "notation/engraving/Toolkit.h"

#include <condition_variable>
#include <mutex>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/SharedLibrary.h"
#include "engine/core/Type.h"
#include "notation/Xml.h"

/// The functions of the library that tools/engraver/ makes.
extern "C" {
void* verovio_open();
void verovio_close(void* instance);
const char* verovio_call(void* instance, const char* name, const char* text, int number);
void verovio_stop();
}

namespace Kelvaro::Notation {

namespace {

/// Found where the program was told to look for its own libraries: beside itself, or where it is installed.
struct EngraverLibrary : engine::SharedLibrary {
    EngraverLibrary() : SharedLibrary("libverovio.so") {}

    LIBRARY_FUNCTION(verovio_open);
    LIBRARY_FUNCTION(verovio_close);
    LIBRARY_FUNCTION(verovio_call);
    LIBRARY_FUNCTION(verovio_stop);
};

/// It may still be being made while the app runs, so one that is missing is looked for again.
const EngraverLibrary& engraver() {
    static const EngraverLibrary library;
    return library;
}

/// Some damaged scores send the library round in circles.
void stopUnlessDone(std::stop_token done) {
    constexpr std::chrono::seconds patience{20};
    std::mutex mutex;
    std::unique_lock lock(mutex);
    std::condition_variable_any().wait_for(lock, done, patience, [] { return false; });
    if (!done.stop_requested()) engraver().verovio_stop();
}

std::string firstLineOf(const std::string& text) { return text.substr(0, text.find('\n')); }

}  // namespace

Toolkit::~Toolkit() {
    if (instance_) engraver().verovio_close(instance_);
}

std::string Toolkit::call(const char* name, const std::string& text, int number) {
    static std::mutex oneCallAtATime;
    const std::lock_guard lock(oneCallAtATime);
    if (!instance_) instance_ = engraver().verovio_open();
    const std::jthread watchdog(stopUnlessDone);
    if (const char* answer = engraver().verovio_call(instance_, name, text.c_str(), number)) return answer;
    engraver().verovio_close(std::exchange(instance_, nullptr));
    throw NotationError(fmt::format("the engraver broke down in {}", name));
}

void Toolkit::SetOptions(const Options& options) {
    const std::string before = call("getLog");
    call("setOptions", engine::Json(options).dump());
    const std::string log = call("getLog");
    if (log != before && !log.empty())
        engine::logWarning("Options of the engraver: {0}",
                           log.substr(log.starts_with(before) ? before.size() : 0));
}

void Toolkit::LoadData(const std::string& score) {
    GetXmlDocumentFromString(score);  // the library takes what is cut short for whole
    call("resetXmlIdSeed", "", 1);    // the same score gets the same ids
    if (call("loadData", score) != "true")
        throw NotationError("the engraver refuses it: " + firstLineOf(call("getLog")));
}

}  // namespace Kelvaro::Notation
