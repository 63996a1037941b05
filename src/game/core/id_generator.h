#pragma once

class IDGenerator {
public:
    // Taken from the clock, so two calls in the same millisecond return the same id.
    static int IntIdGenerator();
};
