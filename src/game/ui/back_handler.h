#pragma once

// Interface for anything the back key can close or leave. Each press is handled once, by the frontmost handler that
// accepts it, among those that were open when the frame began.
class BackHandler {
public:
    virtual ~BackHandler() = default;
    virtual bool OnBack() = 0;   // return false to pass the press to the next handler
};
