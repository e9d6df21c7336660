// Added to the generated C: quicker unwinding than wabt's calls, and a way to stop a call that hangs.
#pragma once

#include "wasm-rt.h"

#ifdef __cplusplus
extern "C" {
#endif
extern WASM_RT_UNWIND_TARGET* unwind_target;
extern volatile int stop_wanted;  // set from another thread: the running call traps
#ifdef __cplusplus
}
#endif

#define wasm_rt_get_unwind_target() unwind_target
#define wasm_rt_set_unwind_target(target) (unwind_target = (target))
#define wasm_rt_throw() longjmp(*unwind_target, WASM_RT_TRAP_UNCAUGHT_EXCEPTION)
