#pragma once

class Contacts {
public:
    // Called by the frame in each physics step: who touches whom now, and tells both.
    static void Meet();
};
