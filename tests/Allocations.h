#pragma once

/// How often the program has asked for memory with `new` so far, on this thread.
long allocationCount();
