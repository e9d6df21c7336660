// What the WebAssembly module expects of its surroundings, and the library's four functions.
// The module sees its own memory and the fonts that it brings along; no file, and no network.

#include <algorithm>
#include <cstring>
#include <ctime>
#include <map>
#include <string>
#include <string_view>

#include "names.h"
#include "verovio.h"
#include "wasm-rt-impl.h"
// After wabt's own, whose calls it replaces.
#include "runtime.h"

// There is one of each for the whole process, used by the generated code through the macros in
// runtime.h. That is why two toolkits can't run at the same time.
WASM_RT_UNWIND_TARGET* unwind_target;
volatile int stop_wanted;

// One toolkit with all that its module needs, handed to each import. Addresses are offsets in the
// module's memory and become pointers only through `bytes`. `memory` stays null until `start` has
// made the module.
struct Z_a_instance_t {
    struct File {
        u32 start = 0, size = 0, position = 0;
    };

    Z_verovio_instance_t module{};
    wasm_rt_memory_t* memory = nullptr;
    u32 toolkit = 0;
    std::map<std::string, File, std::less<>> files;
    // Holds copies of the entries in `files`, so two handles on one file each have their own
    // position. Handles begin at 3, after the three standard streams.
    std::map<u32, File> open;
    u32 nextHandle = 3;

    char* bytes(u32 address, u64 size) {
        // The sum is made in 64 bits and so can't wrap: 0xFFFFFFFF + 4 is beyond the memory, not
        // 3. A trap doesn't return, so callers need no check. Don't keep the pointer while the
        // module runs, as growing may move the memory.
        if (address + size > memory->size) wasm_rt_trap(WASM_RT_TRAP_OOB);
        return reinterpret_cast<char*>(memory->data) + address;
    }
    u32& word(u32 address) { return *reinterpret_cast<u32*>(bytes(address, 4)); }
    std::string_view text(u32 address) {
        const char* start = bytes(address, 1);
        // Ends at the memory's end if no zero byte comes before. It is a view, not a copy.
        return {start, strnlen(start, memory->size - address)};
    }
};
using Host = Z_a_instance_t;

// Error numbers as WASI counts them, which differ from the host's own errno. The fd_ calls return
// them as they are, the syscalls negated.
constexpr u32 badHandle = 8, badArgument = 28, noSuchFile = 44, noTerminal = 59;

extern "C" {

// Walks records of 12 bytes, name, size and start, until one whose name is zero. Only the names
// are copied; the contents stay in the module's memory.
void import_emscripten_fs_load_embedded_files(Host* host, u32 table) {
    for (; host->word(table); table += 12)
        host->files[std::string(host->text(host->word(table)))] = {host->word(table + 8),
                                                                   host->word(table + 4)};
}

u32 import_syscall_openat(Host* host, u32, u32 path, u32, u32) {
    const auto file = host->files.find(host->text(path));
    if (file == host->files.end()) return -noSuchFile;
    host->open[host->nextHandle] = file->second;
    return host->nextHandle++;
}

u32 import_fd_close(Host* host, u32 handle) { return host->open.erase(handle) ? 0 : badHandle; }

// Fills the buffers in turn, each given as address and length. With 4 bytes left and two buffers
// of 3 it copies 3 and 1 and reports 4; at the end of the file it reports 0. `position` never
// passes `size`, which keeps the subtraction from wrapping.
u32 import_fd_read(Host* host, u32 handle, u32 buffers, u32 count, u32 total) {
    if (!host->open.contains(handle)) return badHandle;
    Host::File& file = host->open[handle];
    const u32 before = file.position;
    for (; count--; buffers += 8) {
        const u32 size = std::min(host->word(buffers + 4), file.size - file.position);
        memmove(host->bytes(host->word(buffers), size), host->bytes(file.start + file.position, size), size);
        file.position += size;
    }
    host->word(total) = file.position - before;
    return 0;
}

u32 import_fd_seek(Host* host, u32 handle, u64 offset, u32 from, u32 result) {
    if (!host->open.contains(handle)) return badHandle;
    Host::File& file = host->open[handle];
    // A negative offset arrives as a huge unsigned one and wraps to the right place: -2 from the
    // end of 10 bytes gives 8. A place before the start stays huge, so the one check below refuses
    // both sides.
    const u64 position = offset + (from == 0 ? 0 : from == 1 ? file.position : file.size);
    if (position > file.size) return badArgument;
    file.position = position;
    memcpy(host->bytes(result, 8), &position, 8);
    return 0;
}

// What is worth telling comes through getLog.
u32 import_fd_write(Host* host, u32, u32 buffers, u32 count, u32 total) {
    // Nothing is kept, but all is reported as written, so that the module doesn't take it for a
    // failure.
    for (host->word(total) = 0; count--; buffers += 8) host->word(total) += host->word(buffers + 4);
    return 0;
}

u32 import_emscripten_resize_heap(Host* host, u32 wanted) {
    // Rounded up to whole pages, so one missing byte asks for one page. Growing by at least a
    // fifth, 100 pages on top of 500, keeps these calls few.
    const u32 missingPages = (wanted - host->memory->size + 65535) / 65536;
    return wasm_rt_grow_memory(host->memory, std::max(missingPages, host->memory->pages / 5)) != u32(-1);
}

// The same score always gives the same page: there is no chance, and the clock stands still.
u32 import_random_get(Host* host, u32 buffer, u32 size) {
    memset(host->bytes(buffer, size), 1, size);
    return 0;
}
f64 import_emscripten_date_now(Host*) { return 0; }

constexpr u32 dateSize = 9 * sizeof(int);

// Local time is UTC here. The nine ints at the head of `tm` are copied as they stand, and the word
// behind them, the offset from UTC, is zero.
u32 import_localtime_js(Host* host, u64 seconds, u32 result) {
    const time_t time = seconds;
    tm date{};
    gmtime_r(&time, &date);
    memcpy(host->bytes(result, dateSize), &date, dateSize);
    host->word(result + dateSize) = 0;
    return 0;
}

// Reads the date as UTC, so that it undoes `import_localtime_js`.
u64 import_mktime_js(Host* host, u32 address) {
    tm date{};
    memcpy(&date, host->bytes(address, dateSize), dateSize);
    return timegm(&date);
}

void import_tzset_js(Host* host, u32 offset, u32 hasSummer, u32 name, u32 summerName) {
    host->word(offset) = host->word(hasSummer) = 0;
    // Four bytes, to take the closing zero along.
    for (u32 address : {name, summerName}) memcpy(host->bytes(address, 4), "UTC", 4);
}

u32 import_environ_sizes_get(Host* host, u32 count, u32 size) {
    return host->word(count) = host->word(size) = 0;
}
u32 import_environ_get(Host*, u32, u32) { return 0; }
u32 import_syscall_fcntl64(Host*, u32, u32, u32) { return 0; }
u32 import_syscall_ioctl(Host*, u32, u32, u32) { return -noTerminal; }
u32 import_syscall_getdents64(Host*, u32, u32, u32) { return 0; }
u32 import_emscripten_asm_const_int(Host*, u32, u32, u32) { return 0; }
// These three must not return to the module. The trap leads back to `verovio_call`, which answers
// null, and the process lives on.
void import_assert_fail(Host*, u32, u32, u32, u32) { wasm_rt_trap(WASM_RT_TRAP_UNREACHABLE); }
void import_abort_js(Host*) { wasm_rt_trap(WASM_RT_TRAP_UNREACHABLE); }
void import_exit(Host*, u32) { wasm_rt_trap(WASM_RT_TRAP_UNREACHABLE); }

}  // extern "C"

