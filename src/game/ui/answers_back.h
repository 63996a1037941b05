#pragma once

// What the back key can close or leave. Each press is answered once, by the frontmost one that wants it: what was open
// when the frame began.
class AnswersBack {
public:
    virtual ~AnswersBack() = default;
    virtual bool Back() = 0;   // false: the next one behind is asked
};
