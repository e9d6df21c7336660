/*
 * Puts each file of the fuzzer's corpus through readAnything as an ordinary test; a failure names
 * the file, and an empty folder fails too.
 */
#include "engine/core/ReadFile.h"
#include "tests/Stage.h"
#include "tests/fuzz/ReadAnything.h"

TEST_CASE("no text that the fuzzer starts from or has found troubles the readers") {
    Stage stage;
    int texts = 0;
    for (auto& entry : std::filesystem::directory_iterator(KELVARO_ASSETS "/../tests/fuzz/corpus")) {
        INFO(entry.path().filename().string());
        CHECK_NOTHROW(readAnything(engine::readFile(entry).value()));
        ++texts;
    }
    CHECK(texts > 0);
}
