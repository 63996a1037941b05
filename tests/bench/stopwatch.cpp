/*
 * Splits the main thread's time into its own work, its waiting and the time inside the window
 * system and graphics driver. Wrappers around SDL and GL calls add their duration to driverTotal;
 * Read takes that total out of the thread's time, and Lap subtracts two readings. Time spent
 * queued for a core is left out, except for what this process's other threads may have caused. The
 * totals are plain globals without locks, so wrapped calls and laps belong on one thread.
 */
#include "bench/stopwatch.h"

#include <GLES2/gl2.h>
#include <SDL.h>
#include <fcntl.h>
#include <unistd.h>

#include <cstring>
#include <ctime>

namespace {

DriverWork driverWork = DriverWork::All;
Cost driverTotal;

double Milliseconds(clockid_t clock) {
    timespec now{};
    clock_gettime(clock, &now);
    return static_cast<double>(now.tv_sec) * 1e3 + static_cast<double>(now.tv_nsec) * 1e-6;
}

// How long this thread has been ready to run without getting a core.
double QueuedMilliseconds() {
    static pid_t process = 0;
    static int file = -1;
    // The link leads to the thread that opens it, so a forked child would go on reading its
    // parent's figures. A changed process id therefore opens the file anew.
    if (std::exchange(process, getpid()) != getpid()) file = open("/proc/thread-self/schedstat", O_RDONLY | O_CLOEXEC);
    char text[100] = {};
    // The second number is the queued time in nanoseconds: "500 2000000 7" gives 2 ms. Where the
    // file cannot be read, the result is 0 and queued time counts as the thread's own.
    if (pread(file, text, sizeof text - 1, 0) <= 0) return 0;
    return std::strtod(std::strchr(text, ' '), nullptr) * 1e-6;
}

Cost ThreadTotal() {
    // The thread may lose its core between the readings.
    for (;;) {
        // The readings fit together only if the queued time is the same before and after;
        // otherwise they are taken again. With the clock at 1000 ms, 100 queued and 700 computing,
        // own is 900 and waiting 200. Only differences between two totals mean anything.
        const double queued = QueuedMilliseconds(), computing = Milliseconds(CLOCK_THREAD_CPUTIME_ID);
        const double own = Milliseconds(CLOCK_MONOTONIC) - queued;
        if (queued == QueuedMilliseconds()) return {.own = own, .waiting = own - computing};
    }
}

// Charges its lifetime to the driver.
class DriverCall {
public:
    ~DriverCall() {
        if (isTimed) driverTotal = driverTotal + (ThreadTotal() - start);
    }

private:
    const bool isTimed = driverWork != DriverWork::Untimed;
    // Initialized after `isTimed`, on which it depends. Untimed calls read no clock at all.
    const Cost start = isTimed ? ThreadTotal() : Cost();
};

// Without texels the call only allocates, so nothing is uploaded. Alpha textures take one byte a
// texel and all others are counted as four: 1000 x 1000 gives 1 or 4 MB.
void CountUpload(GLsizei width, GLsizei height, GLenum format, const void* texels) {
    if (texels) driverTotal.uploadedMegabytes += (format == GL_ALPHA ? 1e-6 : 4e-6) * width * height;
}

}   // namespace

Cost Cost::operator+(const Cost& other) const {
    return {own + other.own, waiting + other.waiting, driver + other.driver,
            uploadedMegabytes + other.uploadedMegabytes};
}

Cost Cost::operator-(const Cost& other) const {
    return {own - other.own, waiting - other.waiting, driver - other.driver,
            uploadedMegabytes - other.uploadedMegabytes};
}

Stopwatch::Reading Stopwatch::Read() {
    const double otherThreads = Milliseconds(CLOCK_PROCESS_CPUTIME_ID) - Milliseconds(CLOCK_THREAD_CPUTIME_ID);
    const Cost ours = ThreadTotal() - driverTotal;
    return {
        {ours.own, ours.waiting, driverTotal.own, driverTotal.uploadedMegabytes}, QueuedMilliseconds(), otherThreads};
}

