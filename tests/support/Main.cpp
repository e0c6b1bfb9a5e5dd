#include <gtest/gtest.h>

#include <clocale>
#include <cstdio>
#include <cstdlib>

// What the system's list of fonts allocates at its start, it never frees.
extern "C" [[gnu::visibility("default")]] const char* __lsan_default_suppressions() { return "leak:libfontconfig"; }

// The search for leaks would guess how long the thread-local data of loaded libraries is, and may read beside it.
extern "C" [[gnu::visibility("default")]] const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }

// Runs the tests as a host with a German desktop would: a comma locale is set before the first test.
int main(int argc, char** argv) {
    setenv("LOCPATH", QUELLFORM_LOCALES, 1);
    if (!std::setlocale(LC_ALL, "de_DE.UTF-8") || *std::localeconv()->decimal_point != ',') {
        std::fprintf(stderr, "The locale de_DE.UTF-8 in %s can't be used.\n", QUELLFORM_LOCALES);
        return 1;
    }
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
