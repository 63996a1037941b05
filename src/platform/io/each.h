#pragma once

// EACH(step, context, a, b, c) expands to step(context, a) step(context, b) step(context, c). Handles about 300 names.
#define EACH(step, context, ...) __VA_OPT__(EACH_EXPAND(EACH_STEP(step, context, __VA_ARGS__)))
#define EACH_STEP(step, context, name, ...) \
    step(context, name) __VA_OPT__(EACH_AGAIN EACH_PARENS(step, context, __VA_ARGS__))
#define EACH_AGAIN() EACH_STEP
#define EACH_PARENS ()
#define EACH_EXPAND(...) EACH_EXPAND1(EACH_EXPAND1(EACH_EXPAND1(EACH_EXPAND1(__VA_ARGS__))))
#define EACH_EXPAND1(...) EACH_EXPAND2(EACH_EXPAND2(EACH_EXPAND2(EACH_EXPAND2(__VA_ARGS__))))
#define EACH_EXPAND2(...) EACH_EXPAND3(EACH_EXPAND3(EACH_EXPAND3(EACH_EXPAND3(__VA_ARGS__))))
#define EACH_EXPAND3(...) EACH_EXPAND4(EACH_EXPAND4(EACH_EXPAND4(EACH_EXPAND4(__VA_ARGS__))))
#define EACH_EXPAND4(...) __VA_ARGS__
