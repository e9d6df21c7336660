/*
 * Loads instruments on a worker so that the sound thread only has to choose among finished ones.
 * The main thread queues programs; the worker opens the soundfont if need be, then pins each
 * program's preset through the loader. The queue and `hasWorker_` go under the mutex, while the
 * flag `isCounting_` keeps loading and choosing apart. The sound thread may touch the players only
 * once `isOpen_` is set.
 */
#include "engine/midi/synthesizer/SoundFont.h"

#include <thread>

#include "engine/core/Log.h"
#include "engine/midi/synthesizer/MidiSchedule.h"
#include "engine/tasks/Tasks.h"

namespace engine {

namespace {

constexpr const char* file = "/usr/share/sounds/sf3/FluidR3Mono_GM.sf3";
constexpr int fontId = 1;  // what each synthesizer calls its first soundfont

/// Where the soundfont keeps an instrument.
struct Preset {
    // The percussion kit is number 0 of bank 128, by the remainder; programs below it keep their
    // number in bank 0.
    explicit Preset(int program)
        : bank(program == GeneralMidi::percussionKit ? 128 : 0),
          number(program % GeneralMidi::percussionKit) {}
    int bank, number;
};

}  // namespace

SoundFont::~SoundFont() {
    // The soundfont is the loader's to free.
    for (FluidSynth& player : players_) {
        player.unsetPrograms();
        fluid_synth_remove_sfont(player, fluid_synth_get_sfont_by_id(player, fontId));
    }
}

void SoundFont::prepare(int program) {
    // A program is queued once, even if loading it fails later.
    if (wasAskedFor_[std::size_t(program)]) return;
    wasAskedFor_.set(std::size_t(program));
    {
        std::lock_guard lock(mutex_);
        wanted_.push_back(program);
    }
    startWorker();
}

/// One worker at a time does all there is, so that the others stay free for pictures and sounds.
void SoundFont::startWorker() {
    // The lock ends with this statement. A worker still at work will find what was just queued,
    // because it gives up `hasWorker_` under the same lock under which it sees the queue empty.
    if (std::lock_guard lock(mutex_); std::exchange(hasWorker_, true)) return;
    // This can reach 2 for a moment: a worker may have given up its place before its end is heard
    // of here.
    ++workers_;
    const auto self = shared_from_this();
    inBackground([self] { self->work(); }).then([self](const auto&) {
        --self->workers_;
        self->wasTried_ = true;
    });
}

void SoundFont::work() {
    try {
        // If the file can't be read, `loader_` is set all the same, so it isn't tried again and
        // the queue is just emptied.
        if (!loader_) openFile();
    } catch (const std::exception& error) {
        logError("There is no synthesizer, so songs are silent: {0}", error.what());
    }
    while (const auto program = nextWanted())
        if (isOpen()) load(*program);
}

std::optional<int> SoundFont::nextWanted() {
    std::lock_guard lock(mutex_);
    hasWorker_ = !wanted_.empty();
    if (!hasWorker_) return std::nullopt;
    const int program = wanted_.front();
    wanted_.pop_front();
    return program;
}

void SoundFont::openFile() {
    loader_ = FluidSynth({{"synth.dynamic-sample-loading", 1}, {"synth.polyphony", 1}});
    if (fluid_synth_sfload(*loader_, file, /*reset_presets=*/0) != fontId)
        throw std::runtime_error(std::string(file) + " can't be read");
    while (players_.size() < 2) {
        players_.push_back(FluidSynth({{"synth.polyphony", FluidSynth::mostVoices},
                                       {"synth.midi-channels", MidiSchedule::channelCount}}));
        players_.back().unsetPrograms();
        fluid_synth_add_sfont(players_.back(), fluid_synth_get_sfont_by_id(*loader_, fontId));
    }
    // Comes last: whoever sees it set also sees both players complete.
    isOpen_.store(true, std::memory_order_release);
}

void SoundFont::load(int program) {
    const Preset preset(program);
    while (isCounting_.test_and_set(std::memory_order_acquire)) std::this_thread::yield();
    // Pinning keeps the samples loaded though no channel uses them. The flag is held all the
    // while, so `choose` refuses even loaded instruments until this is done.
    const bool isLoaded = fluid_synth_pin_preset(*loader_, fontId, preset.bank, preset.number) == FLUID_OK;
    isLoaded_[std::size_t(program)] = isLoaded;
    isCounting_.clear(std::memory_order_release);
    if (!isLoaded) logError("The instrument {0} can't be loaded", GeneralMidi::programName(program));
}

bool SoundFont::choose(int channel, int program) {
    // The sound thread must not wait, so a busy worker and a missing instrument give the same
    // answer.
    if (isCounting_.test_and_set(std::memory_order_acquire)) return false;
    const Preset preset(program);
    const bool isLoaded = isLoaded_[std::size_t(program)];
    for (FluidSynth& player : players_)
        if (isLoaded) fluid_synth_program_select(player, channel, fontId, preset.bank, preset.number);
    isCounting_.clear(std::memory_order_release);
    return isLoaded;
}

}  // namespace engine
