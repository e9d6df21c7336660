/*
 * Lets libFuzzer call readAnything with each input, while the folder, tasks, files and saves are
 * set up once and kept for all of them.
 */
#include "engine/files/Files.h"
#include "engine/files/Saves.h"
#include "tests/TemporaryFolder.h"
#include "tests/fuzz/ReadAnything.h"

extern "C" int LLVMFuzzerTestOneInput(const char* bytes, std::size_t count) {
    static TemporaryFolder folder;
    static engine::Tasks tasks;
    static engine::Files files(folder.path, "fuzz");
    static engine::Saves saves;
    readAnything({bytes, count});
    return 0;
}
