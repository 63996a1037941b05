#!/usr/bin/python3
"""Runs the tests on all cores and ends with the line "N passed, M failed".

Suites whose names start with Long run in the optimised build, all others under the sanitizers. The tests are shuffled
and cut into small batches, one process each, and a core takes the next batch as soon as it is free. Tests that share a
process reveal state that leaks between them; a failure prints the command that repeats its batch in the same order.

usage: run_tests.py [GTEST_FILTER]
"""

import os
import random
import re
import subprocess
import sys
from concurrent.futures import ThreadPoolExecutor

OPTIMISED = "build/play/tests"
SANITIZED = "build/check/tests"
BATCH_SIZE = 6
TIMEOUT = 900  # seconds per batch
REPORTED_LINES = 80


def list_tests(program, pattern):
    listing = subprocess.run([program, "--gtest_list_tests", f"--gtest_filter={pattern}"],
                             check=True, stdout=subprocess.PIPE, text=True).stdout
    tests, suite = [], ""
    for line in listing.splitlines():
        name = line.split("#")[0].strip()
        if line.startswith(" "):
            tests.append(suite + name)
        else:
            suite = name
    return [test for test in tests if "DISABLED_" not in test]


def is_long(test):
    suite = test.split(".")[0]
    return any(part.startswith("Long") for part in suite.split("/"))


def run_batch(program, tests):
    """Returns the numbers of passed and failed tests, and prints the output of the failed ones."""
    command = [program, "--gtest_color=no", "--gtest_brief=0", "--gtest_shuffle",
               f"--gtest_random_seed={random.randint(1, 99999)}", "--gtest_filter=" + ":".join(tests)]
    process = subprocess.run(["timeout", str(TIMEOUT), *command], stdout=subprocess.PIPE, stderr=subprocess.STDOUT,
                             text=True, errors="replace")
    # Each section runs from the start of one test to the start of the next.
    sections = {text.split()[0]: text for text in process.stdout.split("[ RUN      ] ")[1:]}
    failures = [text for text in sections.values() if not re.search(r"\[ +(OK|SKIPPED) \]", text)]
    passed = sum("[       OK ]" in text for text in sections.values())
    if process.returncode != 0 and not failures:
        failures = ["outside any test, at start-up or exit:\n" + process.stdout.rpartition("[==========]")[2]]
    for text in failures:
        excerpt = "\n".join(text.splitlines()[:REPORTED_LINES])
        print(f"FAILED {excerpt}\nExit code {process.returncode}. To repeat: {' '.join(command)}\n", flush=True)

    # A crash or a timeout ends the process early.
    remaining = [test for test in tests if test not in sections]
    if not remaining:
        return passed, len(failures)
    if not sections:
        return 0, len(tests)
    later_passed, later_failed = run_batch(program, remaining)
    return passed + later_passed, len(failures) + later_failed


def main():
    # Mesa's software renderer leaks on Debian 13. It loads LLVM, on whose thread-local variables the leak checker of
    # clang 16 crashes if they happen to lie at the start of a page, as in one run of 256. So it isn't to look up where
    # libraries keep such variables; it finds the same leaks without.
    suppressions = os.path.abspath("tools/leaks.txt")
    os.environ.setdefault("LSAN_OPTIONS",
                          f'print_suppressions=0:intercept_tls_get_addr=0:suppressions="{suppressions}"')
    pattern = sys.argv[1] if len(sys.argv) > 1 else "*"
    tests = list_tests(OPTIMISED, pattern)
    random.shuffle(tests)
    short = [test for test in tests if not is_long(test)]
    # Long tests start first, so that none is left running alone at the end.
    batches = [(OPTIMISED, [test]) for test in tests if is_long(test)]
    batches += [(SANITIZED, short[start:start + BATCH_SIZE]) for start in range(0, len(short), BATCH_SIZE)]

    with ThreadPoolExecutor(len(os.sched_getaffinity(0))) as pool:
        results = list(pool.map(lambda batch: run_batch(*batch), batches))
    passed = sum(result[0] for result in results)
    failed = sum(result[1] for result in results)
    print(f"{passed} passed, {failed} failed")
    return 0 if passed and not failed else 1


if __name__ == "__main__":
    sys.exit(main())
