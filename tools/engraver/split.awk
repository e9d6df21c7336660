# Splits wasm2c's one large C file, so that all cores can compile it: shared.h, main.c, part_N.c, and
# big_N.c for each function of over 15,000 lines. Every loop and call gets a look at `stop_wanted`.
#
# It also mends two faults of wasm2c 1.0.32 with try blocks: a branch out of one leaves its unwind target
# behind, so the target is set anew at every label; and a catch keeps the call depth of the throw.

function indent(line) {
    match(line, /^ */)
    return RLENGTH
}

function begin_file(name) {
    print "#include \"shared.h\"" > name
    return name
}

function file_for(lines) {
    if (lines > 15000) return begin_file("big_" ++bigs ".c")
    if (!parts || part_lines > 32000) {
        if (parts) close(part)
        part = begin_file("part_" ++parts ".c")
        part_lines = 0
    }
    part_lines += lines
    return part
}

function write_function(    file, i, line, depth, name, target, try_indent) {
    file = file_for(count)
    depth = 0
    target[0] = "entry_target"
    for (i = 1; i <= count; i++) {
        line = body[i]
        print line > file
        if (line ~ /^ *w2c_L[0-9]+:/) print "if (UNLIKELY(stop_wanted)) TRAP(EXHAUSTION);" > file
        if (!has_try) continue
        if (line == "  FUNC_PROLOGUE;") {
            print "WASM_RT_UNWIND_TARGET* entry_target = wasm_rt_get_unwind_target();" > file
            print "const u32 entry_depth = wasm_rt_call_stack_depth;" > file
        } else if (line ~ /^ *if \(!wasm_rt_try\(/) {
            name = line
            sub(/.*wasm_rt_try\(/, "", name)
            sub(/\).*/, "", name)
            try_indent[++depth] = indent(line)
            target[depth] = "&" name
        } else if (depth && line ~ /^ *} else {$/ && indent(line) == try_indent[depth]) {
            target[depth] = target[depth - 1]
            print "wasm_rt_call_stack_depth = entry_depth;" > file
        } else if (depth && line ~ /^ *}$/ && indent(line) == try_indent[depth]) {
            depth--
        } else if (line ~ /^ *w2c_(B[0-9]+|Bfunc|L[0-9]+):/) {
            print "wasm_rt_set_unwind_target(" target[depth] ");" > file
        }
    }
    if (depth) {
        print "unbalanced try in " body[1] > "/dev/stderr"
        exit 1
    }
    if (file != part) close(file)
    count = in_function = has_try = 0
}

BEGIN {
    header = "shared.h"
    main = begin_file("main.c")
    in_header = 1
}
/^static bool s_module_initialized/ { in_header = 0 }
/^static u32 (func_types\[[0-9]+\]|w2c_e[0-9]+_[0-9]+);$/ {
    sub(/^static /, "")
    print "extern " $0 > header
    print > main
    next
}
/^static [a-z0-9]+ w2c_[A-Za-z0-9_]+\(.*;$/ {
    sub(/^static /, "")
    print > header
    next
}
/^static [a-z0-9]+ w2c_[A-Za-z0-9_]+\(/ {
    sub(/^static /, "")
    in_function = 1
}
in_function {
    body[++count] = $0
    if (/wasm_rt_try\(/) has_try = 1
    if ($0 == "}") write_function()
    next
}
in_header {
    sub(/\+\+wasm_rt_call_stack_depth > WASM_RT_MAX_CALL_STACK_DEPTH/, "stop_wanted | (&)")
    print > header
    if ($0 == "#include \"verovio.h\"") print "#include \"runtime.h\"" > header
    next
}
{ print > main }
