#pragma once

#include <functional>
#include <string>

namespace engine {

// Hands an address to the device: a web page, a mail to write, or a page of the store. Nothing else is opened, and no
// shell sees it. False, with a line in the log, when it can't be.
bool OpenLink(const std::string& address);

// What tests have for a device.
inline std::function<bool(const std::string& address)> linkOpener;

// Gives a text to other applications: where there is no sheet that asks which, it waits to be pasted.
void ShareText(const std::string& text);

}   // namespace engine
