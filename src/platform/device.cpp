#include "platform/device.h"

#include "platform/random.h"
#include "platform/storage/files.h"

const std::string& DeviceId() {
    static std::string id, folder;
    if (!id.empty() && folder == DataFolder()) return id;
    folder = DataFolder();
    id = ReadFile(folder + "/device").value_or("");
    if (id.size() == 32) return id;
    Random chance = Random::Fresh();
    id.clear();
    for (int digit = 0; digit < 32; ++digit) id += "0123456789abcdef"[chance.Whole(0, 16)];
    WriteFile(folder + "/device", id);
    return id;
}