// If our own threads may have taken the core, that time counts as waiting for them.
Cost Stopwatch::Lap() {
    const Reading before = std::exchange(start, Read());
    // Of 5 ms queued while other threads computed for 3 ms, 3 ms are added back as waiting and 2
    // ms are left to other programs. The clocks are not read at the same instant, so a difference
    // may come out slightly negative, hence the 0.0.
    const double displaced =
        std::max(std::min(start.queued - before.queued, start.otherThreads - before.otherThreads), 0.0);
    return start.cost - before.cost + Cost{.own = displaced, .waiting = displaced};
}

void SetDriverWork(DriverWork work) { driverWork = work; }

// The linker sends the game's calls of NAME to __wrap_NAME; see CMakeLists.txt. All other calls count as our own work.
// NOLINTBEGIN(bugprone-reserved-identifier, bugprone-macro-parentheses)
#define TIME_CALL(Result, name, parameters, arguments) \
    extern "C" decltype(name) __real_##name;           \
    extern "C" Result __wrap_##name parameters {       \
        const DriverCall call;                         \
        return __real_##name arguments;                \
    }
// Depends on the order of DriverWork: All and Untimed reach the driver, while Uploads and None
// drop the call.
#define TIME_CARD_WORK(name, parameters, arguments)   \
    extern "C" decltype(name) __real_##name;          \
    extern "C" void __wrap_##name parameters {        \
        if (driverWork > DriverWork::Untimed) return; \
        const DriverCall call;                        \
        __real_##name arguments;                      \
    }

// These go through in every mode, since the game cannot run without its window, context and
// shaders.
TIME_CALL(int, SDL_InitSubSystem, (Uint32 flags), (flags))
TIME_CALL(SDL_Window*, SDL_CreateWindow, (const char* title, int x, int y, int width, int height, Uint32 flags),
          (title, x, y, width, height, flags))
TIME_CALL(SDL_GLContext, SDL_GL_CreateContext, (SDL_Window * window), (window))
TIME_CALL(void, glDeleteTextures, (GLsizei count, const GLuint* textures), (count, textures))
TIME_CALL(void, glCompileShader, (GLuint shader), (shader))
TIME_CALL(void, glLinkProgram, (GLuint program), (program))
TIME_CARD_WORK(glGenerateMipmap, (GLenum target), (target))
TIME_CARD_WORK(glClear, (GLbitfield mask), (mask))
TIME_CARD_WORK(glDrawElements, (GLenum mode, GLsizei count, GLenum type, const void* indices),
               (mode, count, type, indices))
TIME_CARD_WORK(glFinish, (), ())

extern "C" decltype(glTexImage2D) __real_glTexImage2D;
extern "C" void __wrap_glTexImage2D(GLenum target, GLint level, GLint storage, GLsizei width, GLsizei height,
                                    GLint border, GLenum format, GLenum type, const void* texels) {
    // Counted before the early return, so the megabytes are right even when the driver is skipped.
    CountUpload(width, height, format, texels);
    if (driverWork == DriverWork::None) return;
    const DriverCall call;
    __real_glTexImage2D(target, level, storage, width, height, border, format, type, texels);
}

extern "C" decltype(glTexSubImage2D) __real_glTexSubImage2D;
extern "C" void __wrap_glTexSubImage2D(GLenum target, GLint level, GLint x, GLint y, GLsizei width, GLsizei height,
                                       GLenum format, GLenum type, const void* texels) {
    CountUpload(width, height, format, texels);
    if (driverWork == DriverWork::None) return;
    const DriverCall call;
    __real_glTexSubImage2D(target, level, x, y, width, height, format, type, texels);
}
// NOLINTEND(bugprone-reserved-identifier, bugprone-macro-parentheses)
