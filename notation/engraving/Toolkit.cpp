#include "notation/engraving/Toolkit.h"

#include <dlfcn.h>

#include <condition_variable>
#include <filesystem>
#include <mutex>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/Type.h"
#include "notation/Xml.h"

namespace Kelvaro::Notation {

namespace {

/// What tools/engraver/ makes. The build leaves a link to it beside the program.
struct EngraverLibrary {
    void* (*open)() = nullptr;
    void (*close)(void* instance) = nullptr;
    const char* (*call)(void* instance, const char* name, const char* text, int number) = nullptr;
    void (*stop)() = nullptr;
    std::mutex oneCallAtATime;

    /// It may still be being made while the app runs, so one that is missing is looked for again.
    void load() {
        if (open) return;
        const auto file = std::filesystem::read_symlink("/proc/self/exe").replace_filename("libverovio.so");
        void* library = dlopen(file.c_str(), RTLD_NOW | RTLD_LOCAL);
        if (!library) throw NotationError("the engraving library isn't there");
        close = reinterpret_cast<decltype(close)>(dlsym(library, "verovio_close"));
        call = reinterpret_cast<decltype(call)>(dlsym(library, "verovio_call"));
        stop = reinterpret_cast<decltype(stop)>(dlsym(library, "verovio_stop"));
        open = reinterpret_cast<decltype(open)>(dlsym(library, "verovio_open"));
    }
};

EngraverLibrary engraverLibrary;

/// Some damaged scores send the library round in circles.
void stopUnlessDone(std::stop_token done) {
    constexpr std::chrono::seconds patience{20};
    std::mutex mutex;
    std::unique_lock lock(mutex);
    std::condition_variable_any().wait_for(lock, done, patience, [] { return false; });
    if (!done.stop_requested()) engraverLibrary.stop();
}

std::string firstLineOf(const std::string& text) { return text.substr(0, text.find('\n')); }

}  // namespace

Toolkit::~Toolkit() {
    if (instance_) engraverLibrary.close(instance_);
}

std::string Toolkit::call(const char* name, const std::string& text, int number) {
    const std::lock_guard lock(engraverLibrary.oneCallAtATime);
    engraverLibrary.load();
    if (!instance_) instance_ = engraverLibrary.open();
    const std::jthread watchdog(stopUnlessDone);
    if (const char* answer = engraverLibrary.call(instance_, name, text.c_str(), number)) return answer;
    engraverLibrary.close(std::exchange(instance_, nullptr));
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
    parseXml(score);                // the library takes what is cut short for whole
    call("resetXmlIdSeed", "", 1);  // the same score gets the same ids
    if (call("loadData", score) != "true")
        throw NotationError("the engraver refuses it: " + firstLineOf(call("getLog")));
}

}  // namespace Kelvaro::Notation