namespace {

// Must run under the try in `verovio_call`, as module code can trap. `memory` is set before the
// constructors run, because the imports they may call reach the module through it.
void start(Host* host) {
    Z_verovio_instantiate(&host->module, host);
    host->memory = export_memory(&host->module);
    export_constructors(&host->module);
    export_enableLogToBuffer(&host->module, 1);
    host->toolkit = export_vrvToolkit_constructor(&host->module);
}

/// `text` is an address in the module's memory.
const char* dispatch(Host* host, std::string_view name, u32 text, int number) {
    Z_verovio_instance_t* module = &host->module;
    const u32 toolkit = host->toolkit;
    // Points straight into the module's memory, which is why an answer lasts only until the next
    // call.
    const auto textAt = [&](u32 address) { return host->text(address).data(); };
    const auto truth = [](u32 value) { return value ? "true" : "false"; };

    if (name == "setOptions") return truth(export_vrvToolkit_setOptions(module, toolkit, text));
    if (name == "getOptions") return textAt(export_vrvToolkit_getOptions(module, toolkit));
    // Calls without a result answer with an empty text, since null means failure.
    if (name == "resetOptions") return export_vrvToolkit_resetOptions(module, toolkit), "";
    if (name == "resetXmlIdSeed") return export_vrvToolkit_resetXmlIdSeed(module, toolkit, number), "";
    if (name == "loadData") return truth(export_vrvToolkit_loadData(module, toolkit, text));
    if (name == "getLog") return textAt(export_vrvToolkit_getLog(module, toolkit));
    if (name == "getMEI") return textAt(export_vrvToolkit_getMEI(module, toolkit, text));
    if (name == "getMIDIValuesForElement")
        return textAt(export_vrvToolkit_getMIDIValuesForElement(module, toolkit, text));
    if (name == "renderToSVG") return textAt(export_vrvToolkit_renderToSVG(module, toolkit, number, 0));
    if (name == "renderToTimemap") return textAt(export_vrvToolkit_renderToTimemap(module, toolkit, text));
    if (name == "renderToMIDI") return textAt(export_vrvToolkit_renderToMIDI(module, toolkit));
    return nullptr;
}

}  // namespace

#pragma GCC visibility push(default)
extern "C" {

/// A toolkit, in a module of its own.
Host* verovio_open() {
    if (!wasm_rt_is_initialized()) wasm_rt_init();
    [[maybe_unused]] static const bool isReady = (Z_verovio_init_module(), true);
    // The module itself is made at the first call, where a trap can be caught.
    return new Host;
}

void verovio_close(Host* host) {
    // A toolkit that was never called has no module to free.
    if (host->memory) Z_verovio_free(&host->module);
    delete host;
}

/// One call at a time, across all toolkits. The answer lasts until the next one. None means that the
/// toolkit broke or was stopped, and is only fit to be closed.
const char* verovio_call(Host* host, const char* name, const char* text, int number) {
    // Clears a stop that came after the last call had ended, which would otherwise end this one.
    stop_wanted = 0;
    // Gives 0 at first; a trap further down jumps back here with another value. Whatever runs
    // module code must therefore come after this line.
    if (wasm_rt_impl_try()) return nullptr;
    if (!host->memory) start(host);
    // One more for the closing zero, which the module needs to find the end.
    const size_t size = strlen(text) + 1;
    const u32 copy = export_malloc(&host->module, size);
    if (!copy) return nullptr;
    memcpy(host->bytes(copy, size), text, size);
    const char* answer = dispatch(host, name, copy, number);
    export_free(&host->module, copy);
    return answer;
}

/// From another thread: ends the call that is under way.
void verovio_stop() { stop_wanted = 1; }

}  // extern "C"
#pragma GCC visibility pop
