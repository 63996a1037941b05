#pragma once

#include "platform/io/files.h"
#include "platform/io/save_files.h"

// Saves in the background, as the running game does, behind a backlog that takes the disk a while.
class SlowDisk {
public:
    SlowDisk() {
        for (int count = 0; count < 30; ++count)
            SaveFiles::WriteInBackground(DataFolder() + "/backlog", std::string(1 << 20, ' '));
    }

private:
    const SaveFiles::BackgroundWriter writer;
};
