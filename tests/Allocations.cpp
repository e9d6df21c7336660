/*
 * Replaces the program's global `new` and `delete` with versions built on malloc and free, and
 * counts the requests on the way. The nothrow forms hand a null on; the others turn it into
 * `std::bad_alloc`.
 */
#include "tests/Allocations.h"

#include <cstdlib>
#include <new>

namespace {
// One counter per thread, so that it needs no lock and other threads don't disturb a measurement.
thread_local long count = 0;

void* allocate(std::size_t size) noexcept {
    ++count;
    return std::malloc(size);
}
void* allocateOrThrow(std::size_t size) {
    if (void* memory = allocate(size)) return memory;
    throw std::bad_alloc();
}
}  // namespace

long allocationCount() { return count; }

void* operator new(std::size_t size) { return allocateOrThrow(size); }
void* operator new[](std::size_t size) { return allocateOrThrow(size); }
void* operator new(std::size_t size, const std::nothrow_t&) noexcept { return allocate(size); }
void* operator new[](std::size_t size, const std::nothrow_t&) noexcept { return allocate(size); }
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete[](void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
void operator delete[](void* memory, std::size_t) noexcept { std::free(memory); }
