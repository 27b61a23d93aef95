/*
 * Puts a recursive for-each macro in place of Boost's before boost/describe.hpp is included, so
 * the describing macros pick it up. The order of the two includes and the #undef matters.
 */
#pragma once
// Boost.Describe ends at 52 names; some records have three times as many. The same macros, without that end.
#include <boost/describe/detail/pp_for_each.hpp>

#undef BOOST_DESCRIBE_PP_FOR_EACH
#define ENGINE_PARENS ()
// Four levels of four nested calls rescan the text hundreds of times, and a rescan can unfold one
// more element.
#define ENGINE_EXPAND(...) ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(ENGINE_EXPAND3(__VA_ARGS__))))
#define ENGINE_EXPAND3(...) ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(ENGINE_EXPAND2(__VA_ARGS__))))
#define ENGINE_EXPAND2(...) ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(ENGINE_EXPAND1(__VA_ARGS__))))
#define ENGINE_EXPAND1(...) ENGINE_EXPAND0(ENGINE_EXPAND0(ENGINE_EXPAND0(ENGINE_EXPAND0(__VA_ARGS__))))
#define ENGINE_EXPAND0(...) __VA_ARGS__
// The parentheses come from ENGINE_PARENS, so the next step is not expanded until the following
// scan. Written directly, the macro would meet its own name and stop.
#define ENGINE_FOR_EACH(F, a, x, ...) F(a, x) __VA_OPT__(ENGINE_FOR_EACH_AGAIN ENGINE_PARENS(F, a, __VA_ARGS__))
#define ENGINE_FOR_EACH_AGAIN() ENGINE_FOR_EACH
#define BOOST_DESCRIBE_PP_FOR_EACH(F, a, ...) __VA_OPT__(ENGINE_EXPAND(ENGINE_FOR_EACH(F, a, __VA_ARGS__)))

#include <boost/describe.hpp>
