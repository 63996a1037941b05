#pragma once

// EACH(visit, a, b, c) calls visit("a", a); visit("b", b); visit("c", c); for up to some three hundred names.
#define EACH(visit, ...) __VA_OPT__(EACH_EXPAND(EACH_STEP(visit, __VA_ARGS__)))
#define EACH_STEP(visit, name, ...) visit(#name, name); __VA_OPT__(EACH_AGAIN EACH_PARENS (visit, __VA_ARGS__))
#define EACH_AGAIN() EACH_STEP
#define EACH_PARENS ()
#define EACH_EXPAND(...) EACH_EXPAND1(EACH_EXPAND1(EACH_EXPAND1(EACH_EXPAND1(__VA_ARGS__))))
#define EACH_EXPAND1(...) EACH_EXPAND2(EACH_EXPAND2(EACH_EXPAND2(EACH_EXPAND2(__VA_ARGS__))))
#define EACH_EXPAND2(...) EACH_EXPAND3(EACH_EXPAND3(EACH_EXPAND3(EACH_EXPAND3(__VA_ARGS__))))
#define EACH_EXPAND3(...) EACH_EXPAND4(EACH_EXPAND4(EACH_EXPAND4(EACH_EXPAND4(__VA_ARGS__))))
#define EACH_EXPAND4(...) __VA_ARGS__
